import { platformControls } from './controls';
import type { BackgroundDelivery, DeliveredNotification, PushFacility } from './push';

const receivedListeners = new Set<(notification: DeliveredNotification) => void>();
const tasks = new Map<string, (delivery: BackgroundDelivery) => Promise<void>>();
let registeredTask = '';
let shouldShow = async (_notification: DeliveredNotification) => false;
let pushCount = 0;

const orders = () => (platformControls().notifications ??= {});

function permission() {
  const { permission: state = 'open' } = orders();
  return { granted: state === 'granted', canAskAgain: state !== 'refused' };
}

const shownWithout = (identifier: string) => (orders().shown ?? []).filter((shown) => shown.identifier !== identifier);

function show(notification: DeliveredNotification) {
  orders().shown = [...shownWithout(notification.identifier), notification];
}

async function arriveInForeground(notification: DeliveredNotification) {
  receivedListeners.forEach((listener) => listener(notification));
  if (await shouldShow(notification)) show(notification);
}

const inForeground = () => document.visibilityState === 'visible';

platformControls().push = async (data) => {
  const notification = { identifier: `push-${++pushCount}`, data };
  if (inForeground()) return arriveInForeground(notification);
  // As some phones do, the system shows a push without text as a blank notification.
  show(notification);
  await tasks.get(registeredTask)?.({ data: { notification: null, data } });
};

export const push: PushFacility = {
  setChannel: async () => {},
  readPermission: async () => permission(),
  requestPermission: async () => {
    const controls = orders();
    if ((controls.permission ?? 'open') === 'open') controls.permission = controls.answer ?? 'granted';
    return permission();
  },
  deviceToken: async () => 'browser-push-token',
  onTokenChange: () => {},
  present: async (notification) => (inForeground() ? arriveInForeground(notification) : show(notification)),
  presented: async () => orders().shown ?? [],
  dismiss: async (identifier) => {
    orders().shown = shownWithout(identifier);
  },
  setForegroundRule: (rule) => {
    shouldShow = rule;
  },
  onReceived: (listener) => void receivedListeners.add(listener),
  onResponse: () => {},
  defineBackgroundTask: (name, run) => void tasks.set(name, run),
  registerBackgroundTask: async (name) => {
    registeredTask = name;
  },
};

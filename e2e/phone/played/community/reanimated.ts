import type { Play } from '../../device/libraries';
import type { Handle } from '../../device/Serializer';
import type { Props, ShadowNode } from '../../device/ViewTree';
import { startWorkletEngine } from '../../device/workletEngine';

const ANY_VIEW = -1;

const play: Play = (device) => {
  const { js, views } = device;
  const { ui, unpack } = startWorkletEngine(device);
  const handlers = new Map<number, { worklet: Handle; name: string; tag: number }>();
  let lastId = 0;

  const played = {
    registerEventHandler(worklet: Handle, name: string, tag: number) {
      handlers.set(++lastId, { worklet, name, tag });
      return lastId;
    },
    unregisterEventHandler: (id: number) => void handlers.delete(id),
    getSettledUpdates: () => [],
  };
  Object.assign(js, {
    _IS_FABRIC: true,
    _REANIMATED_VERSION_CPP: require('react-native-reanimated/package.json').version,
    __reanimatedModuleProxy: new Proxy(played, { get: (target, name) => Reflect.get(target, name) ?? (() => {}) }),
  });
  Object.assign(ui, {
    _IS_FABRIC: true,
    _updateProps(changes: { shadowNodeWrapper: ShadowNode; updates: Props }[]) {
      for (const { shadowNodeWrapper, updates } of changes) views.animate(shadowNodeWrapper, updates);
    },
    _measure({ view }: ShadowNode) {
      const { x: pageX, y: pageY } = views.frame(view);
      return { ...view.layout, pageX, pageY };
    },
    _dispatchCommand: views.command,
    _maybeFlushUIUpdatesQueue() {},
    _setGestureState() {},
    __getTagFromShadowNodeWrapper: ({ view }: ShadowNode) => view.tag,
  });

  // Native events reach the worklets that listen to a view, beside React.
  views.happenings.on('event', (view, eventName, event) => {
    for (const { worklet, name, tag } of [...handlers.values()]) {
      if (name !== `on${eventName}` || (tag !== view.tag && tag !== ANY_VIEW)) continue;
      unpack(worklet, ui)(performance.now(), { ...event, eventName: `${view.tag}${name}` });
    }
  });

  const installed = { installTurboModule: () => true };
  return { modules: { WorkletsModule: installed, ReanimatedModule: installed } };
};

export default play;

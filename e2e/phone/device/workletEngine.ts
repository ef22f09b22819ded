import { readFileSync } from 'node:fs';

import { createEngine, type Device, type Engine } from './Device';
import { type Handle, Serializer } from './Serializer';

const UNPACKERS = ['Value', 'Synchronizable', 'CustomSerializable', 'ShareableHost', 'ShareableGuest'];
const SIMPLE_KINDS = ['String', 'Number', 'Boolean', 'BigInt', 'HostObject'];

/** The library keeps this JavaScript inside its C++. */
function unpacker(name: string) {
  const file = `node_modules/react-native-worklets/Common/cpp/worklets/Resources/${name}Unpacker.cpp`;
  return readFileSync(file, 'utf8').split(/R"DELIMITER__\(|\)DELIMITER__"/)[1];
}

/** Worklets run in an engine of their own, as on the phone's UI thread. */
export function startWorkletEngine(device: Device) {
  const { js, later } = device;
  const ui = createEngine();
  const values = new Serializer(device, ui);
  const { unpack, plain } = values;
  const schedule = (worklet: Handle) => later(() => unpack(worklet, ui)());
  const runNow = (worklet: Handle) => unpack(unpack(worklet, ui)(), js);

  const simpleValues = {
    ...Object.fromEntries(SIMPLE_KINDS.map((kind) => [`createSerializable${kind}`, plain])),
    createSerializableUndefined: () => plain(undefined),
    createSerializableNull: () => plain(null),
  };
  const moduleFor = (engine: Engine) => ({
    ...simpleValues,
    createSerializable: plain,
    createSerializableTurboModuleLike: (fields: Record<string, Handle>) => values.object(fields),
    createSerializableObject: values.object,
    createSerializableArray: values.array,
    createSerializableMap: values.map,
    createSerializableSet: values.set,
    createSerializableInitializer: values.initializer,
    createSerializableWorklet: values.worklet,
    createSerializableFunction: values.remoteFunction,
    createShareable: values.shareable,
    createSynchronizable: (value: Handle) => values.synchronizable({ value }),
    synchronizableGetDirty: (handle: Handle) => unpack(values.cellOf(handle).value, engine),
    synchronizableGetBlocking: (handle: Handle) => unpack(values.cellOf(handle).value, engine),
    synchronizableSetBlocking: (handle: Handle, value: Handle) => void (values.cellOf(handle).value = value),
    synchronizableLock() {},
    synchronizableUnlock() {},
    scheduleOnUI: schedule,
    scheduleOnRuntimeWithId: (_id: number, worklet: Handle) => schedule(worklet),
    runOnUISync: runNow,
    runOnRuntimeSyncWithId: (_id: number, worklet: Handle) => runNow(worklet),
    reportFatalErrorOnJS: (message: string, stack: string) => device.crash(`${message}\n${stack}`),
    getStaticFeatureFlag: () => false,
    setDynamicFeatureFlag() {},
    getUIRuntimeHolder: () => ({}),
    getUISchedulerHolder: () => ({}),
  });
  js.__workletsModuleProxy = moduleFor(js);
  js._WORKLETS_VERSION_CPP = require('react-native-worklets/package.json').version;

  for (const [name, create] of Object.entries(simpleValues)) ui[`_${name}`] = create;
  Object.assign(ui, {
    global: ui,
    __DEV__: js.__DEV__,
    __RUNTIME_KIND: 2,
    __workletsModuleProxy: moduleFor(ui),
    _WORKLET: true,
    _UI: true,
    performance: { now: () => performance.now() },
    requestAnimationFrame: device.atFrame,
    _toString: String,
    _getAnimationTimestamp: () => performance.now(),
    _createSerializable: (value: any, source: unknown) =>
      typeof value === 'object' && value ? values.object(value, false, source) : plain(value),
    _createSerializableArray: (items: Handle[]) => values.array(items),
    _createSerializableSynchronizable: (handle: Handle) => handle,
    _scheduleRemoteFunctionOnJS: (task: Handle, args?: Handle) =>
      later(() => unpack(task, js)(...(unpack(args, js) ?? []))),
    _scheduleHostFunctionOnJS() {
      throw new Error('scheduleOnRN was given a function that was made on the UI thread');
    },
  });
  for (const name of UNPACKERS) ui.eval(unpacker(name));
  js.eval(unpacker('Value'));

  return { ui, unpack };
}

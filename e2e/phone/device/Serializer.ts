import type { Device, Engine } from './Device';

/** What JavaScript holds in place of a value that can travel between the engines. */
export type Handle = object;
type Handles = Record<string, Handle>;
type Make = (engine: Engine) => any;

/** Carries values between the app's engine and that of the worklets, as copies. */
export class Serializer {
  readonly #makers = new WeakMap<Handle, Make>();
  readonly #cells = new WeakMap<Handle, { value: Handle }>();

  constructor(
    private readonly device: Device,
    private readonly ui: Engine,
  ) {}

  unpack = (handle: Handle | undefined, engine: Engine) => handle && this.#makers.get(handle)!(engine);

  plain = (value: unknown) => this.#handle(() => value);

  /** A view's node travels as itself. */
  object = (fields: Handles, retain = false, source?: unknown) =>
    this.#handle(this.device.views.isNode(source) ? () => source : this.#record(fields), retain);

  array = (items: Handle[], retain = false) => this.#handle((engine) => this.#list(items, engine), retain);

  set = (items: Handle[]) => this.#handle((engine) => new engine.Set(this.#list(items, engine)));

  map = (keys: Handle[], values: Handle[]) =>
    this.#handle((engine) => new engine.Map(keys.map((key, index) => this.#list([key, values[index]!], engine))));

  worklet = (fields: Handles, retain: boolean) => this.#unpackedAs('Worklet', fields, retain);

  initializer = (fields: Handles) => this.#unpackedAs('Handle', fields, true);

  /** A function that is no worklet arrives as one that throws the phone's own error. */
  remoteFunction = (original: () => unknown): Handle =>
    this.#handle((engine) =>
      engine === this.ui
        ? engine.__valueUnpacker(this.remoteFunction(original), 'RemoteFunction', original.name)
        : original,
    );

  shareable = (hostId: number, initial: Handle, _now: boolean, decorateHost?: Handle, decorateGuest?: Handle) => {
    const handle: Handle = this.#handle(
      (engine) =>
        engine === this.ui
          ? engine.__shareableHostUnpacker(this.unpack(initial, engine), this.unpack(decorateHost, engine))
          : engine.__shareableGuestUnpacker(hostId, handle, this.unpack(decorateGuest, engine)),
      true,
    );
    return handle;
  };

  /** A value that both engines read and write. */
  synchronizable = (cell: { value: Handle }): Handle => {
    const handle = this.#handle((engine) => engine.__synchronizableUnpacker(this.synchronizable(cell)));
    this.#cells.set(handle, cell);
    return handle;
  };

  cellOf = (handle: Handle) => this.#cells.get(handle)!;

  /** The worklets' engine makes a retained value only once. */
  #handle(make: Make, retain = false): Handle {
    const handle = Object.assign(new this.device.js.Object(), { __serializableRef: true });
    let retained: unknown;
    this.#makers.set(handle, (engine) => (retain && engine === this.ui ? (retained ??= make(engine)) : make(engine)));
    return handle;
  }

  #list(items: Handle[], engine: Engine) {
    return engine.Array.from(items, (item: Handle) => this.unpack(item, engine));
  }

  #record(fields: Handles): Make {
    const entries = Object.entries(fields);
    return (engine) => engine.Object.fromEntries(entries.map(([key, field]) => [key, this.unpack(field, engine)]));
  }

  #unpackedAs(kind: string, fields: Handles, retain: boolean) {
    const make = this.#record(fields);
    return this.#handle((engine) => engine.__valueUnpacker(make(engine), kind), retain);
  }
}

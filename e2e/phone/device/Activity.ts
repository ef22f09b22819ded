import type { Device } from './Device';

type Timer = ReturnType<typeof setTimeout>;

/** The app's window. While a dialog of the system or another app covers it, none of the app's timers runs. */
export class Activity {
  #isPaused = false;
  #due: { id: number; task: () => unknown }[] = [];

  constructor(private readonly device: Device) {}

  #timer(start: (fire: () => void) => Timer, task: () => unknown) {
    const id = Number(start(() => (this.#isPaused ? this.#due.push({ id, task }) : this.device.run(task))));
    return id;
  }

  /** Those that fall due meanwhile run at the return. */
  after = (ms: number, task: () => unknown) => this.#timer((fire) => setTimeout(fire, ms).unref(), task);

  every = (ms: number, task: () => unknown) => this.device.every(ms, () => this.#isPaused || task());

  atFrame = (task: (time: number) => void) =>
    this.#timer(
      (fire) => setTimeout(fire, 16),
      () => task(performance.now()),
    );

  cancel = (id: number) => {
    clearTimeout(id);
    this.#due = this.#due.filter((timer) => timer.id !== id);
  };

  leave() {
    if (this.#isPaused) return;
    this.#isPaused = true;
    this.device.tell('appStateDidChange', { app_state: 'background' });
  }

  comeBack() {
    if (!this.#isPaused) return;
    this.device.tell('appStateDidChange', { app_state: 'active' });
    this.#isPaused = false;
    for (const { task } of this.#due.splice(0)) this.device.later(task);
  }

  /** Opens the app in this window. */
  open() {
    const { js, own, views } = this.device;
    js.RN$AppRegistry.runApplication('main', own({ rootTag: views.root, initialProps: {}, fabric: true }));
  }

  /** Another text size, for example: Android builds the activity anew, and ends the old one a moment later. */
  renew(overlapMs = 500) {
    const { js, run, views } = this.device;
    const old = views.root;
    views.root += 10;
    run(() => this.open());
    this.after(overlapMs, () => js.RN$stopSurface(old));
  }

  /** Something else shows until the person is done with it. */
  async coveredUntil<T>(done: Promise<T>): Promise<T> {
    this.leave();
    try {
      return await done;
    } finally {
      this.comeBack();
    }
  }
}

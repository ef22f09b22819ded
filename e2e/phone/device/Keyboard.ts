import type { Device } from './Device';
import { INSETS, SCREEN } from './screen';
import type { View } from './ViewTree';

/** It lies over the window, and reports to React Native and to the library that tracks its movement. */
export class Keyboard {
  height = 0;
  field?: View;

  constructor(private readonly device: Device) {}

  moveTo(height: number) {
    if (height === this.height) return;
    this.height = height;
    const { views, tell, later } = this.device;
    const event = { height, progress: height ? 1 : 0, duration: 250, target: this.field?.tag ?? -1 };
    const tracker = views.all().find(({ name }) => name === 'KeyboardControllerView');
    const way = height ? 'Show' : 'Hide';
    tell(`KeyboardController::keyboardWill${way}`, event);
    for (const step of ['Start', '', 'End']) later(() => tracker && views.emit(tracker, `KeyboardMove${step}`, event));
    tell(`KeyboardController::keyboardDid${way}`, event);
    tell(`keyboardDid${way}`, {
      endCoordinates: {
        screenX: 0,
        screenY: SCREEN.height - height,
        width: SCREEN.width,
        height: Math.max(0, height - INSETS.bottom),
      },
    });
  }
}

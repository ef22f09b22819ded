import type { MeasureInWindowOnSuccessCallback, View } from 'react-native';

/** Where a view stands in the window. On Android, React Native's own call is too high by the status bar. */
export function measureInWindow(view: View | null | undefined, report: MeasureInWindowOnSuccessCallback) {
  let isAnswered = false;
  view?.measure((_x, _y, width, height, pageX, pageY) => {
    isAnswered = true;
    report(pageX, pageY, width, height);
  });
  // The phone has answered by now. A view that is played in a unit test may know only this call.
  if (!isAnswered) view?.measureInWindow(report);
}

import type * as phone from './measureInWindow';

export const measureInWindow: typeof phone.measureInWindow = (view, report) => view?.measureInWindow(report);

type SetReportUser = (user: { id: string } | null) => void;

let setReportUser: SetReportUser | undefined;

/** Crash reporting hands itself in when it starts: the sign-in below it must load without its client. */
export function bindCrashReportUser(setUser: SetReportUser) {
  setReportUser = setUser;
}

/** Names the signed-in person in crash reports. */
export function setSentryUser(id: string | null) {
  setReportUser?.(id ? { id } : null);
}

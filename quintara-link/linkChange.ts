let underWay: Promise<boolean> | undefined;

/** Hands on the service's call that switches or unlinks the account, and keeps it in mind until it has ended. */
export function noteLinkChange<Reply>(call: Promise<Reply>): Promise<Reply> {
  const end = (isMade: boolean) => () => {
    if (underWay === change) underWay = undefined;
    return isMade;
  };
  const change: Promise<boolean> = call.then(end(true), end(false));
  underWay = change;
  return call;
}

export function forgetLinkChange() {
  underWay = undefined;
}

/** An order that overtakes a switch would be placed on the account that is being left. False when the change fails. */
export const awaitLinkChange = async (): Promise<boolean> => underWay ?? true;

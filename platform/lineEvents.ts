/** Calls back when the line may have come or gone. The phone's network state needs no such hint. */
export const onLineEvent = (_listener: () => void) => {};

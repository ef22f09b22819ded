/** An id or a symbol, options included: "AAPL  260117C00150500|OSUSL". */
export const SHORT_ID = /^(?:[\w.^=|/-]{1,32}|[\w.]{1,6} {1,5}\d{6}[CP][\w|]{8,18})$/;

/** Holds the sheets that link and unlink brokers, above all screens. There are none yet. */
export const BrokerHost = () => null;

// Orders, answers and answer cards are not reported yet: each of these will fill the slots of its reporter.

export function usePlaceOrderSensorsBridge() {}

export function useQueryResponseSensorsBridge() {}

export function useChatCardSensorsBridge() {}

import { useEffect, useState } from 'react';

import { getOrderDetail, type OrderDetailResult } from '../cardApi';
import { notifyPlaceOrderSuccess } from '../tracking';
import { FILLED_STATUS } from './orderTexts';

/** A loader that throws at once gives a rejected promise. */
export async function loadOrderDetail<Result>(orderId: string, loader: (orderId: string) => Promise<Result>) {
  return loader(orderId);
}

/** Loads a placed order, and reports it when it is filled. Nothing while it loads. */
export function useOrderDetail(orderId: string): OrderDetailResult | undefined {
  const [loaded, setLoaded] = useState<{ orderId: string; result: OrderDetailResult }>();
  useEffect(() => {
    let isWanted = true;
    loadOrderDetail(orderId, getOrderDetail).then(
      (result) => {
        if (!isWanted) return;
        setLoaded({ orderId, result });
        if (result.status !== 'ok' || result.order.orderStatus !== FILLED_STATUS) return;
        const { symbol } = result.order;
        notifyPlaceOrderSuccess(symbol ? { order_id: orderId, symbols: [symbol] } : { order_id: orderId });
      },
      (error) => console.error('Failed to load an order', error),
    );
    return () => {
      isWanted = false;
    };
  }, [orderId]);
  return loaded?.orderId === orderId ? loaded.result : undefined;
}

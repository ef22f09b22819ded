/*
 * Runs readings of account holdings as a small state machine that moves on when it is asked. The
 * POST route stores one reading per account id and returns its first answer; the GET route finds a
 * reading by id and returns its next one. Both go through nextAnswer, which uses up the steps of
 * the stored reading, so a client sees progress only by calling again.
 */
import { speaker } from '../../language';
import { failure } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';
import { callingHolder } from './brokerData';

interface Reading {
  discovery_id: string;
  account_id: string;
  attempt: number;
  /** The answers that are still to come; the last one stays. */
  steps: string[];
}

const readingData = () => new Map<string, Reading>();

function findings({ headers }: Call) {
  const say = speaker(headers);
  return {
    summary: { position_count: 5, largest: { symbol: 'NVDA', weight: 0.34 }, cash_ratio: 0.12 },
    card: {
      card_id: 'c1',
      card_form: 'alert_card',
      card_type: say('Risk', '风险', '風險'),
      title: say('One stock dominates', '单只股票占比过高', '單一股票占比過高'),
      symbol: ['NVDA'],
      content: say(
        '{name}, **34%** of this account is in one stock. A fall of 20% there would cost you about **$840**.',
        '{name}，该账户 **34%** 的资金集中在一只股票上。它若下跌 20%，你将损失约 **840 美元**。',
        '{name}，該帳戶 **34%** 的資金集中在一檔股票上。它若下跌 20%，你將損失約 **840 美元**。',
      ),
      ask_prompt: {
        [say('What to do?', '该怎么办？', '該怎麼辦？')]: say(
          'How can I spread this risk?',
          '我该如何分散这一风险？',
          '我該如何分散這一風險？',
        ),
      },
      delay_note: say('Prices are delayed by 15 minutes.', '行情延迟 15 分钟。', '行情延遲 15 分鐘。'),
    },
  };
}

function nextAnswer({ steps, ...reading }: Reading, call: Call) {
  // The array belongs to the stored reading, so shift changes what the next call sees. With
  // ['reading', 'fail'] the first call answers 'reading', and each later one answers 'fail'.
  const step = steps.length > 1 ? steps.shift() : steps[0];
  if (step === 'reading' || step === 'slow') return { ...reading, state: step };
  return { ...reading, state: 'done', result: step, ...(step !== 'fail' && findings(call)) };
}

/** Readings of an account's holdings. Each call takes one a step further. */
export function brokerReadings({ routes, state }: ServiceParts) {
  const holderOf = callingHolder(state);
  const readings = state.part(readingData);

  routes.signed('POST /velta/chats/:chatId/discoveries', (call) => {
    const { account_ids, retry_of } = call.body;
    const discoveries = (Array.isArray(account_ids) ? account_ids : []).map((account_id) => {
      // The number comes from the map's size, so each reading must be stored before the next id is
      // made: two accounts in a first call get dis-1 and dis-2.
      const discovery_id = `dis-${readings().size + 1}`;
      // The steps are copied because nextAnswer shortens the array, which would otherwise use up
      // the holder's own list.
      const reading = { discovery_id, account_id, attempt: retry_of ? 2 : 1, steps: [...holderOf(call).reading] };
      readings().set(discovery_id, reading);
      return nextAnswer(reading, call);
    });
    return { body: { discoveries } };
  });

  routes.signed('GET /velta/discoveries/:discoveryId', (call) => {
    const reading = readings().get(call.params.discoveryId ?? '');
    return reading ? { body: nextAnswer(reading, call) } : failure(404, 'There is no such reading', 'NOT_FOUND');
  });
}

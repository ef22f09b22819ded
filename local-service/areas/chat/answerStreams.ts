/*
 * Takes a question, puts it and a still empty answer into a chat, and streams the answer as
 * server-sent events. The path runs through ask: it settles the special questions, gets the chat,
 * cuts off what is replaced, adds two blocks and hands the steps to playAnswer, which changes the
 * block and writes to its listeners. The routes share the map of live answers, so a later request
 * can join an answer or end it. The status of a block steers this: only a running one can be
 * aborted, and a second question meanwhile is turned away as busy.
 */
import { speaker } from '../../language';
import { done, failure, type Reply } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';
import { accountData, callingUser } from '../accounts';
import { callingHolder, chatAccount } from '../brokers/brokerData';
import { proposesOrders } from '../cards/cardAnswers';
import { orderData, placeOrder, type ProposedOrder } from '../cards/orders';
import { answerSteps, BUSY, chosenEvents } from './answers';
import { attachmentCards, cardsFor } from './attachments';
import { addChat, type Block, type Chat, chatData, findBlock, findChat } from './chatData';
import { applyEvent, END_MARK, framed, isRunning, listen, type LiveAnswer, playAnswer } from './liveAnswers';

/**
 * Keyed by the id of the answer's block. Blocks of the start data have no entry, so readers of
 * this map need a fallback.
 */
const liveData = () => new Map<string, LiveAnswer>();

/** "Explain this: [Gold rises](https://…)", of which only the linked words stay. */
const LINK = /(?:^.*: )?\[((?:\\.|[^\]\\])+)\]\([^)]*\)/gm;

function titleOf(question: string) {
  const words = question.replace(LINK, (_, label: string) => label.replace(/\\(.)/g, '$1'));
  // White space is folded before measuring. A line of 61 characters becomes its first 59 and the
  // ellipsis, so a title has at most 60.
  const line = words.trim().replace(/\s+/g, ' ');
  return line.length > 60 ? `${line.slice(0, 59)}…` : line;
}

/** Questions, and the streams in which their answers arrive. */
export function answerStreams({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const known = state.part(chatData);
  const live = state.part(liveData);
  const cards = state.part(attachmentCards);
  const orders = state.part(orderData);
  const holderOf = callingHolder(state);

  const caller = ({ headers }: Call) => callingUser(accounts(), headers).userId;
  const askedChat = (call: Call) => findChat(known(), caller(call), call.params.chatId);
  const askedBlock = (call: Call) => findBlock(askedChat(call), call.params.blockId);

  // The status has to change here first: playAnswer looks at it after each wait and then returns
  // without closing anything. That is why the listeners get their last event and their end in this
  // method.
  function abort(block: Block) {
    const event = { status: 'aborted', errorCode: 'aborted:user' } as const;
    applyEvent(block, event);
    for (const response of live().get(block.blockId)?.listeners ?? []) {
      response.end(framed({ blockId: block.blockId, ...event }) + END_MARK);
    }
  }

  /** The new question takes the place of an answer, of its question and of all that came after them. */
  function cutBefore(chat: Chat, answerId: unknown) {
    const at = chat.blocks.findIndex(({ blockId }) => blockId === answerId);
    if (at < 0) return;
    // With blocks q1, a1, q2, a2 and the id of a2, the place is 3 and the cut starts at 2, which
    // leaves q1 and a1. Without the lower bound, place 0 would give -1 and drop just the last
    // block.
    const dropped = chat.blocks.splice(Math.max(0, at - 1));
    dropped.filter(isRunning).forEach(abort);
  }

  // The answer directly follows its question, which cutBefore relies on when it goes one place
  // back. Only the answer gets a status, so a question never counts as running.
  function addQuestion(chat: Chat, { message, attachments }: Call['body']): [Block, Block] {
    const time = Date.now();
    const shared = { chatId: chat.chatId, createTime: time, updateTime: time };
    const question: Block = { ...shared, blockId: known().newId(), role: 'user', message: String(message) };
    if (Array.isArray(attachments)) question.attachments = cardsFor(cards(), attachments);
    const blockId = known().newId();
    const answer: Block = { ...shared, blockId, role: 'assistant', message: '', status: 'running', feedback: '' };
    chat.blocks.push(question, answer);
    // Only a chat without a title takes one from the question; later questions leave it alone.
    chat.overview ||= titleOf(question.message);
    chat.updateTime = time;
    return [question, answer];
  }

  async function ask(call: Call, openChat: () => Chat): Promise<Reply | void> {
    const { body, headers, rule, response } = call;
    // A rule for the answer counts more than the question's text.
    const text = rule?.pieces || rule?.events ? '' : String(body.message).trim().toLowerCase();
    // These endings come before openChat, so they leave no new chat behind.
    if (text === '500' || text === '401') return failure(Number(text), 'The question asks for this');
    if (text === 'lost') return void response.destroy();

    const chat = openChat();
    // This goes before the test for busy: a running answer that is being replaced is aborted here
    // and no longer blocks the new question.
    if (body.replaceBlockId) cutBefore(chat, body.replaceBlockId);
    const proposal = chat.blocks.findLast(({ message }) => proposesOrders(message))?.message;
    // Has to be worked out before addQuestion, because the new answer is itself running from the
    // start.
    const busy = text === 'busy' || chat.blocks.some(isRunning);
    const added = addQuestion(chat, body);
    const block = added[1];
    const answer: LiveAnswer = { block, listeners: new Set() };
    live().set(block.blockId, answer);
    // With takesEffect the answer is played all the same, but this response neither listens to it
    // nor waits for its end.
    if (!rule?.takesEffect) listen(answer, response);
    const account = chatAccount(holderOf(call), chat.chatId);
    const accountType = account?.kind === 'live' && account.capability === 'trade' ? 'live' : 'paper';
    const place = (order: ProposedOrder) => placeOrder(orders(), order, accountType);
    const playing = playAnswer(
      answer,
      busy ? BUSY : answerSteps(text, block, { say: speaker(headers), proposal, place }, rule),
    ).then(() => {
      // A question that came too early was not taken.
      if (block.errorCode === 'PRO_BUSY') chat.blocks = chat.blocks.filter((other) => !added.includes(other));
    });
    if (!rule?.takesEffect) await playing;
  }

  routes.question('POST /bot/api/chats', (call) => {
    const userId = caller(call);
    return ask(call, () => addChat(known(), userId, '', call.body.veltaMode));
  });

  routes.question('POST /bot/api/chats/:chatId/blocks', (call) => {
    const chat = askedChat(call);
    return ask(call, () => chat);
  });

  routes.signed('GET /bot/api/chats/:chatId/blocks/:blockId/stream', (call) => {
    const { response, rule } = call;
    const block = askedBlock(call);
    if (rule?.events) {
      // A running copy is played, so the stored block keeps its state. With its old status, an
      // ended block would stop the player after the first wait.
      const answer: LiveAnswer = { block: { ...block, status: 'running' }, listeners: new Set() };
      listen(answer, response);
      return playAnswer(answer, chosenEvents(block, rule));
    }
    // Nothing is awaited between joining and sending the block so far, so no piece can slip in
    // between or get lost.
    listen(live().get(block.blockId) ?? { block, listeners: new Set() }, response);
    response.write(framed(block));
    if (!isRunning(block)) response.end(END_MARK);
  });

  routes.signed('POST /bot/api/chats/:chatId/blocks/:blockId/abort', (call) => {
    const block = askedBlock(call);
    if (!isRunning(block)) return failure(409, 'The answer has already ended');
    abort(block);
    return done();
  });
}

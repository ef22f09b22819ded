/*
 * Serves the chat history and changes single chats: title, pin, feedback and deletion. The routes
 * that name a chat find it through askedChat, which refuses chats of other users, and then change
 * the stored object directly. The list is paged by time and leaves out chats without blocks. The
 * remaining routes give the app fixed texts, a setting and the names of the tools in the caller's
 * language.
 */
import { textFor, type Texts } from '../../language';
import { data, done } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';
import type { StartValue } from '../../serviceState';
import { accountData, callingUser } from '../accounts';
import { addChat, type Chat, chatData, findBlock, findChat, listedChats } from './chatData';
import { withOwnAddress } from './sourcePages';

/**
 * The keys are the tool names that the parts of an answer carry, and running, done and error are
 * the statuses of such a part.
 */
const TOOLS: Record<string, { running: Texts; done: Texts; error: Texts; carousel: Texts[] }> = {
  web_search: {
    running: { en: 'Searching the web', zh: '正在搜索网页', zhHant: '正在搜尋網頁' },
    done: { en: 'Searched the web', zh: '已搜索网页', zhHant: '已搜尋網頁' },
    error: { en: 'Search failed', zh: '搜索失败', zhHant: '搜尋失敗' },
    carousel: [
      { en: 'Reading news', zh: '正在阅读新闻', zhHant: '正在閱讀新聞' },
      { en: 'Comparing sources', zh: '正在比较来源', zhHant: '正在比較來源' },
    ],
  },
  market_data: {
    running: { en: 'Reading market data', zh: '正在读取行情', zhHant: '正在讀取行情' },
    done: { en: 'Read market data', zh: '已读取行情', zhHant: '已讀取行情' },
    error: { en: 'Market data is missing', zh: '行情读取失败', zhHant: '行情讀取失敗' },
    carousel: [],
  },
};

const grayData = (start: StartValue) => start('chatGray', { toolPresentationV2Enabled: true });

const row = ({ chatId, overview, updateTime, isPinned, pinnedAt, veltaMode }: Chat) => ({
  chatId,
  overview,
  updateTime,
  isPinned,
  pinnedAt,
  veltaMode,
});

/**
 * The reply to a change of title or pin, which is shorter than a row of the list.
 */
const title = ({ chatId, overview, isPinned, pinnedAt }: Chat) => ({ chatId, overview, isPinned, pinnedAt });

/** History, single chats, and what the chat screen is told about tools. Answers come from their own area. */
export function chats({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const known = state.part(chatData);
  const gray = state.part(grayData);
  const caller = ({ headers }: Call) => callingUser(accounts(), headers).userId;
  const askedChat = (call: Call) => findChat(known(), caller(call), call.params.chatId);

  routes.signed('GET /bot/api/chats', (call) => {
    const { query } = call;
    const limit = Number(query.get('limit') ?? 30);
    // The cursor is the time of the last chat that was sent; all pinned ones come with the first page.
    const cursor = Number(query.get('cursor') ?? Infinity);
    // Only 'pro' narrows the list; any other mode shows both kinds. Later pages take strictly
    // older chats, so two chats with equal times at the border of a page would lose one.
    const asked = listedChats(known(), caller(call))
      .filter(({ veltaMode }) => query.get('veltaMode') !== 'pro' || veltaMode === 'pro')
      .filter(({ isPinned, updateTime }) => cursor === Infinity || (!isPinned && updateTime < cursor));
    // With 35 chats and a limit of 30, the cursor is the time of the 30th, and the next page
    // brings the other five. If everything fits, it is null and the app stops asking.
    const next = asked.length > limit ? String(asked[limit - 1]?.updateTime) : null;
    return data(asked.slice(0, limit).map(row), { _meta: { next_cursor: next } });
  });

  routes.signed('GET /bot/api/chats/:chatId', (call) => {
    const { chatId, overview, veltaMode, blocks } = askedChat(call);
    // Sources are stored with a placeholder for the address of this service. The blocks pass
    // through JSON text so that it is replaced wherever it stands, and the stored blocks keep the
    // placeholder.
    return data({
      chatId,
      overview,
      veltaMode,
      blocks: JSON.parse(withOwnAddress(JSON.stringify(blocks), call.headers)),
    });
  });

  routes.signed('PATCH /bot/api/chats/:chatId/title', (call) => {
    const chat = askedChat(call);
    // The time of the chat is left as it is, so a new title does not move it in the list.
    chat.overview = String(call.body.overview);
    return data(title(chat));
  });

  routes.signed('PATCH /bot/api/chats/:chatId/pin', (call) => {
    const chat = askedChat(call);
    // Nothing but true pins a chat. Pinning it again renews the time, which brings it to the top
    // of the pinned ones.
    chat.isPinned = call.body.isPinned === true;
    chat.pinnedAt = chat.isPinned ? Date.now() : null;
    return data(title(chat));
  });

  routes.signed('DELETE /bot/api/chats/:chatId', (call) => {
    // The lookup comes first and refuses a chat of another user before anything is deleted.
    known().chats.delete(askedChat(call).chatId);
    return data(true);
  });

  routes.signed('POST /bot/api/chats/:chatId/blocks/:blockId/feedback', (call) => {
    findBlock(askedChat(call), call.params.blockId).feedback = String(call.body.feedback);
    return done();
  });

  routes.signed('GET /bot/api/chats/blocks', (call) => {
    // Ids that are unknown or belong to others are passed over without an error. The blocks come
    // in the order of the history, not in that of the ids.
    const ids = (call.query.get('ids') ?? '').split(',');
    const blocks = listedChats(known(), caller(call)).flatMap((chat) => chat.blocks);
    return data(blocks.filter(({ blockId }) => ids.includes(blockId)));
  });

  // The chat stays out of the history until its first question, which also gives it its title.
  routes.signed('POST /bot/api/chats/empty', (call) =>
    data({ chatId: addChat(known(), caller(call), '', call.body.veltaMode).chatId }),
  );

  routes.signed('GET /bot/api/chats/default', () =>
    data({ title: 'What would you like to know?', subTitles: ['Markets, companies, your own plans'], buttons: [] }),
  );

  routes.signed('POST /bot/social/api/ai/conversation/share', ({ body }) => data({ shareId: `share-${body.chatId}` }));

  routes.signed('GET /velta/api/users/0/daily/trending', () =>
    data(['Why did chip stocks rise?', 'Is gold expensive?']),
  );

  routes.signed('GET /bot/api/config/chat-gray', () => data(gray()));

  routes.signed('GET /bot/api/config/tool-presentation', ({ headers }) => {
    // Taking the carousel out leaves just the three statuses, so web_search gets a catalog such as
    // running: "Searching the web", with each text in the caller's language.
    const entries = Object.entries(TOOLS).map(([name, { carousel, ...titles }]) => {
      const catalog = Object.fromEntries(
        Object.entries(titles).map(([status, texts]) => [status, textFor(headers, texts)]),
      );
      const items = carousel.map((texts) => textFor(headers, texts));
      return [name, { visible: true, catalog, catalogKey: name, carousel: { type: 'static', items } }];
    });
    return data({ tools: Object.fromEntries(entries) });
  });
}

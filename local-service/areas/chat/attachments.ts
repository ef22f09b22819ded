/*
 * Turns an uploaded object into an attachment card and looks cards up again for the questions that
 * name them. The route checks the object's folder, existence and size in that order, then keeps
 * the card in a map that cardsFor reads. References without a known card, null among them, are
 * left out.
 */
import { data, failure } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { accountData, callingUser } from '../accounts';
import { storedObjects } from '../storage';

interface Card {
  attachmentId: string;
  displayName: string;
  mimeType: string;
  size: number;
  previewUrl: string;
}

/** What has been registered, by its id. */
export const attachmentCards = () => new Map<unknown, Card>();

/** A question names its attachments by id; the chat keeps their cards. */
export const cardsFor = (cards: Map<unknown, Card>, references: ({ attachmentId?: unknown } | null)[]) =>
  references.flatMap((reference) => cards.get(reference?.attachmentId) ?? []);

/** Makes a stored object an attachment that questions can carry. */
export function attachments({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const objects = state.part(storedObjects);
  const cards = state.part(attachmentCards);

  routes.signed('POST /bot/api/attachments', ({ headers, body }) => {
    const { userId } = callingUser(accounts(), headers);
    const key = String(body.objectKey);
    // The slash after the user id matters: without it, a user u1 could also register what lies in
    // the folder of u12.
    if (!key.startsWith(`attach/${userId}/`)) return failure(400, 'Not your folder', 'ATTACHMENT_INVALID_OBJECT_KEY');
    const stored = objects().get(key);
    if (!stored) return failure(404, 'Nothing is stored under this key', 'ATTACHMENT_NOT_FOUND');
    // Compared without conversion, so a size sent as a string is refused too.
    if (stored.bytes.length !== body.size) return failure(400, 'Another size is stored', 'ATTACHMENT_SIZE_MISMATCH');
    // The number comes from the size of the map, which is unique as long as no card is ever
    // removed. The size on the card is the stored one.
    const card: Card = {
      attachmentId: `att-${cards().size + 1}`,
      displayName: String(body.fileName),
      mimeType: String(body.mimeType),
      size: stored.bytes.length,
      previewUrl: `http://${headers.host}/files/${key}`,
    };
    cards().set(card.attachmentId, card);
    return data(card);
  });
}

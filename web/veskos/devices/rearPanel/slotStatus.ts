// Finds what is wrong with the cards in a slot, and what the operator can do about it.
import { SubcardOnlineState, SubcardType } from '../../foundation/enums/cards';
import type { MessageId } from '../../foundation/messages/lookup';
import { DAUGHTER_CARD_MODEL_IDS, RESOURCE_CARD_MODEL_IDS } from '../../foundation/tables/cardModels';
import type { SubcardRecord } from '../../foundation/types/device';

/**
 * The slot groups the cards, the model decides their role, the type picks the form of a tip, and
 * the online state selects the strategy.
 */
type Card = Pick<SubcardRecord, 'slotId' | 'modelId' | 'cardType' | 'online'>;
type MaybeCard = Card | undefined;

export interface SlotStatus {
  subCardClassName: '' | 'warning' | 'pulled-out';
  subCardErrorTips: readonly MessageId[];
}

/**
 * Either card may be undefined, when the slot has none with that role.
 */
interface Strategy {
  execute(resourceCard: MaybeCard, subCard: MaybeCard): SlotStatus;
}

/** A tip in two forms: for an input card, and for any other. */
type Tip = readonly [input: MessageId, output: MessageId];

const resourceFailed: Tip = ['device-slot-input-master-error', 'device-slot-output-master-error'];
const resourceNotSupported: Tip = ['device-not-support-input-master-card', 'device-not-support-output-master-card'];
const resourceWrong: Tip = ['device-not-support-input-action-card', 'device-slot-not-support-output-master-card'];
const cardFailed: Tip = ['device-slot-input-subcard-error', 'device-slot-output-subcard-error'];
const cardNotSupported: Tip = ['device-not-support-input-card', 'device-not-support-output-card'];
const cardNotInSlot: Tip = ['device-slot-not-support-input-card', 'device-slot-not-support-output-card'];

/**
 * A missing card gets the output form, as only an input card selects the first one.
 */
const say = ([input, output]: Tip, card: MaybeCard) => (card?.cardType === SubcardType.Input ? input : output);

/**
 * The result for combinations without an entry. The same object is returned each time, so callers
 * must not change it.
 */
const NOTHING: SlotStatus = { subCardClassName: '', subCardErrorTips: [] };

/**
 * Ignores the cards. The list of tips is made once and shared by all results of the strategy.
 */
const always = (subCardClassName: SlotStatus['subCardClassName'], ...subCardErrorTips: MessageId[]): Strategy => ({
  execute: () => ({ subCardClassName, subCardErrorTips }),
});

/** Makes a warning with this tip. Its form depends on the resource card, where the slot has one. */
const warnOf = (tip: Tip): Strategy => ({
  execute: (resourceCard, subCard) => ({
    subCardClassName: 'warning',
    subCardErrorTips: [say(tip, resourceCard ?? subCard)],
  }),
});

/**
 * Unlike warnOf, each tip takes its form from its own card. An output resource card that is wrong
 * with an input card that has a warning gives the output form first, then the input form.
 */
const warnOfBoth = (ofResource: Tip, ofSubCard: Tip): Strategy => ({
  execute: (resourceCard, subCard) => ({
    subCardClassName: 'warning',
    subCardErrorTips: [say(ofResource, resourceCard), say(ofSubCard, subCard)],
  }),
});

/**
 * The title comes first and the two steps follow. The entry for an abnormal card spreads them in
 * this order.
 */
export const REPLACED_CARD_TIPS = [
  'device-replace-sub-card-tips-title',
  'device-replace-sub-card-tips-1',
  'device-replace-sub-card-tips-2',
] as const satisfies readonly MessageId[];

const { pullOut, online, warning, notSupported, wrong, versionMismatch, abnormal } = SubcardOnlineState;

/**
 * Builds the key for both filling and searching the table, so the two cannot drift apart. If the
 * states had the values 1 and 2, both cards would give "resource1-sub2", a resource card alone
 * "resource1-sub", and the other card alone "sub-2". The comparison with undefined lets a state of
 * 0 count as present.
 */
const keyOf = (resource: SubcardOnlineState | undefined, sub: SubcardOnlineState | undefined) =>
  resource === undefined ? `sub-${sub ?? ''}` : `resource${resource}-sub${sub ?? ''}`;

/**
 * Each row holds the state of the resource card, that of the daughter card, and the strategy. An
 * undefined second state is a card alone in its slot; an undefined first state is a slot where no
 * resource card was recognised. The states versionMismatch and abnormal occur only in the latter
 * rows, so beside a known resource card they show nothing. A pair must appear once, because a
 * later row with the same key would replace the earlier one.
 */
const STRATEGIES: readonly (readonly [SubcardOnlineState | undefined, SubcardOnlineState | undefined, Strategy])[] = [
  [pullOut, pullOut, always('')],
  [online, pullOut, always('', 'device-subcard-err-pullOut')],
  [warning, pullOut, warnOf(cardFailed)],
  [notSupported, pullOut, warnOf(resourceNotSupported)],
  [wrong, pullOut, warnOf(resourceWrong)],

  [online, online, always('')],
  [warning, online, warnOf(resourceFailed)],
  [notSupported, online, warnOf(resourceNotSupported)],
  [wrong, online, warnOf(resourceWrong)],

  [online, warning, warnOf(cardFailed)],
  [warning, warning, warnOfBoth(resourceFailed, cardFailed)],
  [notSupported, warning, warnOfBoth(resourceNotSupported, cardFailed)],
  [wrong, warning, warnOfBoth(cardNotInSlot, cardFailed)],

  [online, notSupported, warnOf(cardNotSupported)],
  [warning, notSupported, warnOfBoth(resourceFailed, cardNotSupported)],
  [notSupported, notSupported, warnOfBoth(resourceNotSupported, cardNotSupported)],
  [wrong, notSupported, warnOfBoth(cardNotInSlot, cardNotSupported)],

  [online, wrong, warnOf(cardNotInSlot)],
  [warning, wrong, warnOfBoth(resourceFailed, cardNotSupported)],
  [notSupported, wrong, warnOfBoth(resourceNotSupported, cardNotSupported)],
  [wrong, wrong, warnOfBoth(cardNotInSlot, cardNotSupported)],

  [pullOut, undefined, always('pulled-out', 'device-subcard-err-pullOut')],
  [online, undefined, always('', 'device-subcard-err-normal')],
  [warning, undefined, warnOf(resourceFailed)],
  [notSupported, undefined, warnOf(resourceNotSupported)],
  [wrong, undefined, warnOf(cardNotInSlot)],

  [undefined, warning, warnOf(cardFailed)],
  [undefined, notSupported, warnOf(cardNotSupported)],
  [undefined, wrong, warnOf(cardNotInSlot)],
  [undefined, versionMismatch, always('warning', 'device-subcard-version-mismatch')],
  [undefined, abnormal, always('warning', ...REPLACED_CARD_TIPS)],
];

/** The warnings by the states of the two cards in a slot. A combination without an entry needs none. */
export const SubCardStatusStrategies: Readonly<Record<string, Strategy | undefined>> = Object.fromEntries(
  STRATEGIES.map(([resource, sub, strategy]) => [keyOf(resource, sub), strategy]),
);

/**
 * A card that was not found adds an undefined state to the key. With neither card the key is
 * "sub-", which has no entry, so the slot shows nothing.
 */
export const executeStrategy = (resourceCard: MaybeCard, subCard: MaybeCard): SlotStatus =>
  SubCardStatusStrategies[keyOf(resourceCard?.online, subCard?.online)]?.execute(resourceCard, subCard) ?? NOTHING;

/** A card alone in its slot counts as a resource card, whatever its model. */
export function getSlotCardStatus({ subcards }: { subcards: readonly Card[] }, card: Card): SlotStatus {
  // The given card itself is used when the list holds no card of its slot, too.
  const inSlot = subcards.filter(({ slotId }) => slotId === card.slotId);
  if (inSlot.length <= 1) return executeStrategy(card, undefined);
  // The daughter models are kept as several lists, and a match in any of them is enough.
  const isDaughter = ({ modelId }: Card) => DAUGHTER_CARD_MODEL_IDS.some((list) => list.includes(modelId));
  // From here on the given card matters only for its slot, so asking about either of two cards
  // gives the same answer. The first match for each role is taken, and a card whose model is in
  // neither table is left out.
  return executeStrategy(
    inSlot.find(({ modelId }) => RESOURCE_CARD_MODEL_IDS.includes(modelId)),
    inSlot.find(isDaughter),
  );
}

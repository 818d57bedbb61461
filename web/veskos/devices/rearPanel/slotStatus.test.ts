/*
 * Checks the class name and tips that getSlotCardStatus gives for the cards of one slot. Every row
 * lists model, state and, where it matters, type; statusOf turns them into cards of slot 3 and
 * asks about the first. The expected list starts with the class name and goes on with the tips, so
 * a single empty string means that there is nothing to tell.
 */
import { expect, test } from 'vitest';
import { SubcardOnlineState as State, SubcardType } from '../../foundation/enums/cards';
import { getSlotCardStatus } from './slotStatus';

const { Input, Output } = SubcardType;

type Seeded = readonly [modelId: number, state: State, type?: SubcardType];

const statusOf = (...cards: readonly Seeded[]) => {
  const subcards = cards.map(([modelId, online, cardType = Output]) => ({ slotId: 3, modelId, online, cardType }));
  // This card with a warning sits in another slot. If it were counted, a lone card would no longer
  // be treated as alone.
  const elsewhere = { slotId: 4, modelId: 31041, online: State.warning, cardType: Output };
  const { subCardClassName, subCardErrorTips } = getSlotCardStatus(
    { subcards: [elsewhere, ...subcards] },
    subcards[0] ?? expect.unreachable(),
  );
  return [subCardClassName, ...subCardErrorTips];
};

// Models 7 and 8 are in neither table of card models, so they play no role in the lookup. With 7
// beside 30983 only the state of 30983 counts, and with 7 and 8 no state is left at all. An
// abnormal card thus warns beside an unknown one, but not when it is alone, as it then counts as
// the resource card.
test.each<[string, Seeded[], string[]]>([
  ['a sound card alone', [[31041, State.online]], ['', 'device-subcard-err-normal']],
  ['a card that was pulled out', [[31040, State.pullOut]], ['pulled-out', 'device-subcard-err-pullOut']],
  ['a lone card of another type than before', [[31041, State.abnormal]], ['']],
  ['a lone card of another version', [[31041, State.versionMismatch]], ['']],
  [
    'both cards pulled out',
    [
      [31040, State.pullOut],
      [31041, State.pullOut],
    ],
    [''],
  ],
  [
    'a card pulled off its resource card',
    [
      [31040, State.online],
      [31041, State.pullOut],
    ],
    ['', 'device-subcard-err-pullOut'],
  ],
  [
    'an output card that the device lacks',
    [
      [31040, State.online],
      [31041, State.notSupported],
    ],
    ['warning', 'device-not-support-output-card'],
  ],
  [
    'a wrong input resource card',
    [
      [30976, State.wrong, Input],
      [30983, State.online, Input],
    ],
    ['warning', 'device-not-support-input-action-card'],
  ],
  [
    'two faults, each told by its own card',
    [
      [31040, State.wrong],
      [30983, State.warning, Input],
    ],
    ['warning', 'device-slot-not-support-output-card', 'device-slot-input-subcard-error'],
  ],
  [
    'a failed input card on a card that is unknown',
    [
      [7, State.online],
      [30983, State.warning, Input],
    ],
    ['warning', 'device-slot-input-subcard-error'],
  ],
  [
    'a replaced card on a card that is unknown',
    [
      [7, State.online],
      [30983, State.abnormal],
    ],
    [
      'warning',
      'device-replace-sub-card-tips-title',
      'device-replace-sub-card-tips-1',
      'device-replace-sub-card-tips-2',
    ],
  ],
  [
    'two unknown cards',
    [
      [7, State.warning],
      [8, State.warning],
    ],
    [''],
  ],
])('%s', (_name, cards, expected) => {
  expect(statusOf(...cards)).toEqual(expected);
});

/*
 * Checks the pure helpers for cards and connectors on small hand-made records: which card types a
 * device has, which connector comes first, how measured data is merged in, and a few rules for
 * sorting, allowing, picking and clearing. The two builders below fill in just the fields these
 * helpers need and cast the rest away.
 */
import { expect, test, vi } from 'vitest';
import { SubcardOnlineState, SubcardPresence, SubcardType } from '../../../foundation/enums/cards';
import { InterfaceCategory, SignalState } from '../../../foundation/enums/interface';
import type { SubcardConnector, SubcardRecord } from '../../../foundation/types/device';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import {
  clearInterfaceIdListsStaggered,
  findFirstOnlineConnectorOfType,
  getSubcardPresence,
  matchesAllowRule,
  mergeInterfacesIntoSubcards,
  pickIndexedEntry,
  sortInterfacesBySlotAndConnector,
} from './interfaceTools';

const { Input, Output, Mix } = SubcardType;

/**
 * Ids come from slot and index: slot 1 with index 2 gives 12. They stay unique while the index is
 * below 10. The state starts as disabled, so a merge that changes it can be seen.
 */
const connector = (slotId: number, index = 0) =>
  ({
    interfaceId: slotId * 10 + index,
    slotId,
    index,
    state: SignalState.disabled,
    auxiliaryInfo: { connectorInfo: { interfaceType: InterfaceCategory.Input } },
  }) as SubcardConnector;

const card = (cardType: SubcardType, connectors: SubcardConnector[], online = SubcardOnlineState.online) =>
  ({ cardType, connectors, online }) as SubcardRecord;

// A card counts for its side only if it has connectors, and a mixed card counts for neither. So an
// input card beside an empty output card still gives `noOutputSubcard`.
test.for([
  ['no cards', undefined, SubcardPresence.noSubcard],
  [
    'an output card without connectors',
    [card(Input, [connector(1)]), card(Output, [])],
    SubcardPresence.noOutputSubcard,
  ],
  ['only mixed cards', [card(Mix, [connector(1)])], SubcardPresence.noSubcard],
  ['only outputs', [card(Output, [connector(1)])], SubcardPresence.noInputSubcard],
  ['both', [card(Input, [connector(1)]), card(Output, [connector(2)])], SubcardPresence.haveSubcard],
] as const)('a device with %s', ([, subcards, presence]) => {
  // The rows are readonly through `as const`, so the list is copied into a mutable one. The `&&`
  // lets undefined through for the row without cards.
  expect(getSubcardPresence({ subcards: subcards && [...subcards] })).toBe(presence);
});

test('the first connector is that of the lowest slot whose card is there', () => {
  // The order is mixed up on purpose. Slot 0 is lowest but its card is pulled out, and slot 1
  // lists index 1 ahead of index 0, yet slot 1 with index 0 has to win.
  const subcards = [
    card(Input, [connector(3)]),
    card(Input, [connector(1, 1), connector(1)]),
    card(Input, [connector(0)], SubcardOnlineState.pullOut),
  ];
  expect(findFirstOnlineConnectorOfType({ subcards }, InterfaceCategory.Input)).toMatchObject({ slotId: 1, index: 0 });
  expect(findFirstOnlineConnectorOfType({ subcards }, InterfaceCategory.Output)).toBeUndefined();
});

test('connectors take over what their interfaces measure', () => {
  const device = { subcards: [card(Input, [connector(1), connector(1, 1), connector(1, 2), connector(1, 3)])] };
  const measured = (interfaceId: number, actualTiming?: { refresh: number }) =>
    ({ interfaceId, auxiliaryInfo: { connectorInfo: { workMode: 1 } }, actualTiming }) as InterfaceRecord;
  // Connector 10 measures a refresh of 0 and 12 has no timing, so both become `noSignal`. 11 runs
  // at 60 and has a signal. 13 has no interface record and keeps its disabled state.
  const merged = mergeInterfacesIntoSubcards(
    [measured(10, { refresh: 0 }), measured(11, { refresh: 60 }), measured(12)],
    device,
  );
  const { noSignal, haveSignal, disabled } = SignalState;
  expect(merged.subcards[0]?.connectors?.map(({ state }) => state)).toEqual([noSignal, haveSignal, noSignal, disabled]);
  // The merge must leave its input untouched, and with nothing to merge it gives back the very
  // same object.
  expect(device.subcards[0]?.connectors?.[0]?.state).toBe(disabled);
  expect(mergeInterfacesIntoSubcards([], device)).toBe(device);
});

test('small rules', () => {
  const at = (slotId: number, connectorId: number) => ({ interfaceIdObj: { slotId, connectorId } });
  // Slot decides first, then connector. An entry without an id object goes to the front.
  expect(sortInterfacesBySlotAndConnector([at(2, 0), at(1, 1), at(1, 0), {}])).toEqual([
    {},
    at(1, 0),
    at(1, 1),
    at(2, 0),
  ]);

  // A missing rule allows everything, while an empty list allows nothing. A function is called
  // with the context to get the list, and if it returns undefined the value is refused, unlike
  // with a missing rule.
  expect(matchesAllowRule(undefined, 0, 'a')).toBe(true);
  expect(matchesAllowRule([], 0, 'a')).toBe(false);
  expect(matchesAllowRule((context: string) => [context], 'a', 'a')).toBe(true);
  expect(matchesAllowRule(() => undefined, 0, 'a')).toBe(false);

  const list = (isFiltered: boolean) => (isFiltered ? [] : ['a', 'b']);
  // Index 9 is beyond the two entries and falls back to the first, 'a'. An empty list gives
  // undefined.
  expect([pickIndexedEntry(list, 1), pickIndexedEntry(list, 9), pickIndexedEntry(() => [], 0)]).toEqual([
    'b',
    'a',
    undefined,
  ]);

  const setList = vi.fn();
  clearInterfaceIdListsStaggered('output', setList);
  // The order of the calls is checked too. `overInputIds` is not among them, so clearing for the
  // outputs keeps the inputs already seen.
  expect(setList.mock.calls).toEqual([
    ['outputIds', []],
    ['overOutputIds', []],
    ['inputIds', []],
  ]);
});

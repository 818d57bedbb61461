// @vitest-environment happy-dom

import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { LocaleId } from '../../foundation/messages/localeId';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { ConnectorChoiceSection } from './ConnectorChoiceSection';
import {
  buildConnectorGroups,
  buildFirstGroup,
  changeGroup,
  countMissing,
  getSelectorSaveState,
  type InterfaceSelectorGroup,
  isChoiceChanged,
  keepChoice,
  listLeaving,
  restoreInterlaced,
  supportsConnectorSelect,
  toggleItem,
  toRemoveInterlaceList,
  withinLimit,
} from './connectorGroups';
import { SelectorList } from './SelectorList';

const { HDMI_2_0, SDI_12G } = InterfaceType;

// Vitest hoists this call above the imports, so the modules under test already load with the
// mocked logger.
vi.mock('../../foundation/logging/logger');

afterEach(cleanup);

/**
 * Holds just the fields that these tests need, hence the cast through unknown. The id doubles as
 * the place on the card, so that a group can list its connectors by the same numbers.
 */
const connector = (interfaceId: number, isChosen: boolean, type = HDMI_2_0) =>
  ({
    interfaceId,
    type,
    state: 0,
    general: { name: `IN ${interfaceId}` },
    interfaceIdObj: { slotId: 2, connectorId: interfaceId },
    auxiliaryInfo: {
      connectorInfo: { workMode: isChosen ? ConnectorBackupRole.main : ConnectorBackupRole.none, interfaceType: 2 },
      group: { id: 1 },
    },
  }) as unknown as InterfaceRecord;

const describe = (groups: string, support = 1) =>
  describedBy({
    'subcard/inputcard/30983.xml': `<Subcards><Subcard ModelId="30983"><ConnectorSelect Support="${support}"><Capacity>
      ${groups}</Capacity></ConnectorSelect></Subcard></Subcards>`,
  });

/**
 * The printed number 4 comes back in the name "INPUT 4" and in output labels such as "OUT 4-3".
 */
const group = (selectNum: number, ...positions: number[]) =>
  `<Group PrintKeyNo="4" SelectNum="${selectNum}">${positions.map((at) => `<Connector Position="${at}"/>`).join('')}</Group>`;

/**
 * Takes one flag for each connector, with ids from 0. Position 99 has no connector and must be
 * left out of the group. Connector 3 alone is SDI, which is de-interlaced as soon as it is chosen,
 * while the HDMI ones are not.
 */
const build = (selectNum: number, ...chosen: boolean[]) =>
  buildConnectorGroups(describe(group(selectNum, ...chosen.keys(), 99)), {
    modelId: 30983,
    connectors: chosen.map((isChosen, id) => connector(id, isChosen, id === 3 ? SDI_12G : HDMI_2_0)),
  });

/**
 * Does what a click in the list does, but without the limit on de-interlaced connectors that
 * SelectorList adds. The tests go on using the groups they pass in, so a change has to return new
 * ones. An id that is not in the group fails the test.
 */
function click(groups: InterfaceSelectorGroup[], id: number): InterfaceSelectorGroup[] {
  const [only] = groups;
  const item = only?.selectorList.find(({ interfaceId }) => interfaceId === id);
  return only && item ? [changeGroup(only, toggleItem(item))] : expect.unreachable();
}

const listChosen = ([only]: InterfaceSelectorGroup[]) =>
  only?.selectorList.flatMap(({ isChecked, interfaceId }) => (isChecked ? interfaceId : []));
/**
 * Lists the connectors whose mark is visible, which need not be the chosen ones.
 */
const listMarked = ([only]: InterfaceSelectorGroup[]) =>
  only?.selectorList.flatMap(({ hideChecked, interfaceId }) => (hideChecked ? [] : interfaceId));

test('a group is chosen up to its number, and a single choice replaces the one before', () => {
  const fresh = build(2, true, false, false, false);
  expect(fresh).toMatchObject([{ groupName: 'INPUT 4', selectNum: 2, selectorList: { length: 4 } }]);
  expect([countMissing(fresh), listMarked(fresh)]).toEqual([1, [0]]);

  const full = click(fresh, 3);
  expect([listChosen(full), listMarked(full), countMissing(full)]).toEqual([[0, 3], [0, 3], 0]);
  expect(full[0]?.selectorList[3]?.isInterlace).toBe(true);
  expect(toRemoveInterlaceList(full[0]?.selectorList ?? [])).toEqual([
    { interfaceId: 0, removeInterlace: { enable: 0 } },
    { interfaceId: 3, removeInterlace: { enable: 1 } },
  ]);
  expect(listChosen(click(full, 1)), 'beyond the number').toEqual([0, 3]);

  // Here only connector 0 is chosen, just as in `fresh`, yet all four marks show and not one.
  // Marks therefore depend on the last step too: taking a connector out of a full group offers all
  // of them again. Connector 3 also loses its de-interlacing.
  const less = click(full, 3);
  expect([listMarked(less), less[0]?.selectorList[3]?.isInterlace]).toEqual([[0, 1, 2, 3], false]);
  expect(listChosen(click(build(1, true, false), 1))).toEqual([1]);

  // The group asks for 4 but has 2 connectors, so one more is missing at first, not three, and
  // none after the click.
  const small = build(4, true, false);
  expect([small, click(small, 1)].map(countMissing), 'a card with few connectors').toEqual([1, 0]);

  // In a single choice, a click on the chosen connector neither clears it nor resets its
  // de-interlacing.
  const lone = click(build(1, true, false, false, false), 3);
  expect(click(lone, 3), 'clicked twice').toEqual(lone);
  expect(lone[0]?.selectorList[3]).toMatchObject({ isChecked: true, isInterlace: true });
});

test('a report keeps edits that are not applied, unless the device has changed the choice itself', () => {
  const baseline = build(2, true, true, false);
  const groups = click(click(baseline, 1), 2);
  expect([isChoiceChanged(groups, baseline), isChoiceChanged(baseline, baseline)]).toEqual([true, false]);
  expect(listLeaving(groups, baseline).map(({ interfaceId }) => interfaceId)).toEqual([1]);

  // This report differs from the baseline in signal state alone. The edited choice of 0 and 2
  // survives, and the new state is taken over with it.
  const withSignal = baseline.map((one) => ({
    ...one,
    selectorList: one.selectorList.map((item) => ({ ...item, connectorState: 1 })),
  }));
  const kept = keepChoice(withSignal, groups, baseline);
  expect([listChosen(kept), kept[0]?.selectorList[0]?.connectorState]).toEqual([[0, 2], 1]);
  // Here the device itself has gone from 0 and 1 to 1 and 2, so its choice replaces the edits.
  expect(listChosen(keepChoice(build(2, false, true, true), groups, baseline))).toEqual([1, 2]);
});

test('a choice of connectors waits for its Apply button while another card is shown', () => {
  const draw = (slotId: number, ...chosen: boolean[]) => (
    <ConnectorChoiceSection
      name={`SIM30006M ${slotId} 30983`}
      reported={build(1, ...chosen)}
      isPlain={false}
      maxInterlaced={4}
      hidesGroupNames={false}
      onAir={new Set()}
      nameOnAir={() => ''}
      apply={async () => true}
    />
  );
  // Gives the labels of the pressed buttons, then whether Apply is disabled, which tells if a
  // draft is waiting.
  const read = () => [
    ...screen.getAllByRole('button', { pressed: true }).map((button) => button.textContent),
    screen.getByRole<HTMLButtonElement>('button', { name: 'Apply' }).disabled,
  ];
  setPageLanguage(LocaleId.enUS);
  const { rerender, unmount } = render(draw(2, true, false, false), { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: /IN 1/ }));
  // The same mounted section now gets the name of another card. The draft belongs to the name, so
  // connector 1 must not appear as chosen here, and it returns below once slot 2 is mounted again.
  rerender(draw(3, true, false, false));
  expect(read()).toEqual(['IN 0', true]);
  unmount();
  const again = render(draw(2, true, false, false), { wrapper: PageLanguageProvider });
  expect(read()).toEqual(['IN 1', false]);
  // What the device has chosen since counts.
  again.unmount();
  render(draw(2, false, false, true), { wrapper: PageLanguageProvider });
  expect(read()).toEqual(['IN 2', true]);
});

test('a connector that is chosen again is de-interlaced as before, as far as its card can', () => {
  const [fresh = expect.unreachable()] = build(2, true, false, false, false);
  const baseline = [
    { ...fresh, selectorList: fresh.selectorList.map((item, at) => ({ ...item, isInterlace: at === 0 })) },
  ];
  // Clicks the ids in turn and restores after each click, as the section does. The baseline stays
  // what the device reported, with only connector 0 de-interlaced, so it still tells how 0 was
  // after it has been switched off.
  const readAfter = (maxInterlaced: number, ...ids: number[]) =>
    ids
      .reduce((shown, id) => restoreInterlaced(click(shown, id), shown, baseline, maxInterlaced), baseline)
      .flatMap(({ selectorList }) => selectorList.flatMap((item) => (item.isInterlace ? item.interfaceId : [])));
  expect(readAfter(2, 0)).toEqual([]);
  expect(readAfter(2, 0, 1, 0)).toEqual([0]);
  // Connector 3 is de-interlaced on being chosen and takes one place. With two places 0 gets its
  // own back; with one it is chosen without it.
  expect([readAfter(2, 0, 3, 0), readAfter(1, 0, 3, 0)]).toEqual([[0, 3], [3]]);
});

test('a plain list is applied when enough is chosen and no limit is exceeded', () => {
  const card = { modelId: 30983, connectors: [connector(1, true), connector(2, true), connector(3, false)] };
  const first = buildFirstGroup(describe(group(2, 1, 2, 3)), card);
  expect(listMarked([first])).toEqual([1, 2]);
  const initialItems = first.selectorList;
  const [less] = click([first], 1);
  const [other] = less ? click([less], 3) : [];
  // An undefined list falls back to the initial items, for which Apply is disabled. A failed click
  // above therefore cannot pass as the one case that expects it enabled.
  const ask = (items = initialItems, limits: object = {}) =>
    getSelectorSaveState({ items, initialItems, requiredSelectedCount: 2, ...limits }).disabled;
  expect([ask(), ask(less?.selectorList), ask(other?.selectorList)]).toEqual([true, true, false]);
  // Connectors 2 and 3 are both HDMI, one more than this limit allows. The next line fails the
  // lower limit instead, as neither is de-interlaced.
  expect(ask(other?.selectorList, { typeLimit: { [HDMI_2_0]: 1 } })).toBe(true);
  expect(ask(other?.selectorList, { interlaceLimit: { min: 1 } })).toBe(true);
  const [interlaced, next] = initialItems.map((item) => ({ ...item, isInterlace: true }));
  const lone = { ...first, selectorList: interlaced ? [interlaced] : [] };
  const limit = (selectNum: number, most: number) =>
    next && withinLimit([{ ...lone, selectNum }], next, most).isInterlace;
  // One connector is already de-interlaced. With room for one, the next is refused; with room for
  // two, it is accepted. In a single choice it replaces the first, so the place becomes free.
  expect([limit(2, 1), limit(2, 2), limit(1, 1)]).toEqual([false, true, true]);
});

test('a group of outputs has the number that is printed at it, and inputs keep their names', () => {
  const output = { ...connector(2, true), auxiliaryInfo: { connectorInfo: { workMode: 0, interfaceType: 4 } } };
  const labelsOf = (record: InterfaceRecord) => {
    const groups = buildConnectorGroups(describe(group(1, 2)), { modelId: 30983, connectors: [record] });
    const { container } = render(
      <SelectorList groups={groups} onChange={() => {}} maxInterlaced={1} onAir={new Set()} />,
    );
    return container.querySelector('.choice')?.textContent;
  };
  // The label joins the printed number 4 with the place on the card counted from 1, so position 2
  // gives 3, although the group has no other connector.
  expect([output as InterfaceRecord, connector(2, true)].map(labelsOf)).toEqual(['OUT 4-3', 'IN 2']);
});

test('a card offers the choice only where its device does not leave it out', () => {
  expect([describe('', 1), describe('', 0)].map((one) => supportsConnectorSelect(one, 30983))).toEqual([true, false]);
  // The card's own description supports the choice, but the device's entry for this card does not
  // mention it, and the device decides. Without any such entry, as above, the card's description
  // counts.
  const leftOut = describedBy({
    'device/feature.xml':
      '<Device><Features><Subcards><Subcard ModelId="30983" Support="1"/></Subcards></Features></Device>',
    'subcard/inputcard/30983.xml':
      '<Subcards><Subcard ModelId="30983"><ConnectorSelect Support="1"/></Subcard></Subcards>',
  });
  expect(supportsConnectorSelect(leftOut, 30983)).toBe(false);
});

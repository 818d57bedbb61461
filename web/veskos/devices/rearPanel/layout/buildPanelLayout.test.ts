/*
 * Builds the panels of simulated devices and checks where their parts lie, what they are called
 * and which can be chosen. Each test goes through open, which starts a new model, fetches and
 * parses the device's own listing, and makes the layout from it and the reported cards. The
 * rectangle helpers then turn the nested positions of slots, groups and connectors into places on
 * the whole drawing, so that they can be compared with each other and with its size.
 */
import { expect, test } from 'vitest';
import { withConnectors } from '../../../../../simulator/model/nodes/withConnectors';
import { startModel } from '../../../../../tests/support/modelBench';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { parseDeviceConfigFiles } from '../../../device/utils/xml/parseListing';
import { DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { applyPanelConfigTweaks } from '../applyPanelConfigTweaks';
import { buildPanelLayout, type PanelSocket } from './buildPanelLayout';
import { completeFixedSlots, getFixedSlotIndexes } from './fixedSlots';
import { type PanelElement, PanelElementType, type PanelLayout } from './panelLayout';

/**
 * The ids come from the place in the list, from 100-0-42 for AC to 100-4-42 for AC 2. The test of
 * the places looks for the first of them.
 */
const SOCKETS: PanelSocket[] = ['AC', 'LAN', 'USB', 'GENLOCK', 'AC 2'].map((label, at) => ({
  id: `100-${at}-42`,
  type: 42,
  label,
}));

/** Builds the panel of a simulated device, as if only these cards were reported. */
function open(
  sn: string,
  isReported = (_slotId: number) => true,
  prepare: (model: ReturnType<typeof startModel>) => unknown = () => {},
) {
  const model = startModel();
  // Must run before the device and its listing are read, so that both show what it has changed.
  prepare(model);
  const { service, send } = model;
  const device = service.state.devices[sn] ?? expect.unreachable();
  const listing = send('GET node/config-file', { sn, query: { nodeId: 1, para: 1 } }).data;
  const description = new DeviceXmlConsumeReader(parseDeviceConfigFiles(listing));
  // Only the cards given to the builder are filtered. The returned device still has all of its
  // own.
  const cards = withConnectors(device.subcardList, device.interfaceList).filter(({ slotId }) => isReported(slotId));
  const { modelId } = device.baseInfo;
  const layout = buildPanelLayout({ modelId, cards, description, isPlugin: true, sockets: SOCKETS });
  return { device, description, layout: completeFixedSlots(layout, modelId, getFixedSlotIndexes(description)) };
}

/**
 * A missing position or size counts as 0.
 */
const toRectangle = ({ position, size }: Pick<PanelElement, 'position' | 'size'>): Rectangle => ({
  x: position?.left ?? 0,
  y: position?.top ?? 0,
  width: size?.width ?? 0,
  height: size?.height ?? 0,
});

const move = (rectangle: Rectangle, by: Rectangle) => ({ ...rectangle, x: rectangle.x + by.x, y: rectangle.y + by.y });

function listConnectors(elements: readonly PanelElement[], origin: Rectangle): { id: string; place: Rectangle }[] {
  // Positions are relative to the parent, so they are added up on the way down: a connector at 5,
  // 3 in a group at 10, 20 in a slot at 100, 0 lies at 115, 23. Slots and groups are only passed
  // through and are not listed themselves.
  return elements.flatMap((element) => {
    const place = move(toRectangle(element), origin);
    if (element.type === PanelElementType.interface) return { id: element.id, place };
    return listConnectors(element.customElement?.elements ?? [], place);
  });
}

const listAll = ({ elements }: PanelLayout) => listConnectors(elements, { x: 0, y: 0, width: 0, height: 0 });

/**
 * The comparisons are strict, so parts that merely touch do not overlap: one from 0 to 10 and one
 * from 10 to 20 are apart.
 */
const overlaps = (a: Rectangle, b: Rectangle) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

/**
 * Each pair is compared once, as a place is held only against those after it. The result names the
 * pairs, so a failure tells which connectors collide.
 */
const findOverlaps = (places: readonly { id: string; place: Rectangle }[]) =>
  places.flatMap((one, at) =>
    places.slice(at + 1).flatMap((other) => (overlaps(one.place, other.place) ? `${one.id} and ${other.id}` : [])),
  );

const DEVICES = [
  ...['SIM30006A', 'SIM30006M', 'SIM25116A', 'SIM25116L', 'SIM28942M'],
  ...['SIM28943P', 'SIM28944P', 'SIM28944Q', 'SIM5141P', 'SIM25115P'],
];

test.each(DEVICES)('every connector of %s has a place of its own on the panel', (sn) => {
  const { device, layout } = open(sn);
  if (!layout) return expect.unreachable();
  const connectors = listAll(layout);
  // The ids must be unique, because a connector finds its record and its signal by them, and React
  // uses them as keys.
  const ids = connectors.map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
  // Every connector that the device reports must be drawn, under an id of slot, model and
  // connector. The panel may hold more, such as the other sockets.
  expect(ids).toEqual(
    expect.arrayContaining([
      ...device.interfaceList.map((one) => `${one.slotId}-${one.modelId}-${one.interfaceIdObj.connectorId}`),
      '100-0-42',
    ]),
  );
  expect(findOverlaps(connectors)).toEqual([]);
  // Slots are compared only with slots, since connectors lie inside them and would count as
  // overlaps.
  expect(findOverlaps(layout.elements.map((slot) => ({ id: slot.id, place: toRectangle(slot) })))).toEqual([]);
  for (const { id, place } of connectors) {
    expect(place.x >= 0 && place.x + place.width <= layout.size.width, id).toBe(true);
    expect(place.y >= 0 && place.y + place.height <= layout.size.height, id).toBe(true);
  }
});

test('a frame that does not describe its slots gets the names of its slots and cards from its model', () => {
  const namesOf = (sn: string) => open(sn).layout?.elements.map(({ label, cardName }) => [label, cardName]);
  expect(namesOf('SIM28943P')).toEqual(
    expect.arrayContaining([
      ['输入卡', '输入卡INPUT 5-6'],
      ['输出卡', '输出卡'],
    ]),
  );
  // Without a cardName the drawing falls back on the name that the card reports.
  expect(namesOf('SIM5141P')).toContainEqual(['混合卡槽', undefined]);
});

test('a frame names the connectors that form one input, and an unknown card stands as a blank', () => {
  // Gives the labels of the groups alone. Connectors that stand by themselves are left out.
  const groupsOf = (sn: string, slot: number) =>
    open(sn)
      .layout?.elements.find(({ slotId }) => slotId === slot)
      ?.customElement?.elements.flatMap(({ type, label }) => (type === PanelElementType.interfaceGroup ? label : []));
  expect(groupsOf('SIM28943P', 0)).toEqual(['Input 5', 'Input 6']);
  expect(groupsOf('SIM28944P', 3)?.slice(0, 2)).toEqual(['Input 9', 'Input 10']);
  // In a set of the DS series every input of this card has one connector.
  expect(groupsOf('SIM28944Q', 3)).toEqual(['OPT']);
  // A slot without a customElement would give undefined here, so the 0 shows that it is there and
  // has no connectors.
  const box = open('SIM5141P').layout?.elements.map(({ slotId, subType, customElement }) => [
    slotId,
    subType,
    customElement?.elements.length,
  ]);
  expect(box).toEqual(
    expect.arrayContaining([
      [3, 65001, 0],
      [4, -1, 0],
    ]),
  );
});

test('a box whose capacity is switched up lets two of its places be chosen no more', () => {
  const { layout: panelConfig } = open('SIM25115P');
  if (!panelConfig) return expect.unreachable();
  // Looks at the fourth and fifth element of the main card. Only the fifth is locked by its id
  // here; the other id belongs to a group and is tried below.
  const isSelectable = (isYorv1WithSwitchAndLargeLoadParam: boolean) =>
    applyPanelConfigTweaks({ panelConfig, isYorv1WithSwitchAndLargeLoadParam })
      .elements[0]?.customElement?.elements.slice(3, 5)
      .map(({ supportSelect }) => supportSelect);
  expect([isSelectable(false), isSelectable(true)]).toEqual([
    [true, true],
    [true, false],
  ]);
  // The two fibres lie in a group.
  const [slot] = panelConfig.elements;
  const [connector] = slot?.customElement?.elements ?? [];
  if (!slot?.customElement || !connector) return expect.unreachable();
  // The group is made by hand around a real connector and has the id that the tweak looks for. The
  // slot keeps its own id, or the tweak would pass it over.
  const group = {
    ...connector,
    id: '100-25115-2000:2000-2001',
    customElement: { ...slot.customElement, elements: [connector] },
  };
  const withGroup = { ...slot, customElement: { ...slot.customElement, elements: [group] } };
  const [drawn] = applyPanelConfigTweaks({
    panelConfig: { ...panelConfig, elements: [withGroup] },
    isYorv1WithSwitchAndLargeLoadParam: true,
  }).elements;
  // The lock must reach the connectors inside too, as each of them decides by its own
  // supportSelect whether it is a button.
  expect(drawn?.customElement?.elements[0]).toMatchObject({
    supportSelect: false,
    customElement: { elements: [{ supportSelect: false }] },
  });
});

test('of two cards in a slot the upper one is seen', () => {
  // The second card is put into slot 1 before the layout is built. The undefined keeps the
  // default, by which all cards are reported.
  const { layout } = open('SIM30006A', undefined, ({ cause }) =>
    cause('SIM30006A', 'daughterCard', { slotId: 1, modelId: 30985, online: SubcardOnlineState.online }),
  );
  const slot = layout?.elements.filter(({ slotId }) => slotId === 1) ?? [];
  // The whole list is compared, so the covered card must not appear as a second element for the
  // slot.
  expect(slot.map(({ subType, customElement }) => [subType, customElement?.elements.length])).toEqual([[30985, 2]]);
});

test('a main card that is not reported keeps its place on the panel', () => {
  const { layout } = open('SIM30006A', (slotId) => slotId !== 100);
  // The main card is expected at the end of the elements, even when its place is filled in without
  // a report.
  const main = layout?.elements.at(-1);
  expect(main).toMatchObject({ slotId: 100, subType: 30006, online: SubcardOnlineState.pullOut });
  expect(findOverlaps((layout?.elements ?? []).map((slot) => ({ id: slot.id, place: toRectangle(slot) })))).toEqual([]);
  // When the card is reported, its place must not be added a second time.
  expect(open('SIM30006A').layout?.elements.filter(({ slotId }) => slotId === 100)).toHaveLength(1);
});

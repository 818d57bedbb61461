/*
 * Runs the key assignment on a bench and checks which key each screen, layer, input and preset
 * ends on, and what the service is asked to bind or clear. A test picks a habit with chooseHabit,
 * may change the panel or send commands with tell, and then awaits settle for the desk's lists and
 * the requests. Under the default habit free keys are dealt out and bound, while a custom habit
 * only shows what its bindings say. The expected numbers depend on both the bindings given and the
 * order in which objects are dealt keys.
 */
import { expect, test, vi } from 'vitest';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { keysOf, startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { unansweredReply } from '../../api/client/serviceReply';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { LayerSourceTabLabel, LayerSourceType, PictureType } from '../../foundation/enums/source';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { LayerRecord } from '../../foundation/types/layer';
import { toPanelPictureRecords } from '../payload/inputRecords';
import { getLayerOriginId } from './layerOriginId';

const { screen, layer, input, preset } = CommandCategory;

/**
 * The extra fields are spread last, so a case can add an origin or name another project.
 */
const bind = (businessType: CommandCategory, id: string | number, positions: number[], fields = {}) => ({
  businessType,
  businessId: String(id),
  positions,
  ...fields,
});

/**
 * Leaves out the records that lie on no key, so that the expected lists hold only what the habit
 * has placed.
 */
const placed = (records: { name: string; index: number[] }[]) => keysOf(records.filter(({ index }) => index.length));

test('the default habit fills the gaps between bound screens, and leaves one off that it keeps off', async () => {
  const { chooseHabit, manager, settle } = startSnapshotBench();
  // Keys 1 and 3 are held, so the two screens without a binding get 2 and 4. The empty list is a
  // binding too: that screen counts as placed, gets no key and stays ahead of the newly dealt ones
  // in the result.
  chooseHabit('default', [bind(screen, LEFT_WING, [1]), bind(screen, `${A}-3`, [3]), bind(screen, `${B}-2`, [])]);
  const desk = await settle();
  expect(keysOf(desk.screens)).toEqual(['Left wing 1', 'Right wing', 'Confidence 3', 'Main 2', 'Side LED 4']);
  expect(desk.bound).toContainEqual([2, 4].map((keyPosition) => expect.objectContaining({ areaType: 1, keyPosition })));

  // The dealt keys are now in the worker's copy of the habit, so a second round finds every screen
  // placed and asks for nothing.
  manager.startDataChange();
  expect(await settle()).toMatchObject({ puts: 0, bound: [] });
});

test('the service hears again of keys that the default habit has given away, if it has not answered', async () => {
  const { chooseHabit, model, service, settle, webFetch } = startSnapshotBench();
  const send = vi.mocked(webFetch.send);
  const answer = send.getMockImplementation() ?? expect.unreachable();
  // Each distinct position request goes unanswered once. Only a repeat with the very same body
  // reaches the real answer.
  const lost = new Set<unknown>();
  send.mockImplementation(async (name, options) => {
    const body = JSON.stringify(options?.body);
    if (!name.includes('/position/') || lost.has(body)) return answer(name, options);
    lost.add(body);
    return unansweredReply() as never;
  });
  // The service starts without bindings, so whatever it holds at the end has come from the
  // repeated requests.
  service.happen(({ state }) => void state.desk.keyPositions.splice(0));
  chooseHabit('default', []);
  await settle();
  const listKeys = (bindings: readonly KeyPositionBinding[] = []) =>
    bindings.map(({ businessType, businessId, positions }) => `${businessType} ${businessId} ${positions}`).sort();
  const noted = listKeys(model.getActiveHabitConfig()?.keyPositions);
  // Two empty lists would be equal as well, so the comparison below needs some noted keys to mean
  // anything.
  expect(noted).not.toEqual([]);
  expect(listKeys(service.state.desk.keyPositions)).toEqual(noted);
});

// Bindings of presets outside the list still block their keys unless hidden, hence 3 to 8 in the
// first case. In the last case preset 1 is hidden on key 1, which preset 2 holds openly, so preset
// 1 is dealt the first free key, 2.
test.each([
  ['keys of other presets', [bind(preset, 8, [1]), bind(preset, 9, [2])], '3 4 5 6 7 8'],
  [
    'keys of other areas and projects',
    [bind(screen, MAIN, [1]), bind(preset, 2, [1], { projectId: 'X' })],
    '1 2 3 4 5 6',
  ],
  ['the hidden key of a preset that is gone', [bind(preset, 9, [1], { hide: 1 })], '1 2 3 4 5 6'],
  ['a hidden key of its own', [bind(preset, 3, [1], { hide: 1 })], '2 3 1 4 5 6'],
  ['a binding without keys', [bind(preset, 3, []), bind(preset, 4, [1])], '2 3 4 1 5 6'],
  ['a hidden key that another has taken', [bind(preset, 1, [1], { hide: 1 }), bind(preset, 2, [1])], '2 1 3 4 5 6'],
])('presets get their keys by serial, given %s', async (_, bindings, expected) => {
  const { chooseHabit, model, readPresets, settle } = startSnapshotBench();
  // The list is turned round to show that keys follow the serial and not the place in the list.
  // The result keeps the list's order and is turned back before it is compared.
  model.setPreset(readPresets().toReversed());
  chooseHabit('default', bindings);
  const { presets } = await settle();
  expect(
    presets
      .flatMap(({ index }) => index)
      .reverse()
      .join(' '),
  ).toBe(expected);
});

test('a custom habit shows what the operator has laid out, on all screens, and binds nothing', async () => {
  const { chooseHabit, settle } = startSnapshotBench();
  const origin = `${LEFT_WING}_2_${A}`;
  // Key 4 is named twice and shows once. The first layer is found by its full origin, the second
  // by its device alone. An input needs its device and source type to match, not just its id.
  chooseHabit('custom', [
    bind(screen, LEFT_WING, [4, 7, 4]),
    bind(layer, 131072, [2], { originId: origin }),
    bind(layer, 98304, [3], { originId: B }),
    bind(input, 1, [5], { originId: A, businessDetailType: LayerSourceType.input }),
    bind(input, 2, [6], { originId: B, businessDetailType: LayerSourceType.input }),
    bind(input, 3, [7], { originId: A, businessDetailType: LayerSourceType.Logo }),
    bind(preset, 5, [1]),
  ]);
  const { screens, layers, inputs, presets, bound } = await settle();
  expect([screens, layers, inputs, presets].map(placed)).toEqual([
    ['Left wing 4,7'],
    ['Close-up 2', 'Panel 3'],
    ['Camera 1 5'],
    ['Film 1'],
  ]);
  expect(bound).toEqual([]);
});

test.each([
  ['inputs', input],
  ['backgrounds', CommandCategory.bkg],
])('a background picture lies on its key when the habit files it under %s', async (_, area) => {
  const { chooseHabit, model, settle } = startSnapshotBench();
  const signalType = LayerSourceTabLabel.Bkg;
  const picture = { pictureId: 7, pictureObj: { type: PictureType.BKG }, general: { name: 'Stage' } };
  model.setPanelModel({ signalType, sourceList: toPanelPictureRecords(A, [picture], signalType) });
  // Both bindings have the same id and device, and only the detail type tells them apart, so the
  // picture lies on 4 and not on 2.
  chooseHabit('custom', [
    bind(area, 7, [2], { originId: A, businessDetailType: LayerSourceType.Logo }),
    bind(area, 7, [4], { originId: A, businessDetailType: LayerSourceType.bkgPicture }),
  ]);
  expect(keysOf((await settle()).inputs)).toEqual(['Stage 4']);
});

test('a layer that is made again on another device takes the key from the old one, also at the service', async () => {
  const { chooseHabit, tell, settle } = startSnapshotBench();
  // The two places differ only in the device. Screen and region are the same, and these decide
  // whether one layer takes the key of another.
  const [old, made] = [A, B].map((deviceSn) => ({ attachScreenUid: MAIN, region: RegionFlag.PVW, deviceSn }));
  if (!old || !made) expect.unreachable();
  chooseHabit('default', [bind(layer, 7, [9], { originId: getLayerOriginId(old) })]);
  // The number pairs the two commands: a made layer whose number nobody awaits is ignored.
  tell(Tag.awaitLayerTag, { number: 1, place: made, positions: [9] });
  tell(Tag.layerMadeTag, { number: 1, layer: { layerId: 8, general: { name: 'Panel' } } as LayerRecord });
  const { cleared } = await settle();
  expect(cleared).toContainEqual(
    expect.objectContaining({ businessObjects: [{ id: '7', originId: getLayerOriginId(old) }] }),
  );
});

test('a new layer gets its key in the habit in which it was made, though another one is chosen meanwhile', async () => {
  const { chooseHabit, manager, model, settle, tell, webFetch } = startSnapshotBench();
  const place = { attachScreenUid: MAIN, region: RegionFlag.PVW, deviceSn: A };
  chooseHabit('default', []);
  // Read before the switch, since the requests must name this habit and not the one chosen later.
  const habitId = model.getActiveHabitConfig()?.id;
  tell(Tag.awaitLayerTag, { number: 1, place, positions: [9] });
  tell(Tag.layerMadeTag, { number: 1, layer: { layerId: 8, general: { name: 'Panel' } } as LayerRecord });
  // This layer holds key 9 in the same region, so it would be displaced if the new layer were
  // written into the custom habit.
  chooseHabit('custom', [bind(layer, 7, [9], { originId: getLayerOriginId(place) })]);
  const laidOut = model.getActiveHabitConfig()?.keyPositions;
  const bound = await settle();
  expect(model.getActiveHabitConfig()?.keyPositions).toEqual(laidOut);
  const body = expect.objectContaining({ habitId, keyPosition: 9 });
  expect(webFetch.send).toHaveBeenCalledWith(
    expect.stringContaining('singleBinding'),
    expect.objectContaining({ body }),
  );
  // The one clearing is that of the new layer's own id in the old habit. No layer of the custom
  // habit is cleared.
  expect(bound.cleared).toEqual([expect.objectContaining({ habitId })]);
  // A choice left behind would put the new layer on key 9 under the custom habit too.
  expect(manager.state.temporaryBindingData).toEqual([]);
});

// Presets wait while any device is loading, layers only while a device of the active screen is.
test.each([
  ['of the active screen', B, false],
  ['of another screen', 'SIM25116A', true],
])('while a device %s is loaded, new presets wait for their keys', async (_, loadingSn, hasLayerKeys) => {
  const { model, readPanel, activate, settle } = startSnapshotBench();
  model.setPanelModel({ ...readPanel(), loadingSnList: [loadingSn] });
  activate(MAIN);
  const { layers, presets } = await settle();
  expect(presets.flatMap(({ index }) => index)).toEqual([]);
  expect(layers.some(({ index }) => index.length > 0)).toBe(hasLayerKeys);

  // Nothing was noted for the objects that waited, so they can be dealt keys now. The layers in
  // the result are those of the active region alone, which is why every one of them must have a
  // key.
  model.setPanelModel(readPanel());
  activate(MAIN);
  const loaded = await settle();
  expect([...loaded.layers, ...loaded.presets].every(({ index }) => index.length > 0)).toBe(true);
});

import { beforeAll, describe, expect, test, vi } from 'vitest';
import { createSeed } from '../../../simulator/model/createSeed';
import { LED_WORKSHOP_SN, MACHINE_ROOM_SN } from '../../../simulator/model/nodes/seed';
import type { DeviceState } from '../../../simulator/model/state';
import { loadWithoutStoring } from '../../../tests/support/liveReports';
import { type AnyField, type AnySection, listControls, listValues } from '../../../tests/support/sectionControls';
import { A, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { files, seed } from '../../../tests/support/virtual/virtualSeed';
import { pass, passUntil, runOut } from '../../../tests/support/virtual/virtualTime';
import { isEqual } from '../../common/isEqual';
import { changeField } from '../../kit/form/changeField';
import type { Setting } from '../../kit/form/setting';
import { putInterfaceRemoveInterlace } from '../api/endpoints/interfaceTiming';
import { putNodeBeacon } from '../api/endpoints/nodeSettings';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { deviceManager } from '../device/core/DeviceManager';
import { openProject } from '../device/project/projectActions';
import { changeSourceBackup } from '../device/settings/changeSourceBackup';
import { type DeviceSection, findDeviceSection } from '../device/settings/deviceSetting';
import { changePtp } from '../devices/connectorChoice/cardCommands';
import { genlockSetting } from '../devices/settings/genlockSetting';
import { saveVPUBorrowRelations } from '../devices/vpu/vpuLoans';
import { RegionFlag } from '../foundation/enums/deviceData';
import type { OnOff } from '../foundation/enums/screen';
import { LayerSourceType, PictureType } from '../foundation/enums/source';
import { GenlockSourceKind } from '../foundation/enums/synchronisation';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDevicePictureList,
  readDeviceSubcardList,
} from '../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../foundation/types/cabinet';
import { connectorHdrSection } from '../inputs/attributes/inputColour';
import { inputKeyingSection } from '../inputs/attributes/inputKeying';
import { INPUT_CHANNEL_SECTIONS, inputColourSection, inputPictureSetting } from '../inputs/attributes/inputPicture';
import { inputThreeDSection } from '../inputs/attributes/inputThreeD';
import { inputNameSetting } from '../inputs/attributes/renameInput';
import { deleteLayers } from '../layers/actions/deleteLayers';
import { sendLayerWindowChange } from '../layers/actions/layerWindows';
import { replaceLayerSource } from '../layers/actions/replaceLayerSource';
import { sendCreation } from '../layers/actions/sendCreation';
import { borderSection } from '../layers/attributes/borderSection';
import { cropSection } from '../layers/attributes/cropSection';
import { layerColourSection, opacitySection } from '../layers/attributes/effectSections';
import { flipSection } from '../layers/attributes/flipSection';
import { keyingSection } from '../layers/attributes/keyingSection';
import { maskSection } from '../layers/attributes/maskSection';
import { shadowSection } from '../layers/attributes/shadowSection';
import { threeDSection } from '../layers/attributes/threeDSection';
import { useEditorStore } from '../layers/layerEditorStore';
import { type KeptLiveBkg, useLiveBkgEditStore } from '../layers/liveBkg/liveBkgEditStore';
import { renameLiveBKGSourceInList } from '../layers/liveBkg/saveLiveBkg';
import { getPresetSwitchEffect, updateSwitchEffect } from '../scenes/load/presetEffect';
import {
  cabinetDisplaySection,
  cabinetLightSection,
  cabinetNoCableSection,
  cabinetSoftStartSection,
} from '../screens/led/cabinetSettings';
import { setScreenSync } from '../screens/led/setScreenSync';
import { toSyncPhase } from '../screens/led/syncPhase';
import { listShares } from '../screens/model/memberShares';
import { setEdgeFusionMode } from '../screens/mosaic/setEdgeFusionMode';
import { screenColourSection } from '../screens/settings/imageQuality';
import { ledScreenSection } from '../screens/settings/ledScreenSettings';
import { physicalSizeSection } from '../screens/settings/physicalSize';
import { screenAudioSection } from '../screens/settings/screenAudio';
import { hdrSection } from '../screens/settings/screenColour';
import { screenThreeDSection } from '../screens/settings/screenThreeD';
import { topologyModeSection } from '../screens/settings/topologyMode';
import { readScreen } from '../screens/stores/screenStore';

vi.mock('../foundation/logging/logger');
vi.mock('../foundation/ui/askOperator', () => ({ askOperator: async () => true }));

const findLayer = () =>
  useEditorStore
    .getState()
    .layerList.filter(
      ({ layerIdObj, general }) => layerIdObj.sceneType === RegionFlag.PVW && general.name === 'Keynote',
    );
const findInput = () => readDeviceInterfaceList(A).flatMap((one) => (one.interfaceId === 1 ? { ...one, sn: A } : []));
const findClockCard = () => readDeviceSubcardList(A).find(({ ptpInfo }) => ptpInfo?.length);
const findShares = () => listShares(readScreen(MAIN) ?? expect.unreachable());

const SECTIONS: [name: string, find: () => readonly object[], section: object][] = [
  ...[
    borderSection,
    shadowSection,
    opacitySection,
    layerColourSection,
    keyingSection,
    maskSection,
    cropSection,
    flipSection,
    threeDSection,
  ].map((section) => [`layer, ${section.titleId}`, findLayer, section] as [string, typeof findLayer, object]),
  ...[inputColourSection, ...INPUT_CHANNEL_SECTIONS, inputKeyingSection, connectorHdrSection, inputThreeDSection].map(
    (section) => [`input, ${section.titleId}`, findInput, section] as [string, typeof findInput, object],
  ),
  ...[screenColourSection, hdrSection, screenAudioSection, screenThreeDSection, physicalSizeSection].map(
    (section) => [`screen, ${section.titleId}`, findShares, section] as [string, typeof findShares, object],
  ),
];

/** When the copies of the reports of two changes come. The first change may be another console's. */
const ORDERS = [
  { name: 'the first report comes last', first: [3000], second: [0] },
  { name: 'the first report comes twice', first: [0, 3000], second: [0] },
  { name: 'the first report never comes', first: [], second: [0] },
  { name: "another console's comes last, and the own one never", first: [3000], second: [], isOfOther: true },
];
const COMPARED = [
  ...[DeviceStoreKey.layerList, DeviceStoreKey.interfaceList, DeviceStoreKey.screenList],
  DeviceStoreKey.cabinetList,
];

let page: Awaited<ReturnType<typeof startVirtualPage>>;
/** In whose name the page's requests are carried out, if not in its own. */
let by: string | undefined;
beforeAll(async () => {
  const [card] = seed.devices[A]?.subcardList ?? [];
  const settings = createSeed('', files).devices[MACHINE_ROOM_SN]?.subcardList.find(({ ptpInfo }) => ptpInfo);
  if (card) card.ptpInfo = settings?.ptpInfo;
  seed.devices[LED_WORKSHOP_SN] = createSeed('', files, { cabinets: 6 }).devices[LED_WORKSHOP_SN] as DeviceState;
  page = await startVirtualPage();
  const { service } = page;
  const carryOut = service.carryOut.bind(service);
  service.carryOut = (command, isLost) =>
    carryOut(by ? { ...command, headers: { ...command.headers, source: by } } : command, isLost);
});

/** Has the reports of the next change come so, as those of another console where it says so. */
function setReports(delaysMs: number[], isOfOther = false): void {
  page.service.faults.takeReportDelaysMs = () => delaysMs;
  by = isOfOther ? 'other' : undefined;
}

/** Changes each field of a section twice, with its reports in every order. Then the page must show what the device has. */
async function tryFields(_name: string, find: () => readonly object[], any: object): Promise<void> {
  const { sn } = find()[0] as { sn: string };
  const section = any as AnySection;
  const list = () => listControls(section, find() as never[]);
  const read = ({ path }: AnyField) => list().find(({ field }) => field.path === path);
  const set = (field: AnyField, value: unknown) => {
    const change = changeField(field, value) ?? expect.unreachable();
    return runOut(section.setting.set(find() as never[], change));
  };
  const [header] = list();
  if (header?.value === false && section.switchPath !== undefined) await set(header.field, true);

  const fields = list().map(({ field }) => field);
  expect(fields).not.toEqual([]);
  for (const field of fields) {
    for (const { name: order, first: firstMs, second: secondMs, isOfOther } of ORDERS) {
      const state = read(field);
      // An earlier choice may have left nothing of this field.
      if (!state) break;
      const [first, second] = listValues(state);
      const name = `${field.path}, ${order}`;
      setReports(firstMs, isOfOther);
      expect(await set(field, first), name).toBe(true);
      setReports(secondMs);
      await set(field, second);
      await pass(5000);
      setReports([0]);
      expect(read(field)?.value, name).toEqual(second);

      const neighbour = list().find((one) => one.kind !== 'switch' && one.field.path !== field.path);
      const other = neighbour && listValues(neighbour).find((value) => !isEqual(value, neighbour.value));
      if (other !== undefined) {
        await set(neighbour?.field as AnyField, other);
        await pass(1000);
      }
      expect(read(field)?.value, `${name}, and another value changes`).toEqual(second);
      // What else the lost report has told is read only once in a while.
      if (isOfOther) await pass(35_000);
      const held = await runOut(loadWithoutStoring(sn));
      for (const key of COMPARED.filter((one) => one in held))
        expect(deviceManager.getDeviceStoreByKey(sn, key), `${name}: ${key}`).toEqual(held[key]);
    }
  }
}

test.each(SECTIONS)('however late its reports come, the page knows what the device has: %s', tryFields);

/** Gives another value of a device's own record to its setting. */
const setOnDevice = <Key extends DeviceStoreKey, Value>(
  { set }: Setting<DeviceSection<Key>, Value>,
  key: Key,
  change: (old: Value) => Value,
) => set([findDeviceSection(A, key) ?? expect.unreachable()], change);

async function moveLayer(x: number): Promise<void> {
  const [{ sn, layerId, window } = expect.unreachable()] = findLayer();
  sendLayerWindowChange({ data: [{ sn, layerId, window: { ...window, x } }], phase: 'stop' });
  await pass(1000);
}

const LOAN = { slotId: 8, relatedSlotId: 9 };
const setBackup = (enable: OnOff) => changeSourceBackup(A, (old) => ({ ...old, enable }));

/** Changes that no section makes: how each is made with either of two values, and the part of the device with them. */
const COMMANDS: [name: string, key: DeviceStoreKey, make: (at: 0 | 1) => Promise<unknown>][] = [
  [
    'the blending of a screen',
    DeviceStoreKey.screenList,
    (mode) => setEdgeFusionMode([{ guid: MAIN, enable: 1, mode }]),
  ],
  ['loans between cards', DeviceStoreKey.vpu, (at) => saveVPUBorrowRelations(A, at ? [] : [{ ...LOAN, mode: 1 }])],
  ['backups of sources', DeviceStoreKey.sourceBackup, setBackup],
  [
    'the name of an input',
    DeviceStoreKey.interfaceList,
    (at) => inputNameSetting.set(findInput(), () => ({ name: `${at}` })),
  ],
  ['the place of a layer', DeviceStoreKey.layerList, (at) => moveLayer(40 + 40 * at)],
  [
    'the rate of the genlock',
    DeviceStoreKey.genlockInfo,
    (at) => setOnDevice(genlockSetting, DeviceStoreKey.genlockInfo, (old) => ({ ...old, frame: at ? 5000 : 2500 })),
  ],
  [
    'the phase of a wall',
    DeviceStoreKey.genlockInfo,
    (pixel) => setScreenSync([A], { ...toSyncPhase(undefined, GenlockSourceKind.off), pixel }),
  ],
  [
    'the PTP clock of a card',
    DeviceStoreKey.subcardList,
    (region) => {
      const { slotId } = findClockCard() ?? expect.unreachable();
      return changePtp(A, slotId, { region });
    },
  ],
  [
    'the name of a live background',
    DeviceStoreKey.liveBkgSourceList,
    (at) => {
      const [item] = readDeviceLiveBkgSourceList(A);
      const { id } = item ?? expect.unreachable();
      useLiveBkgEditStore.setState({ currentScreenLiveBkgList: [{ ...item, sn: A } as KeptLiveBkg] });
      return renameLiveBKGSourceInList({ sn: A, id }, `name ${at}`);
    },
  ],
];

test.each(COMMANDS)('however late its reports come, the page knows what the device has: %s', async (_, key, make) => {
  const readHeld = async () => (await runOut(loadWithoutStoring(A)))[key];
  for (const { name: order, first: firstMs, second: secondMs, isOfOther } of ORDERS) {
    setReports(firstMs, isOfOther);
    await runOut(make(0));
    const first = await readHeld();
    setReports(secondMs);
    await runOut(make(1));
    await pass(5000);
    const held = await readHeld();
    expect(held, order).not.toEqual(first);
    expect(deviceManager.getDeviceStoreByKey(A, key), order).toEqual(held);
  }
});

test('a late record of a device does not bring back the clock of a card', async () => {
  const { slotId } = findClockCard() ?? expect.unreachable();
  const readClocks = () => findClockCard()?.ptpInfo;
  setReports([0]);
  await runOut(changePtp(A, slotId, { region: 0 }));
  setReports([3000]);
  await runOut(putNodeBeacon({ enable: 1 }, { sn: A }));
  setReports([0]);
  await runOut(changePtp(A, slotId, { region: 1 }));
  const shown = readClocks();
  await pass(5000);
  expect([readClocks(), shown?.[0]?.region]).toEqual([shown, 1]);
});

test('a late report of an own layer neither brings it back nor takes away the next one with its id', async () => {
  const [{ sn, layerIdObj, source, window } = expect.unreachable()] = findLayer();
  const entry = { layerIdObj, source: { general: source.general }, window: { ...window, width: 200, height: 100 } };
  const isListed = (id: number) => readDeviceLayerList(sn).some(({ layerId }) => layerId === id);
  const create = async () => (await runOut(sendCreation(sn, [entry])))?.[0]?.layerId ?? expect.unreachable();
  setReports([0, 3000]);
  const id = await create();
  setReports([0]);
  page.other('DELETE layers', { sn, body: [{ layerId: id, id }] });
  await pass(5000);
  expect(isListed(id)).toBe(false);

  expect(await create()).toBe(id);
  setReports([3000]);
  expect(await runOut(deleteLayers([{ sn, id }]))).toBe(true);
  setReports([0]);
  page.other('PUT layers/create', { sn, body: [entry] });
  await pass(5000);
  expect(isListed(id)).toBe(true);
  expect(await runOut(deleteLayers([{ sn, id }]))).toBe(true);
});

test('a layer that a slow service makes after the operator was told of a doubt is not made again by his next try', async () => {
  const [{ sn, layerIdObj, source, window } = expect.unreachable()] = findLayer();
  const entry = { layerIdObj, source: { general: source.general }, window: { ...window, width: 210, height: 100 } };
  const listIds = () => page.service.state.devices[sn]?.layerList.map(({ layerId }) => layerId) ?? [];
  const before = listIds();
  setReports([0]);
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/create', delayMs: 9000, times: 1 });
  expect(await runOut(sendCreation(sn, [entry]))).toBeUndefined();
  expect(listIds()).toEqual(before);
  const made = await runOut(sendCreation(sn, [{ ...entry, window }]));
  await pass(5000);
  expect(listIds().filter((id) => !before.includes(id))).toEqual(made?.map(({ layerId }) => layerId));
  expect(made).toHaveLength(1);
  expect(await runOut(deleteLayers(listIds().flatMap((id) => (before.includes(id) ? [] : { sn, id }))))).toBe(true);
});

type Values = Record<string, unknown>;

test.each<
  [string, DeviceStoreKey, (device: DeviceState) => unknown, (change: Values) => Promise<boolean>, Values, Values]
>([
  [
    'a layer',
    DeviceStoreKey.layerList,
    ({ layerList }) => layerList.find(({ layerId }) => layerId === findLayer()[0]?.layerId)?.border,
    (change) => borderSection.setting.set(findLayer(), (old) => ({ ...old, ...change }) as typeof old),
    ...([{ color: { R: 33, G: 44, B: 55 } }, { size: { hWidth: 12, vWidth: 12 } }] as const),
  ],
  [
    'an input',
    DeviceStoreKey.interfaceList,
    ({ interfaceList }) => interfaceList.find(({ interfaceId }) => interfaceId === 1)?.imageQuality,
    (change) => inputPictureSetting.set(findInput(), (old) => ({ ...old, ...change }) as typeof old),
    ...([{ saturation: 33 }, { hue: 44 }] as const),
  ],
  [
    'a screen',
    DeviceStoreKey.screenList,
    ({ screenList }) => screenList.find(({ guid }) => guid === MAIN)?.imageQuality,
    (change) => screenColourSection.setting.set(findShares(), (old) => ({ ...old, ...change }) as typeof old),
    ...([{ saturation: 33 }, { hue: 44 }] as const),
  ],
  [
    'a device',
    DeviceStoreKey.genlockInfo,
    ({ genlockInfo }) => genlockInfo.genlock,
    (change) => setOnDevice(genlockSetting, DeviceStoreKey.genlockInfo, (old) => ({ ...old, ...change })),
    ...([{ phase: { pixel: 33 } }, { frame: 3000 }] as const),
  ],
  [
    'the device of a wall',
    DeviceStoreKey.genlockInfo,
    ({ genlockInfo }) => genlockInfo.genlock,
    ({ phase }) => setScreenSync([A], toSyncPhase(phase, GenlockSourceKind.off)),
    ...([{ frame: 2500 }, { phase: { pixel: 44 } }] as const),
  ],
])('a change begun before a reading that is due leaves its neighbour on %s', async (_, key, pick, set, unseen, own) => {
  setReports([0]);
  page.service.happen(({ getDevice }) => void Object.assign(pick(getDevice(A)) as Values, unseen));
  deviceManager.readAgain(A, key, undefined, 500);
  expect(await runOut(set(own))).toBe(true);
  await pass(2000);
  expect(pick(page.service.state.devices[A] ?? expect.unreachable())).toMatchObject({ ...unseen, ...own });
});

test('a change is given up where the device does not tell what it has by now', async () => {
  setReports([0]);
  const readPicture = () => ({
    ...page.service.state.devices[A]?.interfaceList.find(({ interfaceId }) => interfaceId === 1)?.imageQuality,
  });
  page.service.happen(({ getDevice }) => {
    const input = getDevice(A).interfaceList.find(({ interfaceId }) => interfaceId === 1);
    Object.assign(input?.imageQuality ?? expect.unreachable(), { saturation: 21 });
  });
  deviceManager.readAgain(A, DeviceStoreKey.interfaceList, undefined, 500);
  page.service.faults.add({ kind: 'disconnect', endpoint: 'GET interface/list-detail', sn: A, times: 1 });
  const before = readPicture();
  const changeHue = () => runOut(inputPictureSetting.set(findInput(), (old) => ({ ...old, hue: 61 })));
  expect([await changeHue(), readPicture()]).toEqual([false, before]);
  await pass(5000);
  expect([await changeHue(), readPicture()]).toEqual([true, { ...before, hue: 61 }]);

  const readBackup = () => page.service.state.devices[A]?.sourceBackup.enable;
  await runOut(setBackup(0));
  deviceManager.readAgain(A, DeviceStoreKey.sourceBackup, undefined, 500);
  page.service.faults.add({ kind: 'disconnect', endpoint: 'GET system/ctrl/source-backup', sn: A, times: 1 });
  expect([await runOut(setBackup(1)), readBackup()]).toEqual([false, 0]);
  await pass(5000);
  expect([await runOut(setBackup(1)), readBackup()]).toEqual([true, 1]);
});

test("another console's old report does not last where only a report has told of the own change", async () => {
  const setInterlace = (enable: OnOff) => ({ sn: A, body: [{ interfaceId: 1, removeInterlace: { enable } }] });
  const setOwn = ({ body, sn }: ReturnType<typeof setInterlace>) => runOut(putInterfaceRemoveInterlace(body, { sn }));
  setReports([0]);
  await runOut(inputNameSetting.set(findInput(), () => ({ name: 'Camera' })));
  await setOwn(setInterlace(1));
  setReports([3000]);
  page.other('PUT interface/remove-interlace', setInterlace(0));
  setReports([0]);
  await setOwn(setInterlace(1));
  await pass(6000);
  expect(findInput()[0]?.removeInterlace?.enable).toBe(1);
});

test('a late report of a device that has switched to a backup by itself does not bring back the old pairs', async () => {
  const pair = {
    ...{ id: 1, primarySourceId: 1, backupSourceId: 2, usingSourceId: 0, usingSourceType: 0, switchMode: 0 },
    ...({ primarySourceType: LayerSourceType.input, backupSourceType: LayerSourceType.input } as const),
  };
  const save = (primaryFirst: OnOff) =>
    runOut(changeSourceBackup(A, (old) => ({ ...old, enable: 1, backup: [{ ...pair, primaryFirst }] })));
  setReports([0]);
  expect(await save(0)).toBe(true);
  setReports([3000]);
  page.service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
  setReports([0]);
  expect(await save(1)).toBe(true);
  await pass(6000);
  const { sourceBackup } = await runOut(loadWithoutStoring(A));
  expect(sourceBackup?.sourceBackup.backup).toMatchObject([{ primaryFirst: 1 }]);
  expect(deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.sourceBackup)).toEqual(sourceBackup);
});

test('another console that drags what was changed here causes few readings', async () => {
  setReports([0]);
  const [layer] = findLayer();
  const { setting, fields } = opacitySection as unknown as AnySection;
  await runOut(setting.set([layer] as never[], changeField(fields[0] as AnyField, 10) as never));
  let readingCount = 0;
  page.onSend((name) => {
    if (name === 'GET layers/list-detail') readingCount++;
  });
  const { sn = A, layerId = 0 } = layer ?? {};
  for (let opacity = 11; opacity <= 90; opacity++) {
    page.other('PUT layers/opacity', { sn, body: [{ layerId, opacity }] });
    await pass(25);
    if (opacity === 50) expect(findLayer()[0]?.opacity).toBeGreaterThan(45);
  }
  await pass(2000);
  expect(findLayer()[0]?.opacity).toBe(90);
  expect(readingCount).toBeGreaterThan(0);
  expect(readingCount).toBeLessThan(7);
});

test('pictures are not read again because another console gives their layers other sources', async () => {
  setReports([0]);
  const [{ sn, layerId, source } = expect.unreachable()] = findLayer();
  const logo = readDevicePictureList(sn).find(({ pictureObj }) => pictureObj.type === PictureType.LOGO);
  const isUsed = () => readDevicePictureList(sn).find(({ pictureId }) => pictureId === logo?.pictureId)?.used;
  const sourceId = logo?.pictureId ?? expect.unreachable();
  await runOut(replaceLayerSource({ sn, id: layerId }, { sourceId, sourceType: LayerSourceType.Logo }));
  await pass(2000);
  expect(isUsed()).toBe(true);
  const seen: string[] = [];
  page.onSend((name) => seen.push(name));
  page.other('PUT layers/source', { sn, body: [{ layerId, source: { general: source.general } }] });
  await pass(2000);
  expect(isUsed()).toBe(false);
  expect(seen).not.toContain('GET picture/list-detail');
});

describe('on a sender of an LED wall', () => {
  const findCabinets = () =>
    (deviceManager.getDeviceStoreByKey(LED_WORKSHOP_SN, DeviceStoreKey.cabinetList) as CabinetRecord[])
      .slice(0, 2)
      .map((cabinet) => ({ ...cabinet, sn: LED_WORKSHOP_SN }));
  const findSenders = () => [findDeviceSection(LED_WORKSHOP_SN, DeviceStoreKey.baseInfo) ?? expect.unreachable()];
  const findWall = () => listShares(readScreen(`${LED_WORKSHOP_SN}-1`) ?? expect.unreachable());

  beforeAll(async () => {
    setReports([0]);
    openProject('PRJ4');
    const isReady = () => useProjectDeviceStore.getState().readiness[LED_WORKSHOP_SN]?.stage === 'ready';
    await passUntil('the wall is loaded', () => isReady() && readScreen(`${LED_WORKSHOP_SN}-1`) !== undefined, 60_000);
  });

  test.each([
    ['blackout', findCabinets, cabinetDisplaySection],
    ['light', findCabinets, cabinetLightSection],
    ['soft start', findCabinets, cabinetSoftStartSection],
    ['picture without a signal', findCabinets, cabinetNoCableSection],
    ['mode', findWall, ledScreenSection],
    ['topology', findSenders, topologyModeSection],
  ])('however late its reports come, the page knows what the device has: %s', tryFields);

  test('however late its reports come, the page knows the effect of presets', async () => {
    const read = () => deviceManager.getDeviceStoreByKey(LED_WORKSHOP_SN, DeviceStoreKey.sceneEffectInfo);
    await runOut(getPresetSwitchEffect(LED_WORKSHOP_SN));
    for (const { name, first, second, isOfOther } of ORDERS) {
      setReports(first, isOfOther);
      await runOut(updateSwitchEffect([LED_WORKSHOP_SN], { time: 700 }));
      setReports(second);
      await runOut(updateSwitchEffect([LED_WORKSHOP_SN], { time: 1500 }));
      await pass(5000);
      const shown = read();
      await runOut(getPresetSwitchEffect(LED_WORKSHOP_SN));
      expect(shown, name).toEqual(read());
      expect(shown?.time, name).toBe(1500);
    }
  });
});

test('the first change after a lost connection leaves what another console has changed meanwhile', async () => {
  openProject('PRJ1');
  await passUntil('the layers are back', () => findLayer().length > 0, 60_000);
  await pass(3000);
  setReports([]);
  const [{ sn, layerId, border } = expect.unreachable()] = findLayer();
  page.disconnectAll();
  page.other('PUT layers/border', { sn, body: [{ layerId, border: { ...border, size: { hWidth: 33, vWidth: 33 } } }] });
  setReports([0]);
  await passUntil('the connection is back', () => serviceConnectionAtom.get().state === 'connected');
  expect(findLayer()[0]?.border).toEqual(border);
  const gesture = borderSection.setting.begin(findLayer());
  for (const R of [10, 20, 30, 40]) {
    gesture.move((old) => ({ ...old, color: { ...old.color, R } }));
    await pass(20);
  }
  expect(await runOut(gesture.end())).toBe(true);
  await pass(5000);
  const { layerList = [] } = await runOut(loadWithoutStoring(sn));
  const held = layerList.find((one) => one.layerId === layerId)?.border;
  expect(held).toMatchObject({ size: { hWidth: 33 }, color: { R: 40 } });
  expect(findLayer()[0]?.border).toEqual(held);
});

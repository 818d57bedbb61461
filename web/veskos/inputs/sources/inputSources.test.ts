import { expect, it, onTestFinished } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { rect } from '../../../../tests/support/rect';
import { isLinked } from '../../device/connectors/inputGroups';
import { deviceManager } from '../../device/core/DeviceManager';
import { toCropRatios } from '../../device/geometry/cropSize';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { InterfaceType, SignalState } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import { dropSourceOnScreen } from '../../layers/drop/dropSource';
import { useEditorStore } from '../../layers/layerEditorStore';
import { getLayerSourceSize } from '../../layers/lookups/sourceSize';
import { deleteSourceGroup, findGroupNameFlaw, saveSourceGroup } from './changeSourceGroups';
import { createCropSource, deleteCropSource, findCropLimit, findCropNameFlaw, updateCropSource } from './cropSources';
import { setInputListMode, startInputSources, useInputSourceStore } from './inputSourceStore';
import { listInputsOnAir } from './inputsOnAir';
import { InputListMode, sortInputInterfaces } from './sortInputInterfaces';
import { normalizeSourceGroups } from './sourceGroups';
import { isInputShownIn, isSourceShownIn } from './sourceUse';

const [A, B] = ['SIM30006A', 'SIM30006B'];

const readDevice = (sn = A) => useInputSourceStore.getState().inputInterfaceList[sn];
const readNames = (sn = A) => readDevice(sn)?.sources.map(({ name }) => name);

function named(name: string) {
  const source = readDevice()?.sources.find((each) => each.name === name);
  if (!source) throw new Error(`There is no source ${name}.`);
  return source;
}

function start() {
  onTestFinished(startInputSources());
  onTestFinished(() => setInputListMode(InputListMode.SLOT));
  return startLiveReports();
}

it.each([
  [InputListMode.SLOT, [4, 2, 3, 5, 1]],
  [InputListMode.SIGNAL, [4, 3, 5, 1, 2]],
  [InputListMode.ONLYSIGNAL, [4, 3, 5, 1]],
])('orders inputs by %s', (mode, ids) => {
  const { noSignal, haveSignal, astableSignal } = SignalState;
  const inputs = [
    [InterfaceType.InterSource, noSignal],
    [undefined, noSignal],
    [undefined, haveSignal],
    [InterfaceType.USB3, noSignal],
    [undefined, astableSignal],
  ].map(([type, state], at) => ({ interfaceId: at + 1, state, auxiliaryInfo: { connectorInfo: { type } } }));
  expect(sortInputInterfaces(inputs as InterfaceRecord[], mode).map(({ interfaceId }) => interfaceId)).toEqual(ids);
});

it('lists the groups that hold something under their whole name, also in a ring', () => {
  const group = (groupId: number, parentId: number, sourceList = [{ sourceId: 1 }]) => {
    return { groupId, groupName: `G${groupId}`, parentId, order: 9 - groupId, sourceList };
  };
  const groups = normalizeSourceGroups([group(1, -1, []), group(2, 1), group(3, 4), group(4, 3)]);
  expect(groups.map(({ path }) => path)).toEqual(['G3 / G4', 'G4 / G3', 'G1 / G2']);
});

it('follows the signals of each device, with crops behind their input and shared inputs last', async () => {
  const { service, send } = await start();
  expect(readNames()?.slice(0, 3)).toEqual(['Camera 1', 'Speaker close-up', 'Camera 2']);
  expect(named('Server left half')).toMatchObject({ sourceType: LayerSourceType.crop, width: 1920, height: 2160 });

  setInputListMode(InputListMode.ONLYSIGNAL);
  const [ofB, untouched] = [readDevice(B), named('Camera 2')];
  service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
  await expect.poll(() => readNames()?.[0]).toBe('Camera 2');
  expect(readDevice(B)).toBe(ofB);
  expect(named('Camera 2')).toBe(untouched);

  send(A, 'PUT node/link/group', { linkId: 'stage', name: 'Stage', list: [{ sn: A }, { sn: B }] });
  send(B, 'PUT interface/link-share', [{ interfaceId: 6, sn: A }]);
  await expect.poll(() => readDevice()?.sources.at(-1)).toMatchObject({ sn: A, name: 'Graphics', isShared: true });
});

it('marks the main source of a pair alone, also when its backup is a crop with the same id', async () => {
  await start();
  const { input, crop } = LayerSourceType;
  const pair = {
    primarySourceId: 1,
    primarySourceType: input,
    backupSourceId: 1,
    backupSourceType: crop,
    usingSourceId: 1,
    usingSourceType: input,
    switchMode: 0,
    primaryFirst: OnOff.off,
  };
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) =>
    list?.map((one) => ({ ...one, crops: one.crops.map((part) => ({ ...part, cropId: 1 })) })),
  );
  const sourceBackup = { enable: OnOff.on, backup: [pair] } as SourceBackupSetting;
  deviceManager.changeDeviceSection(A, DeviceStoreKey.sourceBackup, (old) => ({ ...old, sourceBackup }));
  const listMarked = () => readDevice()?.sources.filter(({ roleOnAir }) => roleOnAir !== undefined);
  await expect.poll(listMarked).toMatchObject([{ sourceId: 1, sourceType: input }]);
});

it('labels an input by its place where the device gives it no label', async () => {
  await start();
  const before = named('Camera 3').alias;
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) =>
    list?.map((one) => ({ ...one, auxiliaryInfo: { ...one.auxiliaryInfo, alias: '' } })),
  );
  expect([before, named('Camera 3').alias]).toEqual(['IN 2-2', 'IN 2-2']);
});

it('shows a shared input as the device that it is plugged into has it', async () => {
  const { service, send } = await start();
  send(A, 'PUT node/link/group', { linkId: 'stage', name: 'Stage', list: [{ sn: A }, { sn: B }] });
  send(B, 'PUT interface/link-share', [{ interfaceId: 6, sn: A }]);
  const readShared = () => readDevice()?.sources.find(({ isShared }) => isShared);
  await expect.poll(readShared).toMatchObject({ signal: { tone: 'good' } });
  const sourceId = readShared()?.sourceId;

  service.cause(B, 'signal', { interfaceId: 6, signal: 'none' });
  send(B, 'PUT interface/general', [{ interfaceId: 6, general: { name: 'Scoreboard' } }]);
  await expect.poll(readShared).toMatchObject({ sn: A, sourceId, name: 'Scoreboard', signal: { tone: 'quiet' } });
});

it('counts an input as on air when another device shows it', async () => {
  const { send } = await start();
  send(A, 'PUT node/link/group', { linkId: 'stage', name: 'Stage', list: [{ sn: A }, { sn: B }] });
  send(B, 'PUT interface/link-share', [{ interfaceId: 6, sn: A }]);
  await expect.poll(() => readDeviceInterfaceList(A).some(isLinked)).toBe(true);
  const linked = readDeviceInterfaceList(A).find(isLinked) ?? expect.unreachable();
  const { sourceId } = linked.linkInfo.sourceInfo ?? {};
  const input = readDeviceInterfaceList(B).find(({ interfaceId }) => interfaceId === sourceId) ?? expect.unreachable();
  const isOnAir = () => listInputsOnAir([{ ...input, sn: B }]).length > 0;
  expect(isOnAir()).toBe(false);
  const shown = { sourceId: linked.interfaceId, sourceType: LayerSourceType.input };
  deviceManager.changeDeviceSection(A, DeviceStoreKey.layerList, (layers) =>
    layers.map((layer) => ({ ...layer, source: { ...layer.source, general: { ...layer.source.general, ...shown } } })),
  );
  expect(isOnAir()).toBe(true);
});

it('lists a merged source after the inputs, and makes a layer that knows its size and follows its name', async () => {
  const { send } = await start();
  const sources = [1, 2].map((interfaceId, at) => ({ interfaceId, position: rect(1920 * at, 0, 1920, 1080) }));
  send(A, 'PUT interface/mosaic-source', { mosaicId: 1, name: 'Panorama', sources });
  await expect.poll(() => readNames()?.at(-1)).toBe('Panorama');
  const merged = named('Panorama');
  expect(merged).toMatchObject({ sourceType: LayerSourceType.splice, width: 3840, height: 1080 });

  const place = { guid: `${A}-1`, sceneType: RegionFlag.PVW, point: { x: 0, y: 0 } };
  expect(await dropSourceOnScreen(merged, place)).toBe(true);
  const readSelected = () => useEditorStore.getState().selectedLayerData;
  expect(readSelected().map(getLayerSourceSize)).toEqual([{ sourceWidth: 3840, sourceHeight: 1080 }]);
  expect(isSourceShownIn(RegionFlag.PVW, merged, readDeviceLayerList(A))).toBe(true);
  const interfaces = readDeviceInterfaceList(A);
  const isShown = (id: number) => {
    const input = interfaces.find(({ interfaceId }) => interfaceId === id) ?? expect.unreachable();
    const inMerged = readDeviceLayerList(A).filter(({ source }) => source.general.sourceId === merged.sourceId);
    return isInputShownIn(RegionFlag.PVW, input, inMerged, interfaces);
  };
  expect([1, 2, 3].map(isShown), 'the inputs in its cells are shown too').toEqual([true, true, false]);
  const drive = { interfaceId: 3, crops: [] };
  const withDrive = readDeviceLayerList(A).map((layer) => ({
    ...layer,
    source: { ...layer.source, general: { ...layer.source.general, sourceId: 3, sourceType: LayerSourceType.UDisk } },
  }));
  expect(isInputShownIn(RegionFlag.PVW, drive, withDrive), 'so is a USB drive').toBe(true);

  send(A, 'PUT interface/general', [{ interfaceId: merged.sourceId, general: { name: 'Wide' } }]);
  await expect.poll(readSelected).toMatchObject([{ source: { general: { sourceName: 'Wide' } } }]);
});

it('does not count the multiviewer as air', async () => {
  await start();
  const isOnAir = (name: string) => isSourceShownIn(RegionFlag.PGM, named(name), readDeviceLayerList(A));
  expect(['Camera 1', 'Camera 3'].map(isOnAir)).toEqual([true, false]);
});

it('counts what a live background shows', async () => {
  const { send } = await start();
  const isOnAir = () =>
    isSourceShownIn(RegionFlag.PGM, named('Media server B'), readDeviceLayerList(A), readDeviceLiveBkgSourceList(A));
  expect(isOnAir()).toBe(false);
  const { layerId } =
    readDeviceLayerList(A).find(
      ({ layerIdObj: { type, sceneType, screenGuid } }) =>
        type === LayerTypeBit.bkg && sceneType === RegionFlag.PGM && screenGuid === `${A}-2`,
    ) ?? expect.unreachable();
  const general = { sourceId: 1005, sourceType: LayerSourceType.liveBKG };
  send(A, 'PUT layers/source', [{ layerId, source: { general } }]);
  send(A, 'PUT layers/switch', [{ layerId, enable: OnOff.on }]);
  await expect.poll(isOnAir).toBe(true);
});

it('creates, renames and deletes a crop, but not one that is on air', async () => {
  const { send } = await start();
  const camera = named('Camera 2');
  expect(findCropNameFlaw(' speaker CLOSE-UP', camera)).toBe('common-name-repeat-msg');
  expect(findCropNameFlaw('Speaker close-up', named('Speaker close-up'))).toBeUndefined();

  expect(await createCropSource(camera, 'Corner', toCropRatios(rect(1279, 1, 641, 1079), camera))).toBeUndefined();
  await expect.poll(() => named('Corner')).toMatchObject({ width: 641, height: 1079 });
  expect(await updateCropSource(named('Corner'), 'Server left half')).toBeDefined();
  await updateCropSource(named('Corner'), 'Edge');
  await expect.poll(readNames).toContain('Edge');
  expect(readNames(B)).not.toContain('Edge');
  await deleteCropSource(named('Edge'));
  await expect.poll(readNames).not.toContain('Edge');

  const crop = named('Speaker close-up');
  const layerId = readDeviceLayerList(A).find(({ general }) => general.name === 'Audience')?.layerId ?? 0;
  send(A, 'PUT layers/source', [{ layerId, source: { general: crop } }]);
  await expect.poll(() => isSourceShownIn(RegionFlag.PGM, crop, readDeviceLayerList(A))).toBe(true);
  expect(await deleteCropSource(crop)).toBeDefined();
});

it('takes only so many crops of one input', async () => {
  const { send } = await start();
  const input = named('Camera 2');
  const crop = toCropRatios(rect(0, 0, 640, 1080), input);
  const count = () => readDevice()?.sources.filter(({ name }) => name.startsWith('Part ')).length;
  const cropIdObj = { sourceId: input.sourceId };
  for (let at = 0; at < 16; at++) send(A, 'POST interface/crop-source', { name: `Part ${at}`, crop, cropIdObj });
  await expect.poll(count).toBe(16);
  expect(findCropLimit(input)).toContain('limit (16) reached');
  expect(findCropLimit(named('Camera 1'))).toBeUndefined();
  expect(await createCropSource(input, 'One more', crop)).toBeDefined();
});

it('creates, changes and deletes a group, whose name may be that of a group elsewhere', async () => {
  const { send } = await start();
  const readLast = () => readDevice()?.groups.at(-1);
  const draft = { groupName: 'Slides', sourceList: [named('Graphics')] };
  expect(findGroupNameFlaw(A, { ...draft, groupName: 'cameras' })).toBe('common-name-repeat-msg');
  await saveSourceGroup(A, draft);
  await expect.poll(readLast).toMatchObject({ path: 'Slides', sourceList: [{ sourceId: 6 }] });
  const groupId = readLast()?.groupId ?? 0;
  send(A, 'POST interface/group', { groupName: 'Cameras', parentId: groupId, sourceList: [{ sourceId: 1 }] });
  await expect.poll(readLast).toMatchObject({ path: 'Slides / Cameras' });
  const nested = readLast();
  expect(findGroupNameFlaw(A, { ...draft, groupId: nested?.groupId, groupName: 'Cameras' })).toBeUndefined();
  await deleteSourceGroup(A, nested?.groupId ?? 0);
  await saveSourceGroup(A, { ...draft, groupId, sourceList: [named('Speaker close-up')] });
  await expect.poll(readLast).toMatchObject({ groupId, sourceList: [{ sourceType: LayerSourceType.crop }] });
  await deleteSourceGroup(A, groupId);
  await expect.poll(readLast).toMatchObject({ path: 'Cameras' });
});

it('a group that has lost its last source gives its name free', async () => {
  const { send, device } = await start();
  const readPaths = () => readDevice()?.groups.map(({ path }) => path);
  const draft = { groupName: 'Cameras', sourceList: [named('Graphics')] };
  const { groupId } = device(A).inputSourceGroupList.find(({ groupName }) => groupName === 'Cameras') ?? {};
  expect(await saveSourceGroup(A, draft)).toBeDefined();
  send(A, 'PUT interface/group', { groupId: groupId ?? 0, groupName: 'Cameras', sourceList: [] });
  await expect.poll(readPaths).toEqual([]);

  expect(findGroupNameFlaw(A, draft)).toBeUndefined();
  expect(await saveSourceGroup(A, draft)).toBeUndefined();
  await expect.poll(readPaths).toEqual(['Cameras']);
  expect(device(A).inputSourceGroupList).toHaveLength(1);
});

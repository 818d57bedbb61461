import { expect, test, vi } from 'vitest';
import { untilLoaded } from '../../../../tests/support/livePage';
import { emitReport, incident, request, startLiveReports } from '../../../../tests/support/liveReports';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { DanteMode } from '../../foundation/enums/audio';
import { ConnectorCapacity, RegionFlag } from '../../foundation/enums/deviceData';
import { InterfaceType, PullStreamState } from '../../foundation/enums/interface';
import { AlarmKind } from '../../foundation/enums/monitoring';
import { PlayerAction, PlayState } from '../../foundation/enums/player';
import { CommandContentType } from '../../foundation/enums/ports';
import { SwitchEffectType, TakeDirection } from '../../foundation/enums/presets';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { logger, reportLogger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import { useEditorStore } from '../../layers/layerEditorStore';
import { deviceManager } from '../core/DeviceManager';
import { SECTIONS_ON_DEMAND } from '../core/sectionLoaders';
import { openProject } from '../project/projectActions';

const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];
const MACHINE_ROOM = 'SIM30006M';
const BOX_CARD = { slotId: 100, modelId: 25116 };
const CROP = { xRatio: 0, yRatio: 0, widthRatio: 500, heightRatio: 500 };
const THUMB = { width: 1280, height: 720, frame: 50 };
const PAIR = { primarySourceId: 1, primarySourceType: 2, backupSourceId: 2, backupSourceType: 2 } as const;
const SOME_CABINETS = { list: [{ sn: BOX, cabinetIDs: [1001, 1002], netportIDs: [], canvasIDs: [] }] };
const LONG_TEST_MS = 90_000;

const input = <const Fields>(fields: Fields) => [{ interfaceId: 1, ...fields }];
const read = <Name extends Key>(key: Name, sn = A) => deviceManager.getDeviceStoreByKey(sn, key);

const SERIES = [
  {
    name: 'interfaces',
    sn: A,
    steps: [
      request('PUT interface/general', input({ general: { name: 'Crane' } })),
      request('PUT interface/general', [{ interfaceId: 101, general: { name: 'Wall' } }]),
      request('PUT interface/hdcp', input({ hdcp: { enable: 1, preset: 2 } })),
      request('PUT interface/image-quality', input({ imageQuality: { hue: 9 } })),
      request('PUT interface/cutout', input({ cutout: { enable: 1 } })),
      request('PUT interface/cutout/color', { interfaceId: 1, type: 1, cursor: { enable: 1, pos: { x: 700, y: 5 } } }),
      request('PUT interface/remove-interlace', input({ removeInterlace: { enable: 1 } })),
      request('PUT interface/three-d', input({ threeD: { sourceFormat: 1 } })),
      request('PUT interface/compatibility-mode', input({ compatibilityMode: 1 })),
      request('PUT interface/reverseControl', input({ reverseControl: { ip: '192.0.2.9', port: 80, enable: 1 } })),
      request('POST interface/mosaic', {
        interfaceId: 1,
        row: 1,
        column: 2,
        index: 0,
        enable: 1,
        mosaicGroup: 3,
        position: { x: 0, y: 0, width: 9, height: 9 },
      }),
      request('PUT interface/test-pattern', [{ interfaceId: 103, testPattern: { enable: 1 } }]),
      request('PUT interface/hdmi/output/mode', { interfaceId: 103, mode: 3 }),
      request('PUT interface/dp/output/driver', { interfaceId: 213, mode: 1, preEmphasisLevel: 3 }),
      request('PUT interface/preset-thumb-timing', [{ interfaceId: 103, presetThumbTiming: THUMB }]),
      request('PUT interface/color-range', input({ colorRange: { preset: 1 } })),
      request('PUT interface/hdr', { list: input({ maxCll: 777, hdr: { sdr: { gamma: 3 } } }) }),
      request('PUT interface/reset/hdr', input({})),
      request('PUT interface/ledhdr', input({ hdr: { sdr: { gamma: 4 } } })),
      request('POST interface/audio-source', { interfaceId: 101, audio: { audioEnable: 0 } }),
      request('POST interface/audio-source', { interfaceId: 101, audio: { source: 3, audioEnable: 1 } }),
      request('POST node/dante_channel', [
        { interfaceId: 301, channelId: 1, channelIndex: 0, channelType: 1, channelLabel: 'Left' },
      ]),
      incident('signal', { interfaceId: 1, signal: 'none' }),
    ],
  },
  {
    name: 'sources',
    sn: A,
    steps: [
      request('POST interface/crop-source', { name: 'Corner', crop: CROP, cropIdObj: { sourceId: 2 } }),
      request('PUT interface/crop-source', { cropId: 1002, name: 'Half', crop: CROP }),
      request('POST interface/group', { groupName: 'Crops', sourceList: [{ sourceId: 1002, sourceType: 8 }] }),
      request('DELETE interface/crop-source', { cropId: 1002 }),
      request('PUT interface/group', { groupId: 1012, parentId: 1004 }),
      request('DELETE interface/group', { groupId: 1004 }),
      request('PUT system/ctrl/source-backup', {
        sourceBackup: {
          enable: 1,
          backup: [{ ...PAIR, switchMode: 0, usingSourceId: 0, usingSourceType: 0, primaryFirst: 1 }],
        },
      }),
      incident('signal', { interfaceId: 1, signal: 'none' }),
      request('POST picture/capture', { interfaceId: 2, type: 1 }),
      request('DELETE picture', { pictureIds: [5] }),
      request('PUT node/link/group', { linkId: 'pair', name: 'Pair', list: [{ sn: A }, { sn: B }] }),
      request('PUT interface/link-share', [{ interfaceId: 3 }]),
      request('DELETE interface/link-share', [{ interfaceId: 3 }]),
    ],
  },
  {
    name: 'inputs that another device shares',
    sn: B,
    steps: [
      request('PUT node/link/group', { linkId: 'pair', name: 'Pair', list: [{ sn: A }, { sn: B }] }),
      { name: 'share', run: ({ send }) => send(A, 'PUT interface/link-share', [{ interfaceId: 3 }]) },
      request('DELETE node/link/group', { linkId: 'pair' }),
    ],
  },
  {
    name: 'cards and the device',
    sn: A,
    steps: [
      request('PUT node/subcard/connector-copy', [{ interfaceId: 103, copyInterfaceId: 104, enable: 1 }]),
      request('PUT node/subcard/connector-copy', [{ interfaceId: 103, copyInterfaceId: 104, enable: 0 }]),
      request('PUT node/subcard/mode', { nodeId: 0, list: [{ slotId: 7, modelId: 31040, mode: 2 }] }),
      request('POST node/mvr/mode', { slotId: 10, modelId: 31559, mode: 2 }),
      request('POST node/vpu/resource', { relations: [{ slotId: 8, mode: 1, relatedSlotId: 9 }] }),
      incident('card', { slotId: 9, online: 0 }),
      incident('networkLink', { linkState: 0 }),
      incident('powerSupply', { index: 0, hasPower: 0 }),
      incident('licence', { until: 2040 }),
      incident('cascade', { previousSn: B }),
      incident('linkPort', { port: 1, status: 0 }),
      request('PUT vexhub/project/union-switch', {
        projectId: 'PRJ1',
        advanceCtrl: [{ modelId: 30006, enable: 1, masterDevice: B }],
      }),
    ],
  },
  {
    name: 'the serial port and its commands',
    sn: A,
    steps: [
      request('PUT device/serial-com', { baudRate: 19200, dataBits: 7, parity: 2, stopBits: 2, waitTime: 50 }),
      request('POST device/central-cmd', { name: 'Lights', type: CommandContentType.hex, cmd: '0A ff' }),
      request('PUT device/central-cmd', { id: 1, name: 'Beamer', type: CommandContentType.hex, cmd: '4F 4E' }),
      request('DELETE device/central-cmd', { ids: [2, 3] }),
    ],
  },
  {
    name: 'cabinets and their places',
    sn: BOX,
    steps: [
      request('POST vexhub/cabinet/display-mode', { mode: 2, ...SOME_CABINETS }),
      request('POST vexhub/cabinet/gamma', { gamma: { gammaValue: 220, gammaValueScale: 100 }, ...SOME_CABINETS }),
      request('POST vexhub/cabinet/indicator-light-state', { enable: 0, ...SOME_CABINETS }),
      incident('cabinet', { cabinetID: 1003, temperature: 80 }),
      request('PUT vexhub/relay', [{ screenId: 1, mode: 1, startDelayTime: 3 }]),
      request('POST vexhub/screen/update-topology', [
        { list: [{ sn: BOX, cabinetIDs: [1002], netPortIDs: [], canvasIDs: [] }], relativePosition: { x: 7, y: -3 } },
      ]),
      request('POST vexhub/screen/delete-topology', {
        list: [{ sn: BOX, cabinetIDs: [1001], netPortIDs: [], canvasIDs: [] }],
      }),
    ],
  },
  {
    name: 'IP ports',
    sn: BOX,
    steps: [
      request('PUT node/ptp', { ...BOX_CARD, groupId: 0, syncEnable: 1, region: 5 }),
      incident('ptpLock', { slotId: 100, isLocked: false }),
      request('POST node/fec', { ...BOX_CARD, fecEnable: 1 }),
      request('POST node/nmos', { ...BOX_CARD, controlInterface: 1, registerMode: 2 }),
      incident('igmp', { slotId: 100, igmpVersion: 2 }),
      request('POST node/bit/rate', { bitRate: 77 }),
      request('POST interface/sendmode', [{ interfaceId: 101, sendMode: 2 }]),
      request('PUT interface/ip', { interfaceId: 5, dhcp: 0, ip: '192.0.2.77', netmask: '255.0.0.0', gateway: '' }),
    ],
  },
] satisfies { name: string; sn: string; steps: ReturnType<typeof request>[] }[];

test.each(SERIES)(
  'the stores are what a fresh load gives after each change of $name',
  async ({ sn, steps }) => {
    const { expectTrueAfterEach, expectTrueStores } = await startLiveReports();
    await expectTrueAfterEach(sn, steps);
    for (const other of [A, B, BOX]) await expectTrueStores(other);
  },
  LONG_TEST_MS,
);

test('reports that say as little as they may leave the stores as after a fresh load', {
  timeout: LONG_TEST_MS,
}, async () => {
  const { service, expectTrueAfterEach } = await startLiveReports({
    prepare: ({ service }) => service.faults.add({ kind: 'sparse' }),
  });
  await expectTrueAfterEach(A, [
    incident('signal', { interfaceId: 1, signal: 'none' }),
    request('POST vexhub/screen/cut', [
      {
        screenGuid: 'SIM30006A-1',
        screenId: 1,
        screenName: 'Main',
        direction: TakeDirection.PVW2PGM,
        swapEnable: true,
      },
    ]),
    request('POST interface/group', { groupName: 'Empty', sourceList: [] }),
    request('PUT interface/image-quality', input({ imageQuality: { hue: 9 } })),
    request('PUT interface/image-quality', input({ imageQuality: { hue: 0 } })),
    request('PUT interface/hdr', { list: input({ maxCll: 777, hdr: { sdr: { gamma: 3 } } }) }),
    request('PUT interface/hdr', { list: input({ maxCll: 0, hdr: { sdr: { gamma: 0 } } }) }),
    request('PUT layers/opacity', [{ layerId: 0x10000, opacity: 0 }]),
    request('PUT layers/window', [{ layerId: 0x10000, window: { x: 0, y: 0, width: 640, height: 360 } }]),
    request('POST vexhub/preset/delete', [{ sn: A, data: ['SIM30006A-p1'] }]),
    incident('streamAddress', { path: '/echo/1' }),
  ]);
  expect(service.faults.isSparse).toBe(true);
});

test('the alarm of a cabinet belongs to the device that the alarm names', async () => {
  await startLiveReports();
  const readCelsius = () => (read(Key.cabinetList, BOX) as CabinetRecord[])[0]?.monitor.temperature;
  const report = (sn: string, value: number) => {
    const records = [{ kind: AlarmKind.temperature, value, cabinetID: 1001 }];
    emitReport(A, Tag.cabinetAlarmTag, [{ sn, monitorAlarmInfo: { records } }]);
  };
  report(BOX, 81);
  report(B, 82);
  expect(readCelsius()).toBe(81);
});

test('no malformed body makes a handler fail or spoils a store', async () => {
  const { expectTrueStores } = await startLiveReports();
  const failure = vi.spyOn(logger, 'error');
  const readAll = () => Object.values(Key).map((key) => [key, read(key)]);
  const [before, layers] = [readAll(), useEditorStore.getState().layerList];
  const ids = { layerId: 0x18000, interfaceId: 1, pictureId: 1, cropId: 1001, groupId: 1004, slotId: 0 };
  const wrong = { window: { x: 'left' }, general: 3, source: null, mask: [], state: 'on', cutout: 1, opacity: {} };
  const bodies = ['text', 7, [null], [[]], [{}], { list: [wrong] }, { ...ids, ...wrong }, [{ ...ids, ...wrong }]];
  // The handlers of these tags accept some of the wrong bodies, because they need only an id or take any record.
  const satisfied = [
    Tag.deleteLayerTag,
    Tag.pictureDeleteTag,
    Tag.interfaceCropDeleteTag,
    Tag.sourceGroupDeleteTag,
    Tag.interfaceMosaicTag,
    Tag.interfaceHdrConfigTag,
    Tag.interfaceTag,
    Tag.nodeAuthorInfoTag,
  ];
  const ofDeviceList = [Tag.BLOCK_STATUS_TAG, Tag.renameDeviceTag, Tag.deviceBaseInfoTag, Tag.blockStateInfoTag];

  for (const tag of Object.values(Tag)) {
    if (typeof tag !== 'number' || ofDeviceList.includes(tag)) continue;
    for (const body of satisfied.includes(tag) ? bodies.slice(0, 5) : bodies) emitReport(A, tag, body);
    expect(readAll(), Tag[tag]).toEqual(before);
  }
  expect(useEditorStore.getState().layerList).toBe(layers);
  expect(failure).not.toHaveBeenCalled();
  await expectTrueStores(A);
});

test('an unreadable report makes the page read what it was about', async () => {
  const { service, expectTrueStores } = await startLiveReports();
  service.carryOut(
    {
      name: 'POST vexhub/preset/delete',
      query: new URLSearchParams(),
      headers: {},
      body: [{ sn: A, data: ['SIM30006A-p1'] }],
    },
    () => true,
  );
  emitReport(A, Tag.sceneDeleteTag, { guids: 'SIM30006A-p1' });
  expect((await expectTrueStores(A)).presetList).toHaveLength(5);
});

test.each([
  ['only named', 7, true],
  ['replaced', 1, false],
])('a preset that is %s, without a report of its record, is read from the device', async (_, serial, isNamed) => {
  const { service, expectTrueStores } = await startLiveReports();
  const screens = [{ guid: 'SIM30006A-1', layers: [] }];
  const data = { serial, name: 'Encore', loadType: 1, type: 1, sourceRegion: RegionFlag.PVW, screens };
  const name = 'POST vexhub/preset/create';
  service.carryOut(
    { name, query: new URLSearchParams(), headers: {}, body: [{ sn: A, data }] },
    ({ tag }) => isNamed || tag !== Tag.presetCreateTag,
  );
  const isNew = (preset: { name: string }) => preset.name === 'Encore';
  const { guid } = service.state.devices[A]?.presetList.find(isNew) ?? {};
  if (isNamed) service.cause(A, 'report', { tag: Tag.sceneCreateTag, body: { guid, serial } });
  expect((await expectTrueStores(A)).presetList?.find(isNew)).toMatchObject({ serial, screens: [{ name: 'Main' }] });
});

test('marks that name their presets by guid are read from the device', async () => {
  const { service, device, expectTrueStores } = await startLiveReports();
  const { guid } = device(A).presetList.find(({ currentRegion }) => currentRegion === 0) ?? expect.unreachable();
  const data = { presetId: guid, targetRegion: RegionFlag.PVW as const };
  const name = 'POST vexhub/preset/apply';
  const command = { name, query: new URLSearchParams(), headers: {}, body: [{ sn: A, data }] };
  service.carryOut(command, ({ tag }) => tag === Tag.sceneOnScreenDisplayTag);
  await expect.poll(() => device(A).presetList.find((one) => one.guid === guid)?.currentRegion).toBe(RegionFlag.PVW);
  service.cause(A, 'report', {
    tag: Tag.sceneOnScreenDisplayTag,
    body: { list: [{ guid, currentRegion: RegionFlag.PVW }] },
  });
  await expectTrueStores(A);
});

test('interfaces that come without the name of their device keep it', async () => {
  await startLiveReports();
  const nameless = readDeviceInterfaceList(A).map(({ sn: _, ...rest }) => ({ ...rest, general: { name: 'Crane' } }));
  emitReport(A, Tag.interfaceTag, nameless);
  expect(readDeviceInterfaceList(A)[0]).toMatchObject({ sn: A, general: { name: 'Crane' } });
});

test('a list with some fields of some interfaces changes just those, on that device', async () => {
  await startLiveReports();
  const [before, ofOther] = [readDeviceInterfaceList(A), readDeviceInterfaceList(B)];
  emitReport(A, Tag.interfaceTag, [
    { interfaceId: 1, linkState: 0 },
    { interfaceId: 2, state: 0, general: 3, crops: null, linkState: 'up' },
  ]);
  const changed = readDeviceInterfaceList(A).filter((record) => !before.includes(record));
  expect(changed).toEqual([
    { ...before[0], linkState: 0 },
    { ...before[1], state: 0 },
  ]);
  expect(readDeviceInterfaceList(B)).toBe(ofOther);

  emitReport(A, Tag.interfaceTag, [before[0]]);
  expect(readDeviceInterfaceList(A)).toHaveLength(before.length);
});

test('a plugged USB port lights up alone, also where a port of another type has the same number', async () => {
  await startLiveReports();
  const place = { slotId: 100, connectorId: 0 };
  const toPort = (type: InterfaceType, linkState = 0) => ({ usbIdObj: { ...place, type }, linkState });
  const usb = [toPort(InterfaceType.USB3), toPort(InterfaceType.USB2)];
  deviceManager.changeDeviceSection(A, Key.baseInfo, (old) => old && { ...old, usb });
  emitReport(A, Tag.usbLinkTag, [toPort(InterfaceType.USB2, 1)]);
  expect(read(Key.baseInfo)?.usb?.map(({ linkState }) => linkState)).toEqual([0, 1]);
});

test('a report puts connectors right that were read before the change, although the interfaces were read after it', async () => {
  const { send, untilReported, expectTrueStores } = await startLiveReports();
  const [record, cards] = [read(Key.baseInfo), read(Key.subcardList)];
  send(A, 'PUT interface/general', input({ general: { name: 'Crane' } }));
  await untilReported(A);
  deviceManager.updateDeviceStoreByKey(A, Key.baseInfo, record);
  deviceManager.updateDeviceStoreByKey(A, Key.subcardList, cards);
  emitReport(A, Tag.interfaceTag, structuredClone(readDeviceInterfaceList(A)));
  await expectTrueStores(A);
});

test('the page reads the cards of a device again when one is reported that it does not know', async () => {
  await startLiveReports();
  const cards = read(Key.subcardList) ?? [];
  const [card, ...others] = cards;
  if (!card) throw new Error('The device has no card.');
  deviceManager.updateDeviceStoreByKey(A, Key.subcardList, [{ ...card, modelId: 1 }, ...others]);
  emitReport(A, Tag.subcardTag, [{ slotId: card.slotId, modelId: card.modelId, online: card.online }]);
  await expect.poll(() => read(Key.subcardList)).toEqual(cards);
});

test('the connectors of the cards follow interfaces that were read again after a change that nobody has reported', async () => {
  const { service, send, expectTrueStores } = await startLiveReports();
  service.faults.add({ kind: 'disorder', seed: 1, maxDelayMs: 0, twicePercent: 0, lostPercent: 100 });
  send(A, 'POST node/dante-mode', { interfaceId: 301, danteMode: DanteMode.redundancy });
  send(A, 'PUT node/subcard/capacity', { interfaces: [213], capacityMode: ConnectorCapacity.SL });
  await deviceManager.reloadSections(A, [Key.interfaceList, Key.danteInfo]);
  service.faults.clear();
  await expectTrueStores(A);
});

test('live backgrounds come with the greeting and are followed, also outside the project', async () => {
  const { send, service, device, untilReported } = await startLiveReports();
  const [seeded] = device(A).liveBkgSourceList;
  if (!seeded) throw new Error('The seed has no live background.');
  expect(readDeviceLiveBkgSourceList(A)).toEqual([seeded]);

  send(A, 'POST interface/live-bkg/create', { ...seeded, serial: 2, name: 'Second' });
  send(A, 'POST interface/live-bkg/update', [{ ...seeded, id: 1011, serial: 3, name: 'Third', sourceList: [] }]);
  send(A, 'POST interface/live-bkg/general', [{ id: 1011, general: { name: 'Renamed' } }]);
  send(A, 'DELETE interface/live-bkg', [{ id: seeded.id }]);
  await untilReported(A);
  expect(readDeviceLiveBkgSourceList(A)).toEqual(device(A).liveBkgSourceList);

  deviceManager.updateDeviceStoreByKey(A, Key.liveBkgSourceList, undefined);
  for (const online of [0, 1] as const) service.cause(A, 'condition', { online });
  await expect.poll(() => readDeviceLiveBkgSourceList(A)).toEqual(device(A).liveBkgSourceList);

  emitReport('SIM25116B', Tag.liveBkgCreateTag, [seeded, { ...seeded, id: '6' }]);
  emitReport('SIM25116B', Tag.liveBkgDeleteTag, [String(seeded.id)]);
  expect(readDeviceLiveBkgSourceList('SIM25116B')).toMatchObject([{ id: 6 }]);
});

test('what no request gives is kept from its reports', async () => {
  const { send, untilReported } = await startLiveReports();
  deviceManager.updateInterfaceDriverDetail(A, 213, { dpOutputDriver: { mode: 0, preEmphasisLevel: '0' } });
  send(A, 'PUT interface/dp/output/driver', { interfaceId: 213, mode: 1, preEmphasisLevel: 3 });
  send(A, 'PUT interface/hdmi/output/mode', { interfaceId: 103, mode: 3 });
  send(A, 'PUT node/genlock', { genlock: { type: GenlockSourceKind.interface, interfaceId: 1 } });
  send(A, 'PUT node/subcard/mode', { nodeId: 0, list: [{ slotId: 7, modelId: 31040, mode: 2 }] });
  await untilReported(A);

  expect(read(Key.interfaceDriverDetails)).toEqual({
    213: { dpOutputDriver: { mode: 1, preEmphasisLevel: '3' } },
  });
  expect(read(Key.genlockInfo)?.genlock).toMatchObject({ interfaceId: 1 });
  expect(read(Key.genlockStatusInfo)).toEqual({ genlockStatus: 1 });
  expect(read(Key.subCardStatusList)).toContainEqual({ slotId: 7, modelId: 31040, status: 0 });
});

test('what no request gives returns to its usual value, which devices leave out', async () => {
  const { service, untilReported } = await startLiveReports();
  deviceManager.updateInterfaceDriverDetail(A, 213, { dpOutputDriver: { mode: 1, preEmphasisLevel: '3' } });
  deviceManager.updateInterfaceDriverDetail(A, 103, {
    hdmiOutputDriver: { outputMode: 2, mode: 0, deEmphasisLevel: 0, swingLevel: 0, resistanceLevel: 0 },
  });
  deviceManager.updateDeviceStoreByKey(A, Key.sceneEffectInfo, { type: SwitchEffectType.FADE, time: 500 });
  service.cause(A, 'report', { tag: Tag.interfaceDpDriverTag, body: { interfaceId: 213 } });
  service.cause(A, 'report', { tag: Tag.interfaceHdmiModeTag, body: { interfaceId: 103 } });
  service.cause(A, 'report', { tag: Tag.switchEffectTag, body: { presetEffect: { time: 500 } } });
  service.cause(A, 'report', { tag: Tag.pictureProgressTag, body: { pictureId: 9, type: 1, status: 3 } });
  await untilReported(A);
  expect(read(Key.pictureProgress)).toMatchObject({ pictureId: 9, type: 1, status: 3, percent: 0 });
  expect(read(Key.interfaceDriverDetails)?.[213]).toEqual({ dpOutputDriver: { mode: 0, preEmphasisLevel: '0' } });
  expect(read(Key.interfaceDriverDetails)?.[103]?.hdmiOutputDriver?.outputMode).toBe(0);
  expect(read(Key.sceneEffectInfo)).toEqual({ type: SwitchEffectType.CUT, time: 500 });
});

test('the player of a USB drive follows the files that it plays', async () => {
  const { expectTrueAfterEach } = await startLiveReports();
  openProject('PRJ3');
  await untilLoaded();
  await expectTrueAfterEach(MACHINE_ROOM, [
    request('PUT interface/player', { interfaceId: 56, action: PlayerAction.playNext, index: 1 }),
    request('PUT interface/player', { interfaceId: 56, action: PlayerAction.playNext, index: 2 }),
  ]);
  expect(read(Key.uDiskPlayerData, MACHINE_ROOM)?.list).toContainEqual({
    interfaceId: 56,
    currentFileInfo: { index: 2, name: 'Goodbye.mp4', playState: PlayState.playing },
  });
});

test('an IP input loses its signal for a new stream, and has it again when that arrives', async () => {
  const { send, device, expectTrueStores } = await startLiveReports();
  send(BOX, 'PUT interface/stream', {
    streamInfo: [{ interfaceId: 5, destIp: '239.0.0.9', port: 5004, srcIp: '0.0.0.0', role: 0 }],
    thumbTiming: THUMB,
    colorSpace: 0,
    colorDepth: 0,
  });
  await expect.poll(() => device(BOX).pullStreamStates[5]).toBe(PullStreamState.success);
  const { interfaceList = [] } = await expectTrueStores(BOX);
  expect(interfaceList[4]).toMatchObject({ state: 1, streamInfo: { destIp: '239.0.0.9' } });
});

test('an SDP file is named on its own interface only', async () => {
  const { send, expectTrueStores } = await startLiveReports();
  emitReport(BOX, Tag.interfaceSdpFileTag, { interfaceId: 5, sdpFileName: 'feed.sdp' });
  emitReport(BOX, Tag.interfaceSdpFileTag, { interfaceId: 1, sdpFileName: 'no-ip-port.sdp' });
  expect(readDeviceInterfaceList(BOX).flatMap(({ fileInfo }) => fileInfo?.fileName || [])).toEqual(['feed.sdp']);
  send(BOX, 'DELETE interface/sdp-file', { interfaceId: 5 });
  await expectTrueStores(BOX);
});

test('a self-check of one card leaves the other results standing', async () => {
  await startLiveReports();
  const [first, ...others] = read(Key.selfCheckInfo)?.parts ?? [];
  const failed = { ...first?.section[1], state: 9 };
  emitReport(A, Tag.selfCheckTag, { parts: [{ slotId: 0, section: [failed] }] });
  expect(read(Key.selfCheckInfo)?.parts).toEqual([
    { slotId: 0, section: [first?.section[0], failed, first?.section[2]] },
    ...others,
  ]);
  const known = read(Key.selfCheckInfo);
  emitReport(A, Tag.selfCheckTag, { checkType: 7, parts: [{ slotId: 0, section: [{ ...failed, state: 0 }] }] });
  expect(read(Key.selfCheckInfo)).toBe(known);
});

test('the sound of a device follows its reports, once a view has asked for the audio matrix', async () => {
  const { expectTrueAfterEach } = await startLiveReports();
  expect(read(Key.audioMatrixData)).toBeUndefined();
  await deviceManager.reloadSections(A, SECTIONS_ON_DEMAND);
  await expectTrueAfterEach(A, [
    request('POST audio/matrix-mapping', [
      { columnHeader: '100,18,0,313,1', rowHeader: '0,0,0,1,1', mappingEnable: 1 },
    ]),
    request('POST audio/matrix-mapping', [
      { columnHeader: '100,18,0,313,1', rowHeader: '0,0,0,1,1', mappingEnable: 0 },
    ]),
    request('POST audio/matrix-base', [
      { interfaceId: 301, channelIndex: 7, channelType: 1, isMute: 1, testAudioEnable: 0 },
      { interfaceId: 301, channelIndex: 7, channelType: 0, isMute: 0, testAudioEnable: 1 },
    ]),
    incident('sound', { interfaceId: 301, channels: [{ channelIndex: 1, channelType: 1, state: 0 }] }),
    incident('sound', { interfaceId: 301, channels: [{ channelIndex: 1, channelType: 1, channelLabel: 'Booth' }] }),
    incident('sound', { interfaceId: 101, sourceId: 2 }),
  ]);
});

test('a column of the audio matrix has one feed', async () => {
  await startLiveReports();
  const headers = { columnHeader: ['a', 'b'], rowHeader: ['x', 'y'] };
  deviceManager.updateDeviceStoreByKey(A, Key.audioMatrixData, {
    ...headers,
    matrixData: [
      [1, 1],
      [0, 0],
    ],
  });
  emitReport(
    A,
    Tag.audioMatrixTag,
    ['a', 'unknown'].map((columnHeader) => ({ columnHeader, rowHeader: 'y', mappingEnable: 1 })),
  );
  expect(read(Key.audioMatrixData)?.matrixData.join(' ')).toBe('0,1 1,0');
});

test('cabinets and relays follow, and the console that changed a cabinet has to save it', async () => {
  await startLiveReports();
  const cabinets = [1, 2].map((cabinetID) => ({ cabinetID, cabinetDisplayParam: {} }) as CabinetRecord);
  deviceManager.updateDeviceStoreByKey(BOX, Key.cabinetList, cabinets);
  deviceManager.updateDeviceStoreByKey(BOX, Key.commonPlanAttr, { 1: { relay: { adjustMode: 0, startDelay: 5 } } });

  emitReport(BOX, Tag.cabinetIndicatorLightTag, { enable: 1 });
  expect(useDeviceListStore.getState().needHardenSns.size).toBe(0);
  emitReport(BOX, Tag.cabinetPrestoreImageTag, { cabinetIDs: [2], prestoreImageType: 2 }, SOURCE_ID);
  emitReport(
    BOX,
    Tag.screenRelayModeTag,
    [1, 9].map((screenId) => ({ screenId, mode: 2 })),
  );

  expect(read(Key.cabinetList, BOX)).toEqual([
    { cabinetID: 1, cabinetDisplayParam: { indicatorLightState: 1 } },
    { cabinetID: 2, cabinetDisplayParam: { indicatorLightState: 1, cableDisconnected: 2 } },
  ]);
  expect([...useDeviceListStore.getState().needHardenSns]).toEqual([BOX]);
  expect(read(Key.commonPlanAttr, BOX)).toEqual({ 1: { relay: { adjustMode: 2, startDelay: 5 } } });
});

test('a lost sync source and a lost output with a backup are traced once for each loss', async () => {
  await startLiveReports();
  const log = vi.spyOn(reportLogger, 'info');
  const setState = (interfaceId: number, state: number) => emitReport(A, Tag.interfaceTag, [{ interfaceId, state }]);
  emitReport(A, Tag.genlockTag, { genlock: { type: GenlockSourceKind.interface, interfaceId: 1 } });
  deviceManager.updateDeviceStoreByKey(A, Key.backupDeviceScreen, [{ screenId: 1, slave: { sn: B, screenId: 1 } }]);

  for (const state of [0, 0, 1, 0, 1]) setState(1, state);
  for (const interfaceId of [2, 101, 102]) setState(interfaceId, 0);
  emitReport(A, Tag.screenMosaicTag, [{ screenId: 1 }]);

  expect(log.mock.calls.filter(([text]) => text === '[case]').map(([, line]) => line)).toMatchObject([
    ...['start', 'end', 'start', 'end'].map((phase) => ({ phase, caseId: '114', syncSourceId: 1 })),
    ...['start', 'tracking', 'end'].map((phase) => ({ phase, caseId: '115', sourceInterfaceId: 101, screenIds: [1] })),
  ]);
});

test('what is off may be missing in the report of a change', async () => {
  const { service } = await startLiveReports();
  const readInput = () => readDeviceInterfaceList(A).find(({ audio }) => audio?.channelInfo.length);
  const { interfaceId = 0, audio } = readInput() ?? {};
  const { channelIndex = 0, channelType = 0 } = audio?.channelInfo[0] ?? {};
  const channel = { interfaceId, channelIndex, channelType };
  const readSwitches = () => readInput()?.audio?.channelInfo[0];
  const report = (tag: Tag, body: object) => service.cause(A, 'report', { tag, body });

  report(Tag.audioChannelSwitchTag, [{ ...channel, isMute: 1, testAudioEnable: 1 }]);
  await expect.poll(readSwitches).toMatchObject({ isMute: 1, testAudioEnable: 1 });
  report(Tag.audioChannelSwitchTag, [{ ...channel, testAudioEnable: 1 }]);
  await expect.poll(readSwitches).toMatchObject({ isMute: 0, testAudioEnable: 1 });

  report(Tag.interfaceMosaicTag, { interfaceId, enable: 1, mosaicGroup: 3 });
  await expect.poll(() => readInput()?.interfaceMacMosaic).toMatchObject({ enable: 1, mosaicGroup: 3 });
  report(Tag.interfaceMosaicTag, { interfaceId });
  await expect.poll(() => readInput()?.interfaceMacMosaic).toMatchObject({ enable: 0, mosaicGroup: 0 });

  const readKey = () => [readInput()?.cutout?.enable, readInput()?.threeD?.presetSource.sourceFormat];
  report(Tag.interfaceCutoutTag, { interfaceId, cutout: { enable: 1, type: 1 } });
  report(Tag.interfaceThreeDTag, { interfaceId, threeD: { sourceFormat: 2 } });
  await expect.poll(readKey).toEqual([1, 2]);
  report(Tag.interfaceCutoutTag, { interfaceId, cutout: { type: 1 } });
  report(Tag.interfaceThreeDTag, { interfaceId, threeD: {} });
  await expect.poll(readKey).toEqual([0, 0]);
});

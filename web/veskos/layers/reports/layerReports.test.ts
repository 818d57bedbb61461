/*
 * Drives simulated devices with requests, incidents and hand-made reports, and checks that the
 * editor store and the device stores follow them. Each test starts with startLiveReports, which
 * supplies the devices and the helpers to reach them. A report given to emitReport can often be
 * read back on the next line, while what goes through send or service.cause takes time and is
 * awaited with untilReported or expect.poll. Many checks compare objects by identity, because a
 * report that changes nothing must leave the old objects in place.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { emitReport, incident, request, startLiveReports } from '../../../../tests/support/liveReports';
import { upload } from '../../../../tests/support/modelBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { closeProject } from '../../device/project/projectActions';
import { deviceReportBus } from '../../device/reports/reportBus';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { EditTargetKind, LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { CutoutType, LayerScaleMode, LayerZOrderType } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { LayerSourceType } from '../../foundation/enums/source';
import { DBManager } from '../../foundation/storage/dbManager';
import { useAlertStore } from '../../foundation/stores/alerts';
import { changeInBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../../foundation/stores/readDeviceSections';
import type { ScreenResources } from '../../foundation/types/layer';
import { useEditorStore } from '../layerEditorStore';
import { readScreenLayers } from '../screenLayers';
import { dropFailedSwitches, restoreHotBackupMutexData } from './hotBackupMutex';

/**
 * Two devices that share the screen MAIN, with A first in its device list. Layer ids are unique
 * within one device only: both have a layer KEYNOTE, so a layer is found by sn and id together.
 */
const [A, B] = ['SIM30006A', 'SIM30006B'];
const { PGM, PVW } = RegionFlag;
const MAIN = 'SIM30006A-1';
const [KEYNOTE, PRESENTER, THIRD, OSD, BACKGROUND] = [0x18000, 0x18001, 0x18002, 0x1fffe, 0x1ffff];
const OSD_ON_AIR = 0x17ffe;
/**
 * The id of KEYNOTE plus 0x4000. The steps of 'cut and fill' delete this layer by its id after
 * they have switched cutFill on for KEYNOTE.
 */
const KEYNOTE_CUT = 0x1c000;
const WINDOW = { x: 10, y: 20, width: 640, height: 360 };
/**
 * Differs from WINDOW in x alone, 9000 instead of 10, so a step that uses it moves the layer
 * without resizing it.
 */
const FAR_AWAY = { ...WINDOW, x: 9000 };
const MASK = { enable: 1, top: 90, buttom: 0, left: 400, right: 0, topRatio: 10_000, leftRatio: 25_000 } as const;
const CURVE = { start: { x: 5, y: 5 }, end: { x: 200, y: 200 } };
/**
 * A row of STEPS compares the stores after each of its steps, which takes far longer than the
 * default time limit of Vitest allows for.
 */
const LONG_TEST_MS = 90_000;

/**
 * This is the getter, not a state: editor() reads the current state, and a kept result stays a
 * snapshot of that moment to compare with later ones.
 */
const editor = useEditorStore.getState;
/**
 * Builds the one-entry list that most layer requests and reports take as their body. With no
 * fields it names just the layer, which is enough for a deletion.
 */
const keynote = <const Fields>(fields: Fields) => [{ layerId: KEYNOTE, ...fields }];
const showing = (sourceType: LayerSourceType, sourceId: number) => ({ general: { sourceType, sourceId } });
/**
 * The request carries no layer id, since the device chooses it. For an OSD in PVW on screen 1, the
 * tests below rely on that id being OSD.
 */
const create = (type: LayerTypeBit, source: ReturnType<typeof showing>) =>
  request('PUT layers/create', [{ layerIdObj: { type, sceneType: PVW, attachScreenId: 1 }, source, window: WINDOW }]);
const load = (presetId: number, targetRegion: typeof PGM | typeof PVW) =>
  request('POST vexhub/preset/apply', [{ sn: A, data: { presetId, targetRegion } }]);
/**
 * Gives undefined once the layer is gone, so callers either use optional chaining or fail the test
 * explicitly.
 */
const findLayer = (sn: string, layerId: number) =>
  editor().layerList.find((layer) => layer.sn === sn && layer.layerId === layerId);

/**
 * Each key becomes one test, whose steps run in order against the same devices, so a step may
 * depend on those before it. For example, crop 1001 is renamed while KEYNOTE shows it and deleted
 * afterwards, and the OSD layer must exist before its components change. The deletion of MAIN
 * stands last because the other steps of its group need that screen. Building the list sends
 * nothing; a step acts when it is run.
 */
const STEPS = {
  looks: [
    request('PUT layers/general', keynote({ general: { name: 'Talk' } })),
    request('PUT layers/serial', keynote({ serial: 2 })),
    request('PUT layers/opacity', keynote({ opacity: 0 })),
    request('PUT layers/flip', keynote({ flipType: 1 })),
    request('PUT layers/inverse', keynote({ isInverse: 1 })),
    request('PUT layers/monochrome', keynote({ isMonochrome: 1 })),
    request('POST layers/threed-enable', keynote({ threeD: { enable: 1 } })),
    request('PUT layers/umd', keynote({ umd: { text: 'Live' } })),
    request('PUT layers/image-quality', keynote({ imageQuality: { hue: 7 } })),
    request('PUT layers/border', keynote({ border: { enable: 1 } })),
    request('PUT layers/shadow', keynote({ shadow: { general: { feather: 3 } } })),
    request('PUT layers/mask', keynote({ mask: { ...MASK, buttomRatio: 0, rightRatio: 0 } })),
    request('PUT layers/window', keynote({ window: WINDOW })),
    request(
      'PUT layers/crop',
      keynote({ crop: { enable: 1, xRatio: 1, yRatio: 2, widthRatio: 300, heightRatio: 400 } }),
    ),
    request('PUT layers/key-frame', keynote({ keyFrame: { enable: 1 } })),
    request('PUT layers/cutout', keynote({ cutout: { enable: 1, type: CutoutType.color } })),
    request('PUT layers/cutout/color', { layerId: KEYNOTE, cursor: { pos: { x: 500, y: 5 } } }),
    request('PUT layers/aspect-ratio', keynote({ aspectRatio: 1, locked: 1 })),
    request('PUT layers/scale-mode', keynote({ mode: LayerScaleMode.fullScreen })),
    request('PUT layers/window', keynote({ window: FAR_AWAY })),
    request('PUT layers/zorder', keynote({ zorder: { type: 1, para: LayerZOrderType.Top } })),
    request('PUT layers/switch', keynote({ enable: 0 })),
    request('PUT vexhub/layers/switch', keynote({ sn: A, enable: 1 })),
    request('PUT layers/lock', keynote({ isLock: 1 })),
    incident('layerFreeze', { layerId: KEYNOTE, isFreeze: 1 }),
    incident('layerFreeze', { layerId: KEYNOTE, isFreeze: 0 }),
  ],
  'cut and fill': [
    request('PUT layers/cut-fill-switch', keynote({ cutFill: { enable: 1 } })),
    request('PUT layers/relative', keynote({ relative: { x: 500, y: 0, width: 50, height: 50 } })),
    request('PUT layers/curve', keynote({ curve: CURVE })),
    request('PUT layers/reset-cut', keynote({ curve: CURVE, relative: { x: 0, y: 0, width: 100, height: 100 } })),
    request('PUT layers/window', keynote({ window: FAR_AWAY })),
    request('PUT layers/copy', keynote({ flipType: 1, window: WINDOW })),
    request('DELETE layers', [{ layerId: KEYNOTE_CUT }]),
    request('DELETE layers', [{ layerId: THIRD }]),
  ],
  sources: [
    request('PUT layers/source', keynote({ source: showing(LayerSourceType.crop, 1001) })),
    request('PUT interface/crop-source', { cropId: 1001, name: 'Face' }),
    request('DELETE interface/crop-source', { cropId: 1001 }),
    request('PUT interface/general', [{ interfaceId: 1, general: { name: 'Crane' } }]),
    request('PUT layers/source', keynote({ source: showing(LayerSourceType.BKG, 2) })),
    request('PUT picture/general', { pictureId: 2, name: 'Sunset' }),
    request('PUT layers/switch', keynote({ enable: 0 })),
    request('DELETE picture', { pictureIds: [2] }),
    create(LayerTypeBit.bkg, showing(LayerSourceType.BKG, 1)),
    request('DELETE layers', [{ layerId: BACKGROUND }]),
    create(LayerTypeBit.osd, showing(LayerSourceType.textOSD, 0)),
    request('PUT layers/osd/component', [{ layerId: OSD, componentId: 1, changedValue: { bold: 1, enable: 0 } }]),
    request('PUT layers/source', [{ layerId: OSD, source: showing(LayerSourceType.pictureOSD, 4) }]),
    request('PUT layers/window', [{ layerId: OSD, window: { ...WINDOW, x: 99 } }]),
    request('PUT layers/osd/component', [{ layerId: OSD, changedValue: { position: FAR_AWAY } }]),
    request('DELETE picture', { pictureIds: [4] }),
    request('PUT node/subcard/capacity', { capacityMode: 0, interfaces: [1] }),
  ],
  'whole regions': [
    create(LayerTypeBit.normal, showing(LayerSourceType.input, 4)),
    request('POST vexhub/screen/cut', [{ screenGuid: MAIN, direction: 0 }]),
    request('POST vexhub/screen/take', [{ screenGuid: MAIN, switchEffect: { type: 1, time: 100 } }]),
    request('POST vexhub/screen/tbar', [{ screenGuid: MAIN, percent: 100 }]),
    load(2, PVW),
    load(3, PGM),
    load(6, PVW),
    request('PUT layers/template/select', {
      templateId: 3,
      templateType: 0,
      moduleType: EditTargetKind.LAYER,
      guid: MAIN,
      sceneType: PVW,
    }),
    request('POST vexhub/preset/create', [
      {
        sn: A,
        data: {
          serial: 2,
          name: 'Anew',
          loadType: 1,
          type: 3,
          sourceRegion: PVW,
          screens: [{ guid: MAIN, layers: [] }],
        },
      },
    ]),
    request('POST vexhub/preset/update-name', [{ sn: A, data: [{ guid: 'SIM30006A-p1', name: 'First' }] }]),
    request('POST vexhub/preset/delete', [{ sn: A, data: ['SIM30006A-p3'] }]),
    request('PUT system/ctrl/preset-switch-effect', { type: 1, time: 900 }),
    request('POST vexhub/layers/clear', [{ screenGuid: MAIN, sceneType: PVW }]),
    incident('layerLimit', { count: 9 }),
    request('POST vexhub/screen/normal-update-name', { guid: MAIN, name: 'Stage' }),
    request('POST vexhub/screen/normal-delete', { guidList: [MAIN] }),
  ],
};

test.each(Object.entries(STEPS))(
  'the stores are what a fresh load gives after each change of %s',
  async (_, steps) => {
    const { expectTrueAfterEach, expectTrueStores, device } = await startLiveReports();
    // The steps are addressed to A, and its stores are compared after each one, so a failure
    // points at the step that caused it. B shares MAIN and may be touched as well, but is compared
    // once at the end.
    await expectTrueAfterEach(A, steps);
    await expectTrueStores(B);
    // The editor keeps the layers of the three devices in one list, device after device, with the
    // sn added to each layer. The order counts, since toEqual compares arrays place by place.
    const all = ['SIM25116A', A, B].flatMap((sn) => device(sn).layerList.map((layer) => ({ ...layer, sn })));
    expect(editor().layerList).toEqual(all);
  },
  LONG_TEST_MS,
);

test('a report changes one layer of one device, and the selection follows that layer only', async () => {
  await startLiveReports();
  // Selects the layer with the same id on both devices, so a handler that matched by id alone
  // would change or deselect the wrong one.
  editor().setSelectedLayerIdData([A, B].map((sn) => ({ sn, id: KEYNOTE })));
  const before = editor();

  emitReport(B, Tag.layerOpacityTag, keynote({ opacity: 40 }));
  // Compares by identity: a layer that was copied without any change would turn up here too, and
  // the expected list of one would not match.
  const changed = editor().layerList.filter((layer) => !before.layerList.includes(layer));
  expect(changed).toMatchObject([{ sn: B, layerId: KEYNOTE, opacity: 40 }]);
  // The selection keeps its order, A before B: A still has 100 and B has the reported 40.
  expect(editor().selectedLayerData.map(({ opacity }) => opacity)).toEqual([100, 40]);

  // None of the next three reports may replace even the state object. The first repeats the
  // opacity 40, the second brings an equal list as a clone, so that only a comparison by value can
  // find it unchanged, and the third carries known layers under the sn of another device.
  const shown = editor();
  emitReport(B, Tag.layerOpacityTag, keynote({ opacity: 40 }));
  emitReport(B, Tag.layerListTag, structuredClone({ list: readDeviceLayerList(B) }));
  emitReport('SIM25116B', Tag.createLayerTag, readDeviceLayerList(B));
  expect(editor()).toBe(shown);

  // Deleting KEYNOTE on A takes it out of the selection too, while the layer of B with the same id
  // stays selected.
  emitReport(A, Tag.deleteLayerTag, keynote({}));
  expect(editor().selectedLayerIdData).toEqual([{ sn: B, id: KEYNOTE }]);

  closeProject();
  expect(editor()).toMatchObject({ layerList: [], selectedLayerIdData: [], screenResourceModel: [] });
});

test('reports that come together are told of once, and leave the layers of other screens the same objects', async () => {
  await startLiveReports();
  const [main, elsewhere] = [readScreenLayers(MAIN), readScreenLayers('SIM30006A-2')];
  // With an empty list, the identity checks at the end would prove nothing, so both screens must
  // have layers to start with.
  expect([main.length, elsewhere.length]).not.toContain(0);
  const told = vi.fn();
  // Subscribing returns the function that unsubscribes, and onTestFinished calls it even when an
  // expectation fails.
  onTestFinished(useEditorStore.subscribe(told));

  // Inside the batch the state is already up to date after each report, so later handlers can
  // build on it. Only the telling of subscribers waits until the callback returns.
  changeInBatch(() => {
    for (const opacity of [10, 20, 30]) {
      emitReport(B, Tag.layerOpacityTag, keynote({ opacity }));
      expect(editor().layerList.find(({ sn, layerId }) => sn === B && layerId === KEYNOTE)?.opacity).toBe(opacity);
    }
    expect(told).not.toHaveBeenCalled();
  });
  expect(told.mock.calls).toHaveLength(1);
  // Three reports replace one layer object of MAIN as seen from outside, and it carries the last
  // opacity, 30.
  expect(readScreenLayers(MAIN).filter((layer) => !main.includes(layer))).toMatchObject([{ sn: B, opacity: 30 }]);
  // Here the list itself must be the same object, not just equal, so whoever reads this screen
  // sees no change.
  expect(readScreenLayers('SIM30006A-2')).toBe(elsewhere);
});

test('a preset exchanges its layers in one step, and only one that it leaves as it was stays selected', async () => {
  await startLiveReports();
  editor().setSelectedLayerIdData([KEYNOTE, PRESENTER].map((id) => ({ sn: A, id })));
  const [keynote, presenter] = [KEYNOTE, PRESENTER].map((id) =>
    readDeviceLayerList(A).find(({ layerId }) => layerId === id),
  );
  // Both layers are deleted and created again in one report. KEYNOTE returns exactly as it was and
  // stays selected; PRESENTER returns with opacity 5 and loses its selection although its id
  // exists again. If the deletions took effect on their own first, KEYNOTE would be deselected as
  // well.
  emitReport(A, Tag.scenePlayTag, {
    deleteLayers: [{ layerId: KEYNOTE }, { layerId: PRESENTER }],
    createLayers: [keynote, { ...presenter, opacity: 5 }],
  });
  expect(editor().selectedLayerData).toMatchObject([{ layerId: KEYNOTE }]);
});

test('a layer of the least capacity does not keep a greater one when its report leaves the zero out', async () => {
  await startLiveReports();
  const readCapacity = () => findLayer(A, KEYNOTE)?.general.capacity;
  const stored = readCapacity();
  const resources = { resource: 1, interfaces: [] };
  emitReport(A, Tag.layerResourceTag, keynote({ ...resources, capacity: 7 }));
  expect(readCapacity()).toBe(7);
  // This report has no capacity at all, which must not be read as "unchanged": the 7 has to give
  // way. The value expected is the one held before the 7, and it may arrive later than the report,
  // hence the poll.
  emitReport(A, Tag.layerResourceTag, keynote(resources));
  await expect.poll(readCapacity).toBe(stored);
});

test('what another console has switched off on a layer is off, also where the report leaves out its zeros', async () => {
  const { service } = await startLiveReports();
  // Spreads the switch into six kinds of report: enable is 1 in each, or missing from each. The
  // other fields are not zero and stay in both cases, so the bodies differ in the switch alone.
  const report = (enable: { enable?: 1 }) => {
    const bodies = new Map<Tag, object>([
      [Tag.layerMaskTag, { mask: { ...enable, top: 90 } }],
      [Tag.layerBorderTag, { border: { ...enable, type: 1 } }],
      [Tag.layerCropTag, { crop: { ...enable, xRatio: 5 } }],
      [Tag.layerShadowTag, { shadow: { general: { ...enable, feather: 3 } } }],
      [Tag.layerKeyFrameTag, { keyFrame: { ...enable, speedType: 1 } }],
      [Tag.layerCutoutTag, { cutout: { ...enable, type: 1 } }],
    ]);
    for (const [tag, fields] of bodies) service.cause(A, 'report', { tag, body: keynote(fields) });
  };
  // Lists the switches in the order of the bodies above. The one of the shadow lies a level
  // deeper, in shadow.general.
  const readSwitches = () => {
    const { mask, border, crop, shadow, keyFrame, cutout } = findLayer(A, KEYNOTE) ?? expect.unreachable();
    return [mask, border, crop, shadow.general, keyFrame, cutout].map(({ enable }) => enable);
  };
  report({ enable: 1 });
  // The switches must be seen on first; otherwise the zeros below could simply be the values from
  // the start.
  await expect.poll(readSwitches).toEqual([1, 1, 1, 1, 1, 1]);
  report({});
  await expect.poll(readSwitches).toEqual([0, 0, 0, 0, 0, 0]);
});

test('a source that comes without its name does not keep the old name', async () => {
  await startLiveReports();
  const { BKG, noSource } = LayerSourceType;
  // The order matters: BKG 99 comes straight after BKG 2, so a name that was kept would still read
  // Aurora. The last row expects the name of interface 1 even though the kind is noSource.
  for (const [sourceType, sourceId, sourceName] of [
    [BKG, 2, 'Aurora'],
    [BKG, 99, ''],
    [noSource, 1, readDeviceInterfaceList(A).find(({ interfaceId }) => interfaceId === 1)?.general.name],
  ] as const) {
    emitReport(A, Tag.layerSourceTag, keynote({ source: showing(sourceType, sourceId) }));
    const general = { sourceType, sourceId };
    expect(findLayer(A, KEYNOTE)?.source).toEqual({ general: { ...general, sourceName }, primary: general });
  }
});

// The bodies have the shape of their own report: a list for inputs, crops and live backgrounds, a
// single object for a picture. In the crop row, cropId 1 is the id that counts, not the sourceId 2
// beside it.
test.each([
  ['an input', LayerSourceType.input, Tag.renameInputSourceTag, [{ interfaceId: 1, general: { name: 'Anew' } }]],
  ['a crop', LayerSourceType.crop, Tag.interfaceCropTag, [{ cropId: 1, cropIdObj: { sourceId: 2 }, name: 'Anew' }]],
  ['a picture', LayerSourceType.BKG, Tag.pictureChangeNameTag, { pictureId: 1, name: 'Anew' }],
  ['a live background', LayerSourceType.liveBKG, Tag.liveBkgRenameTag, [{ id: 1, general: { name: 'Anew' } }]],
])('%s that gets another name gives it to its layers, and to no source of another kind', async (_, type, tag, body) => {
  await startLiveReports();
  // Both layers show a source with id 1 and differ in its kind, so a rename that looked at the id
  // alone would reach PRESENTER too.
  const other = type === LayerSourceType.input ? LayerSourceType.crop : LayerSourceType.input;
  const show = (layerId: number, sourceType: LayerSourceType) => ({
    layerId,
    source: { general: { sourceType, sourceId: 1, sourceName: 'Old' } },
  });
  emitReport(A, Tag.layerSourceTag, [show(KEYNOTE, type), show(PRESENTER, other)]);
  emitReport(A, tag, body);
  const names = [KEYNOTE, PRESENTER].map((layerId) => findLayer(A, layerId)?.source.general.sourceName);
  expect(names).toEqual(['Anew', 'Old']);
});

test('an OSD picture that another console moves takes its layer along, also when only the OSD is reported', async () => {
  const { send, service, untilReported } = await startLiveReports();
  // A step of the table's kind can also be run by hand. The OSD layer has to be reported back
  // before its osd can be read below.
  create(LayerTypeBit.osd, showing(LayerSourceType.pictureOSD, 4)).run({ sn: A, send, service });
  await untilReported(A);
  const { osd } = findLayer(A, OSD) ?? expect.fail();
  const picture = { pictureId: 4, position: FAR_AWAY };
  // The rest of osd is passed on unchanged, because the handler takes the position for the window
  // only if osdType says that it is a picture. No report of the window itself is sent.
  emitReport(A, Tag.layerOsdTag, [{ layerId: OSD, osd: { ...osd, osdInfo: { picture } } }]);
  expect(findLayer(A, OSD)?.window).toEqual(FAR_AWAY);
});

test('new layers are announced', async () => {
  const { send, untilReported, service } = await startLiveReports();
  const added: unknown[] = [];
  // One event can carry several layers, so its data is spread into a flat list. The listener is
  // removed when the test ends.
  onTestFinished(deviceReportBus.on('layers-added', ({ data }) => added.push(...data)));

  for (const step of [
    create(LayerTypeBit.osd, showing(LayerSourceType.textOSD, 0)),
    request('PUT layers/switch', [{ layerId: OSD_ON_AIR, enable: 1 }]),
    create(LayerTypeBit.bkg, showing(LayerSourceType.liveBKG, 1005)),
  ]) {
    step.run({ sn: A, send, service });
  }
  // The font appears in the store under the file name without its extension, Slab.
  send(A, 'POST font/upload', undefined, upload('Slab.otf', new TextEncoder().encode('OTTO....')));
  await untilReported(A);

  // Of the three steps above, the first alone leads to an announcement here. Switching on
  // OSD_ON_AIR and creating the background must not add entries.
  expect(added).toMatchObject([{ sn: A, layerId: OSD }]);
  expect(readDeviceLiveBkgSourceList(A)).toMatchObject([{ id: 1005, isUsed: 1 }]);
  // The font list is read from the device separately after a report, so it may still be on its way
  // when untilReported returns.
  await expect
    .poll(() => deviceManager.getDeviceStoreByKey(A, Key.osdFontList))
    .toMatchObject([{ id: 1 }, { name: 'Slab' }]);
});

test('the layer places of a screen are grouped over its devices and follow their names', async () => {
  const { send, untilReported } = await startLiveReports();
  const readMain = () => editor().screenResourceModel.find(({ guid }) => guid === MAIN);
  // Kept to show at the end that changes on B leave the entry of another device's screen the same
  // object; toContain compares objects by identity.
  const ofOtherDevice = editor().screenResourceModel.find(({ guid }) => guid === 'SIM25116A-1');
  send(B, 'PUT node/general', { general: { name: 'Right' } });
  send(B, 'DELETE layers', keynote({}));
  await untilReported(B);

  expect(readMain()?.deviceList).toMatchObject([{ sn: A }, { sn: B, deviceName: 'Right' }]);
  // Index 1 is B. Without KEYNOTE its PVW region uses 0 places, while its PGM region uses 4.
  expect(readMain()?.deviceList[1]?.resourceList[0]?.resources).toMatchObject([
    { sceneType: PGM, subcards: [{ usedCount: 4, slotName: expect.stringMatching(/ 1$/) }] },
    { sceneType: PVW, subcards: [{ usedCount: 0 }] },
  ]);
  expect(editor().screenResourceModel).toContain(ofOtherDevice);
});

test('a report about the layer places of one region leaves the other as it was', async () => {
  await startLiveReports();
  const readPlaces = () => deviceManager.getDeviceStoreByKey(B, Key.screenResources)?.[0];
  const { screenGuid, screenId, resources } = readPlaces() as ScreenResources;
  const subcards = [{ slotId: 7, totalCount: 16, usedCount: 9, mainUsedCount: 9 }];
  const report = (scenes: object[]) =>
    emitReport(B, Tag.screenResourceTag, [{ screenGuid, screenId, resources: scenes }]);

  // PGM is listed without subcards, which says nothing about its places, so resources[0] must
  // survive while PVW takes the new ones.
  report([{ sceneType: PVW, subcards }, { sceneType: PGM }]);
  expect(readPlaces()?.resources).toEqual([resources[0], { sceneType: PVW, subcards }]);
  // Now PVW is not listed at all and keeps the subcards of the previous report, so both regions
  // end with the same ones.
  report([{ sceneType: PGM, subcards }]);
  expect(readPlaces()?.resources.map((scene) => scene.subcards)).toEqual([subcards, subcards]);
});

test('a freeze event names layer and screen, and does so again after its alert was closed', async () => {
  await startLiveReports();
  // Alerts left by other code would be counted by readShown, so the list starts empty.
  useAlertStore.setState({ alertList: [] });
  const readShown = () => useAlertStore.getState().alertList.filter(({ isShow }) => isShow);
  // Neither entry may raise an alert: KEYNOTE has eventType 0, and there is no layer 77 to name.
  emitReport(A, Tag.layerFreezeEventTag, [...keynote({ eventType: 0 }), { layerId: 77, eventType: 1 }]);
  expect(readShown()).toEqual([]);
  // The second round shows that closing an alert does not suppress the next one for the same
  // layer. Layer 77 comes first in the report and must not keep the entry behind it from being
  // handled.
  for (let round = 0; round < 2; round++) {
    emitReport(A, Tag.layerFreezeEventTag, [{ layerId: 77 }, ...keynote({ eventType: 1 })]);
    expect(readShown()).toMatchObject([{ data: { message: expect.stringContaining('Main, Keynote') } }]);
    readShown()[0]?.data.onClose?.();
    expect(readShown()).toEqual([]);
  }
});

test('the reasons of failed backup switches are kept per device, and outlast the page', async () => {
  const { service } = await startLiveReports();
  const entry = (sn: string, id: number) => ({ nodeInfo: { sn }, switchInfo: [{ layerInfo: { id } }] });
  // A reports twice. Its second entry replaces the first in the same place, so switch 1 disappears
  // and the order stays A, B.
  for (const one of [entry(A, 1), entry(B, 2), entry(A, 3)]) emitReport(one.nodeInfo.sn, Tag.hotBackupMutexTag, one);
  await expect.poll(() => DBManager.getInstance().getItem('inputBackupMutexTips')).toEqual([entry(A, 3), entry(B, 2)]);

  // Empties the store as a new page would, without losing what is in the database. The report of B
  // then comes while the restoring may still be under way: the newer entry 4 must win over the
  // stored 2, and A gets its stored 3 back.
  editor().setHotBackupMutexData([]);
  restoreHotBackupMutexData();
  emitReport(B, Tag.hotBackupMutexTag, entry(B, 4));
  await expect.poll(() => editor().hotBackupMutexData).toEqual([entry(A, 3), entry(B, 4)]);

  // Removes the switches that match from the entry of A, and the entry itself remains with an
  // empty switchInfo. The database has to follow, or the dropped reason would return with the next
  // page.
  dropFailedSwitches(A, ({ layerInfo }) => layerInfo.id === 3);
  const left = [{ ...entry(A, 3), switchInfo: [] }, entry(B, 4)];
  expect(editor().hotBackupMutexData).toEqual(left);
  await expect.poll(() => DBManager.getInstance().getItem('inputBackupMutexTips')).toEqual(left);

  service.cause(B, 'condition', { status: DeviceBusinessState.isApplyRestore });
  // Flattening the switches leaves open whether the entry of B is emptied or removed; what counts
  // is that no reason is left.
  await expect.poll(() => editor().hotBackupMutexData.flatMap(({ switchInfo }) => switchInfo)).toEqual([]);
});

import { expect, test } from 'vitest';
import { A, B, bodyOf, MAIN, startShow, storyOf } from '../../../tests/support/showBench';
import { LayerTypeBit, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { PresetLoadType, SwitchEffectType } from '../../../web/veskos/foundation/enums/presets';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { LayerExchange } from '../layers/regionLayers';
import { PREVIEW_LOAD_MS } from './loadPreset';
import type { PresetWish } from './storePreset';

const { PGM, PVW } = RegionFlag;
const [OPENING, PANEL, FILM, CAPTIONS] = ['p1', 'p3', 'p5', 'p6'];

function startPresets() {
  const show = startShow();
  return {
    ...show,
    load(name: string, targetRegion: RegionFlag.PGM | RegionFlag.PVW, effect: 0 | 1 = 1) {
      const auxiliary = {
        switchEffect: { type: SwitchEffectType.FADE, time: 1000 },
        effect: { enable: effect },
        swapEnable: true,
      };
      const body = [A, B].map((sn) => ({ sn, data: { presetId: `${sn}-${name}`, targetRegion, auxiliary } }));
      return show.send('POST vexhub/preset/apply', { body, seq: 4 });
    },
    save(wish: Partial<PresetWish>) {
      const data = {
        serial: 9,
        name: 'New',
        type: 1,
        loadType: 1,
        sourceRegion: PVW,
        screens: [{ guid: MAIN, layers: [] }],
        ...wish,
      };
      return show.send('POST vexhub/preset/create', { body: [{ sn: A, data: data as PresetWish }] });
    },
  };
}

test('the seed has six different looks on both devices, two of them shown', () => {
  const { device, regions } = startShow();
  for (const sn of [A, B]) {
    expect(new Set(device(sn).presetList.map(({ layers }) => JSON.stringify(layers))).size).toBe(6);
    expect(regions(sn)).toEqual({ Opening: PGM, Keynote: PVW });
  }
});

test('a load into the programme reports in order, blocks other loads and leaves the preview alone', () => {
  const { load, advance, look, layers, regions } = startPresets();
  const [onAir, preview] = [layers(PGM), look(PVW)];
  const start = load(FILM, PGM).reports;
  expect(storyOf(start, B)).toEqual(['BLOCK_STATUS_TAG 15', 'presetApplyTag', 'screenTakeTag 1']);
  expect(bodyOf(start, DeviceReportTag.presetApplyTag)).toEqual({
    list: [{ screenIds: [1, 2], presetId: expect.any(String) }],
  });
  expect([load(PANEL, PVW).code, layers(PGM)]).toEqual([ReplyCode.busy, onAir]);

  const end = advance(1000);
  expect(storyOf(end, B)).toEqual([
    'screenTakeTag 2',
    'scenePlayTag',
    'layerListTag',
    'BLOCK_STATUS_TAG 1',
    'sceneOnScreenDisplayTag',
    'screenResourceTag',
  ]);
  expect(end.every(({ header }) => header.seq === 4 && header.source === 'page')).toBe(true);
  expect(bodyOf(end, DeviceReportTag.sceneOnScreenDisplayTag)).toMatchObject({
    list: [
      { serial: 1, currentRegion: 0 },
      { serial: 5, currentRegion: PGM },
    ],
  });
  expect([look(PGM), look(PGM, B, 2), look(PVW), regions()]).toEqual([
    ['Film'],
    ['Ambience'],
    preview,
    { Keynote: PVW, Film: PGM },
  ]);
});

test('a load into the preview has no take and leaves the programme alone; a take then puts it on air', () => {
  const { load, send, advance, look, layers, regions } = startPresets();
  const onAir = layers(PGM);
  expect(storyOf([...load(PANEL, PVW).reports, ...advance(PREVIEW_LOAD_MS)]).slice(0, 6)).toEqual([
    'BLOCK_STATUS_TAG 23',
    'presetApplyTag',
    'scenePlayTag',
    'layerListTag',
    'BLOCK_STATUS_TAG 1',
    'sceneOnScreenDisplayTag',
  ]);
  expect([look(PVW), look(PVW, B), layers(PGM)]).toEqual([
    ['Backdrop', 'Host', 'Guest'],
    ['Backdrop', 'Wide shot', 'Remote guest'],
    onAir,
  ]);

  send('POST vexhub/screen/take', { body: [{ screenGuid: MAIN, swapEnable: 0 }] });
  advance(500);
  expect(regions(B)).toMatchObject({ 'Panel talk': PGM + PVW });
});

test('a load restores the settings of screens and inputs that its preset was asked to hold, and no others', () => {
  const { save, send, device, advance } = startPresets();
  const readHues = () => {
    const { screenList, interfaceList } = device(A);
    return [screenList[0], interfaceList[0]].map((thing) => thing?.imageQuality?.hue);
  };
  const interfaceId = device(A).interfaceList[0]?.interfaceId ?? 0;
  const interfaces = [interfaceId];
  save({ serial: 8, params: ['1-1-1', '1-1-2-1', '1-1-3-1'], interfaces });
  save({ serial: 9, params: [], interfaces });
  const before = readHues();
  send('PUT interface/image-quality', { sn: A, body: [{ interfaceId, imageQuality: { hue: -20 } }] });
  const load = (presetId: number) => {
    send('POST vexhub/preset/apply', { body: [{ sn: A, data: { presetId, targetRegion: PVW } }] });
    return advance(PREVIEW_LOAD_MS);
  };
  expect([storyOf(load(9)).includes('interfaceColorAdjustTag'), readHues()[1]]).toEqual([false, -20]);
  expect(storyOf(load(8))).toEqual(expect.arrayContaining(['screenImageQualityTag', 'interfaceColorAdjustTag']));
  expect(readHues()).toEqual(before);
});

test('a relative preset joins the layers that are there, under ids of its own, also when loaded twice', () => {
  const { load, advance, look, layers } = startPresets();
  const before = look(PGM);
  const reports = [...load(CAPTIONS, PGM, 0).reports, ...advance(0)];
  const played = bodyOf(reports, DeviceReportTag.scenePlayTag) as LayerExchange;
  expect([played.deleteLayers, played.createLayers.length]).toEqual([[], 1]);

  load(CAPTIONS, PGM, 0);
  advance(0);
  expect(look(PGM)).toEqual([...before, 'Caption left']);
  expect(layers(PGM).map(({ zorder }) => zorder)).toEqual([1, 2, 3, 4, 5, 6]);
  expect(new Set(layers(PGM).map(({ layerId }) => layerId)).size).toBe(6);
});

test('a preset follows a screen that has moved, and skips one that is gone', () => {
  const { load, send, advance, layers } = startPresets();
  const frame = { x: 0, y: 0, width: 1920, height: 1080 };
  const outputs = [{ interfaceId: 101, pos: { ...frame, x: 100, y: 50 }, crop: frame }];
  send('PUT vexhub/screen/mosaic', { body: [{ guid: MAIN, mosaicList: [{ sn: A, mosaic: { outputs } }] }] });
  send('POST vexhub/screen/normal-delete', { body: { guidList: ['SIM30006A-2'] } });
  expect(bodyOf(load(FILM, PVW).reports, DeviceReportTag.presetApplyTag)).toEqual({
    list: [{ screenIds: [1], presetId: expect.any(String) }],
  });
  advance(PREVIEW_LOAD_MS);
  expect(layers(PVW)).toMatchObject([{ window: { x: 100, y: 50, width: 3840 } }]);
});

test('a load that one device refuses starts on none', () => {
  const { load, send, device } = startPresets();
  send('POST vexhub/preset/delete', { body: [{ sn: B, data: [`${B}-${FILM}`] }] });
  expect(load(FILM, PGM)).toMatchObject({ message: `no preset ${B}-${FILM}`, reports: [] });
  expect(device(A).baseInfo.status).toBe(1);
});

test('saving over a serial gives a new guid without a deletion report, and keeps its place in groups', () => {
  const { save, send, look, regions } = startPresets();
  send('POST preset/group/create', { body: { name: 'Talks', presets: [`${A}-${PANEL}`, `${B}-${PANEL}`] } });
  const { reports } = save({ serial: 3 });
  const guid = `${A}-p7`;
  expect(storyOf(reports)).toEqual(['sceneCreateTag', 'presetCreateTag', 'sceneOnScreenDisplayTag']);
  expect(reports.map(({ body }) => body)).toMatchObject([
    { guid, serial: 3, currentRegion: PVW, screens: [{ guid: MAIN, exist: 1 }] },
    { list: [{ presetId: 3 }] },
    { list: [{ serial: 2, currentRegion: 0 }] },
  ]);
  const details = send('GET preset/list-detail', { sn: A, query: { presetId: 3 } }).data.list;
  expect(details.map(({ layers }) => layers.map(({ general }) => general.name))).toEqual([[...look(PVW), 'BKG']]);
  expect(regions()).toEqual({ Opening: PGM, New: PVW });
  const readRelations = () => send('GET preset/group/relation/list').data.list;
  expect(readRelations()).toEqual([guid, `${B}-${PANEL}`].map((presetGuid) => ({ groupId: 1, presetGuid })));
  send('POST vexhub/preset/delete', { body: [{ sn: B, data: [`${B}-${PANEL}`] }] });
  expect(readRelations()).toEqual([{ groupId: 1, presetGuid: guid }]);
});

test('a relative preset holds the chosen layers only', () => {
  const { save, device } = startPresets();
  save({
    loadType: PresetLoadType.relative,
    screens: [{ guid: MAIN, layers: [{ serial: 2, type: LayerTypeBit.normal }] }],
  });
  expect(device(A).presetList.at(-1)?.layers).toMatchObject([{ general: { name: 'Presenter' } }]);
});

test('renaming and deleting are reported, and leave what is on air', () => {
  const { send, layers } = startPresets();
  const [guid, onAir] = [`${A}-${OPENING}`, layers(PGM)];
  const renamed = send('POST vexhub/preset/update-name', { body: [{ sn: A, data: [{ guid, name: 'Doors' }] }] });
  expect(bodyOf(renamed.reports, DeviceReportTag.sceneRenameTag)).toEqual([{ guid, serial: 1, name: 'Doors' }]);
  const deleted = send('POST vexhub/preset/delete', { body: [{ sn: A, data: [guid] }] });
  expect(bodyOf(deleted.reports, DeviceReportTag.sceneDeleteTag)).toEqual([guid]);
  expect([send('GET preset', { sn: A }).data.list.length, layers(PGM)]).toEqual([5, onAir]);
});

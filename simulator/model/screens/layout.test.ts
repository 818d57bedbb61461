import { expect, test } from 'vitest';
import { A, B, bodyOf, LEFT_WING, MAIN, startShow, storyOf } from '../../../tests/support/showBench';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { EdgeFusionMode, ScreenListOperationType } from '../../../web/veskos/foundation/enums/screen';
import { findInterface } from '../interfaces/lookups';
import { isBackground, listLayers } from '../layers/findLayers';

const { add, remove } = ScreenListOperationType;
const FRAME = { x: 0, y: 0, width: 1920, height: 1080 };
const output = (interfaceId: number, x = 0, y = 0, crop = FRAME) => ({ interfaceId, pos: { ...FRAME, x, y }, crop });
const mosaicOf = (guid: string, ...outputs: ReturnType<typeof output>[]) => ({
  guid,
  mosaicList: [{ sn: A, mosaic: { outputs } }],
});

test('a new screen has one guid, an id of its own on each device, and reports that carry the seq', () => {
  const { send, screens } = startShow();
  const body = { snList: [B, A], name: 'Floor', keyBinding: { keyPosition: 7 } };
  const { reports } = send('POST vexhub/screen/normal-create', { body, seq: 999_999_999 });
  expect(storyOf(reports).slice(0, 3)).toEqual(['createNormalScreenTag', 'screenMosaicTag', 'screenListTag']);
  expect(reports.every(({ header }) => header.seq === 999_999_999)).toBe(true);
  expect(screens().at(-1)).toMatchObject({
    guid: 'SIM30006B-3',
    deviceList: [
      { sn: B, screenInfo: { screenId: 3, keyPosition: [7] } },
      { sn: A, screenInfo: { screenId: 5, snList: [B, A] } },
    ],
  });
  expect(screens('PRJ2').map(({ name }) => name)).toEqual(['Foyer LED']);
});

test.for([
  [[A], 'Right wing', 'name Right wing already exist'],
  [[], 'Floor', 'a screen needs a member'],
  [[A, 'SIM25116B'], 'Floor', 'the devices of a screen must be in one project'],
  [['SIM29711A'], 'Floor', 'device SIM29711A cannot carry a screen'],
] as const)('a screen on %j named %s is refused', ([snList, name, message]) => {
  expect(startShow().send('POST vexhub/screen/normal-create', { body: { snList: [...snList], name } })).toMatchObject({
    message,
    reports: [],
  });
});

test('outputs make the window, mark their screen, and the backgrounds follow', () => {
  const { send, device } = startShow();
  const cropped = output(104, 1920, 100, { x: 20, y: 0, width: 900, height: 1080 });
  const { reports } = send('PUT vexhub/screen/mosaic', { body: [mosaicOf(LEFT_WING, output(103, 10), cropped)] });
  const window = { x: 10, y: 0, width: 2830, height: 1180 };
  expect(storyOf(reports).slice(0, 4)).toEqual(['screenMosaicTag', 'screenListTag', 'interfaceTag', 'layerListTag']);
  expect(bodyOf(reports, DeviceReportTag.screenMosaicTag)).toMatchObject([
    { sn: A, mosaic: { interfaceId: 103, window } },
  ]);
  expect([102, 103].map((id) => findInterface(device(A), id)?.auxiliaryInfo.screenInfo?.name)).toEqual([
    '',
    'Left wing',
  ]);
  expect(listLayers(device(A), 2).filter(isBackground)).toMatchObject([{ window }, { window }]);
});

test('an output is on one screen only, but can change screens within one request', () => {
  const { send } = startShow();
  const change = (...body: ReturnType<typeof mosaicOf>[]) => send('PUT vexhub/screen/mosaic', { body }).message;
  expect(change(mosaicOf(LEFT_WING, output(101)))).toBe('output 101 is in use');
  expect(change(mosaicOf(LEFT_WING, output(1)))).toBe('interface 1 is no output');
  expect(change(mosaicOf(LEFT_WING, output(101)), mosaicOf(MAIN, output(102)))).toBe('success');
});

test.for([
  ['an even overlap', [output(1), output(2, 1700), output(3, 3400)], EdgeFusionMode.basic],
  ['uneven overlaps', [output(1), output(2, 1700), output(3, 3300)], EdgeFusionMode.advanced],
  ['a missing corner', [output(1), output(2, 1700), output(3, 0, 900)], EdgeFusionMode.advanced],
] as const)('the fusion mode for %s', ([, outputs, mode]) => {
  const body = [{ guid: MAIN, mosaic: { outputs: [...outputs] } }];
  expect(startShow().send('PUT vexhub/screen/assess/edge-Fusion-mode', { body }).data).toEqual([{ mode }]);
});

test('a new name reaches both devices, the outputs and the layers that show the screen', () => {
  const { send, device, layers } = startShow();
  send('POST vexhub/screen/normal-update-name', { body: { guid: MAIN, name: 'Wall' } });
  expect(device(B).screenList[0]).toMatchObject({ name: 'Wall', general: { name: 'Wall' } });
  expect(findInterface(device(B), 101)?.auxiliaryInfo.screenInfo).toEqual({ name: 'Wall' });
  expect(layers(RegionFlag.PGM, A, 4)[0]?.source.general.sourceName).toBe('Wall');
});

test('a screen moves to another device under its guid, and the deletion is reported first', () => {
  const { send, screens } = startShow();
  const update = (removed: string[], added: string[]) =>
    send('POST vexhub/screen/normal-update', {
      body: {
        guid: LEFT_WING,
        list: [
          { operationType: remove, snList: removed },
          { operationType: add, snList: added },
        ],
      },
    });
  expect(update([], [])).toMatchObject({ code: 0, reports: [] });
  expect(update([A], []).message).toBe('a screen needs a member');
  const { reports } = update([A], [B]);
  expect([reports[0]?.tag, storyOf(reports, B)[0]]).toEqual([
    DeviceReportTag.deleteNormalScreenTag,
    'createNormalScreenTag',
  ]);
  expect(screens().find(({ guid }) => guid === LEFT_WING)?.deviceList).toMatchObject([
    { sn: B, screenInfo: { screenId: 3, name: 'Left wing', snList: [B], mosaic: { outputs: [] } } },
  ]);
});

test('a deleted screen takes its layers, frees its outputs, and its id is not used again', () => {
  const { send, device } = startShow();
  const { reports } = send('POST vexhub/screen/normal-delete', { body: { guidList: ['SIM30006B-2'] } });
  expect(storyOf(reports, B).slice(0, 3)).toEqual(['deleteNormalScreenTag', 'deleteLayerTag', 'interfaceTag']);
  expect(listLayers(device(B), 2)).toEqual([]);

  send('POST vexhub/screen/normal-create', { body: { snList: [B], name: 'Right wing' } });
  expect(device(B).screenList.map(({ screenId }) => screenId)).toEqual([1, 3]);
  expect(send('GET preset', { sn: B }).data.list[0]?.screens).toMatchObject([
    { exist: 1 },
    { exist: 0, name: 'Right wing' },
  ]);
});

test('a super screen stands for its members, owns them alone and goes with the last of them', () => {
  const { send, screens, device } = startShow();
  const list = () => send('GET vexhub/screen/super-screen', { query: { projectId: 'PRJ1' } }).data.list;
  const guid = 'super-1';
  const { reports } = send('POST vexhub/screen/super-create', {
    body: { name: 'Wings', guidList: [LEFT_WING, 'SIM30006B-2'] },
  });
  expect(bodyOf(reports, DeviceReportTag.createSuperScreenTag, B)).toMatchObject({ guid, name: 'Wings' });
  expect(screens().filter(({ superScreenGuid }) => superScreenGuid === guid)).toHaveLength(2);
  expect(send('POST vexhub/screen/super-create', { body: { name: 'Other', guidList: [LEFT_WING] } }).message).toMatch(
    'another',
  );

  send('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [guid] } });
  expect(device(B).screenList.map(({ freeze }) => freeze)).toEqual([0, 1]);

  send('POST vexhub/screen/super-update-name', { body: { guid, name: 'Sides' } });
  send('POST vexhub/screen/super-update', {
    body: { guid, list: [{ operationType: remove, normalScreenGuidList: ['SIM30006B-2'] }] },
  });
  expect(list()).toEqual([{ guid, name: 'Sides', normalScreenList: [{ guid: LEFT_WING }] }]);
  send('POST vexhub/screen/normal-delete', { body: { guidList: [LEFT_WING] } });
  expect(list()).toEqual([]);
});

test('deleting a super screen leaves its members', () => {
  const { send, screens } = startShow();
  const before = screens();
  send('POST vexhub/screen/super-create', { body: { name: 'All', guidList: [MAIN, LEFT_WING] } });
  expect(send('POST vexhub/screen/normal-delete', { body: { guidList: ['super-1'] } }).code).not.toBe(0);
  const { reports } = send('POST vexhub/screen/super-delete', { body: { guidList: ['super-1'] } });
  expect([bodyOf(reports, DeviceReportTag.deleteSuperScreenTag), screens()]).toEqual([[{ guid: 'super-1' }], before]);
});

test('a screen that was created on a desk key lies on that key', () => {
  const { send, service } = startShow();
  const keyBinding = { keyPosition: 7, habitId: service.state.desk.habits[0]?.id, projectId: 'PRJ1' };
  send('POST vexhub/screen/normal-create', { body: { snList: [A], name: 'Floor', keyBinding } });
  expect(service.state.desk.keyPositions).toContainEqual(
    expect.objectContaining({ businessId: 'SIM30006A-5', positions: [7] }),
  );
});

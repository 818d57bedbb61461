import { expect, test } from 'vitest';
import { A, B, bodyOf, LEFT_WING, MAIN, startShow, storyOf } from '../../../tests/support/showBench';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { SwitchEffectType, TakeDirection } from '../../../web/veskos/foundation/enums/presets';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';

const { PGM, PVW } = RegionFlag;
const FADE = { type: SwitchEffectType.FADE, time: 1000 };
const CUT_MAIN = { screenGuid: MAIN, direction: TakeDirection.PVW2PGM };

test('a take changes the programme only at the end of its effect, and reports in order on both devices', () => {
  const { send, advance, look } = startShow();
  const [onAir, next] = [look(PGM), look(PVW)];
  const { reports } = send('POST vexhub/screen/take', {
    seq: 9,
    body: [{ screenGuid: MAIN, switchEffect: FADE, swapEnable: 1 }],
  });
  expect(storyOf(reports, B)).toEqual(['screenTakeTag 1', 'BLOCK_STATUS_TAG 15']);
  expect(bodyOf(reports, DeviceReportTag.screenTakeTag)).toEqual({ sn: A, seq: 9, status: 1, screenGuids: [MAIN] });
  expect([advance(800), look(PGM)]).toEqual([[], onAir]);
  expect(send('POST vexhub/screen/cut', { body: [CUT_MAIN] }).code).toBe(ReplyCode.busy);

  const end = advance(200);
  expect(storyOf(end, B)).toEqual([
    'screenTakeTag 2',
    'BLOCK_STATUS_TAG 1',
    'layerListTag',
    'sceneOnScreenDisplayTag',
    'screenResourceTag',
  ]);
  expect(end.every(({ header }) => header.seq === 9 && header.source === 'page')).toBe(true);
  expect([look(PGM), look(PVW), look(PGM, B)]).toEqual([next, onAir, ['Panel']]);
});

test.for([
  ['with swap', { ...CUT_MAIN, swapEnable: 1 }, 1, [PVW, PGM], { Opening: 6, Keynote: 2 }],
  ['without swap', { ...CUT_MAIN, swapEnable: 0 }, 1, [PVW, PVW], { Opening: 2, Keynote: 6 }],
  ["with the device's own swap setting", CUT_MAIN, 0, [PVW, PVW], { Opening: 2, Keynote: 6 }],
  ['into the preview', { ...CUT_MAIN, direction: TakeDirection.PGM2PVW }, 1, [PGM, PGM], { Opening: 6 }],
] as const)('a cut %s', ([, entry, enable, origins, expectedRegions]) => {
  const { send, look, layers, regions } = startShow();
  const expected = origins.map((region) => look(region));
  send('PUT screen/global/swap', { sn: A, body: { enable } });
  const { reports } = send('POST vexhub/screen/cut', { body: [entry] });
  expect(storyOf(reports).slice(0, 2)).toEqual(['vexhubLayerCutTag', 'layerListTag']);
  expect([look(PGM), look(PVW)]).toEqual(expected);
  expect(new Set([...layers(PGM), ...layers(PVW)].map(({ layerId }) => layerId)).size).toBe(expected.flat().length);
  // The preset "Opening" is still shown, by the wing.
  expect(regions()).toEqual(expectedRegions);
});

test('the T-bar can be read back, changes nothing until it arrives, and then takes at once', () => {
  const { send, advance, look } = startShow();
  const [onAir, next] = [look(PGM), look(PVW)];
  const move = (percent: number) =>
    send('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent, switchEffect: FADE }] });
  const percents = () =>
    send('GET vexhub/screen/tbar', { query: { screenGuids: [MAIN] } }).data.list.map(
      ({ tBarInfos }) => tBarInfos[0]?.percent,
    );

  expect([move(40).reports, percents()]).toEqual([[], [40, 40]]);
  expect([move(0).reports, percents(), look(PGM)]).toEqual([[], [0, 0], onAir]);
  move(70);
  expect(storyOf([...move(100).reports, ...advance(0)]).slice(0, 5)).toEqual([
    'screenTakeTag 1',
    'BLOCK_STATUS_TAG 15',
    'screenTakeTag 2',
    'BLOCK_STATUS_TAG 1',
    'layerListTag',
  ]);
  expect([percents(), look(PGM)]).toEqual([[0, 0], next]);
});

test.for([
  ['offline', { online: 0 }, ReplyCode.badParameter],
  ['upgrading', { status: DeviceBusinessState.underUpgrade }, ReplyCode.busy],
] as const)('with one strict device %s, no half of the screen switches or freezes', ([, condition, code]) => {
  const { send, cause, device } = startShow();
  cause(B, 'condition', { ...condition, isStrict: true });
  const before = device(A);
  expect(send('POST vexhub/screen/take', { body: [{ screenGuid: MAIN }] })).toMatchObject({ code, reports: [] });
  expect(send('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [MAIN] } }).code).toBe(code);
  expect(device(A)).toBe(before);
});

test.for([{ online: 0 as const }, { status: DeviceBusinessState.underUpgrade }])(
  'with one device in %j, the other switches its half of the screen',
  (condition) => {
    const { send, cause, device } = startShow();
    cause(B, 'condition', condition);
    const before = device(B);
    expect(send('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [MAIN] } }).code).toBe(0);
    expect(device(A).screenList.find(({ guid }) => guid === MAIN)?.freeze).toBe(1);
    expect(device(B)).toBe(before);
  },
);

test('a screen is cut and taken while another one fades, but not while it fades itself', () => {
  const { send, advance, device } = startShow();
  const take = (screenGuid: string) =>
    send('POST vexhub/screen/take', { body: [{ screenGuid, switchEffect: FADE }] }).code;
  expect(take(LEFT_WING)).toBe(0);
  expect(send('POST vexhub/screen/cut', { body: [CUT_MAIN] }).code).toBe(0);
  expect([take(LEFT_WING), take(MAIN)]).toEqual([ReplyCode.busy, 0]);
  advance(5000);
  expect(device(A).baseInfo.status).toBe(DeviceBusinessState.businessFree);
});

test.for(['SIM25116A-1', 'SIM30006A-4', 'nowhere'])('a cut on %s, which has no preview, is refused', (screenGuid) => {
  expect(startShow().send('POST vexhub/screen/cut', { body: [{ ...CUT_MAIN, screenGuid }] }).code).toBe(
    ReplyCode.badParameter,
  );
});

test('a take ends free also when its screen is deleted meanwhile', () => {
  const { send, advance } = startShow();
  send('POST vexhub/screen/take', { body: [{ screenGuid: LEFT_WING, switchEffect: FADE }] });
  send('POST vexhub/screen/normal-delete', { body: { guidList: [LEFT_WING] } });
  expect(storyOf(advance(1000)).slice(0, 2)).toEqual(['screenTakeTag 2', 'BLOCK_STATUS_TAG 1']);
});

test('black-out ends a freeze and says so, on the screens that were frozen', () => {
  const { send, device } = startShow();
  const frozen = send('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [LEFT_WING] } });
  expect(storyOf(frozen.reports)).toEqual(['screenFreezeTag']);

  const { reports } = send('POST vexhub/screen/ftb', {
    body: { ftb: { enable: 1 }, screenGuidList: [MAIN, LEFT_WING] },
  });
  expect([storyOf(reports), storyOf(reports, B)]).toEqual([['screenFtbTag', 'screenFreezeTag'], ['screenFtbTag']]);
  expect(bodyOf(reports, DeviceReportTag.screenFreezeTag)).toMatchObject([
    { screenId: 2, screenGuid: LEFT_WING, freeze: 0 },
  ]);
  expect(device(A).screenList[1]).toMatchObject({ freeze: 0, ftb: { enable: 1 } });
});

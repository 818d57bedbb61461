import { expect, onTestFinished, test, vi } from 'vitest';
import {
  deskScreen,
  deskShare,
  startCommandWorker,
  WORKER_INIT,
  workerDevice,
} from '../../../../tests/support/commandWorker';
import { AdditionInfoSign } from '../../foundation/enums/businessSnapshot';
import { FuncCommandCode as Code, PresetCommandCode, ScreenCommandCode } from '../../foundation/enums/commands';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { BizDataTag } from '../../foundation/enums/messages';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { DeskScreen, WorkerEditorModel } from '../modelTypes';
import { PageMessageKind, ResultAction, WorkerMessageType } from '../protocol';

type Editor = Partial<WorkerEditorModel>;

const selecting = (...screens: DeskScreen[]): Editor => ({
  screenListModel: [...screens, deskScreen('unselected')],
  viewScreenList: ['unselected'],
  screenEditSelectEdit: { selectScreenslist: screens.map(({ guid }) => guid).reverse() },
});
const SPLICER: Editor = {
  screenListModel: ['main', 'side'].map((guid) => deskScreen(guid, [deskShare('A', {}, DeviceWorkMode.splicer)])),
  viewScreenList: ['side'],
};
const frozen = (guid: string) => deskScreen(guid, [deskShare('A', { freeze: 1 })]);
const empty = deskScreen('empty', undefined, ScreenType.null);

// biome-ignore format: one case to a line
const REQUESTS: [string, Code, Editor, path: string, body: unknown][] = [
  ['freezes all while one is live', Code.screenFreeze, selecting(frozen('a'), deskScreen('b')), 'freeze', { freeze: 1, screenGuidList: ['a', 'b'] }],
  ['thaws all when all are frozen, an empty screen aside', Code.screenFreeze, selecting(frozen('a'), empty), 'freeze', { freeze: 0, screenGuidList: ['a'] }],
  ['freezes what a splicer has in view', Code.screenFreeze, SPLICER, 'freeze', { freeze: 1, screenGuidList: ['side'] }],
  ['freezes what a splicer has in view beside a switcher', Code.screenFreeze, { ...SPLICER, screenListModel: [deskScreen('a'), ...(SPLICER.screenListModel ?? [])], viewScreenList: ['a', 'side'], screenEditSelectEdit: { selectScreenslist: [] } }, 'freeze', { freeze: 1, screenGuidList: ['side'] }],
  ['freezes what is chosen, though a splicer is first in view', Code.screenFreeze, { ...SPLICER, screenListModel: [...(SPLICER.screenListModel ?? []), deskScreen('a')], screenEditSelectEdit: { selectScreenslist: ['a'] } }, 'freeze', { freeze: 1, screenGuidList: ['a'] }],
  ['fades back in the time of the screen', Code.screenFTB, selecting({ ...deskScreen('a', [deskShare('A', { ftb: { enable: 1 } })]), fadeTimeMs: 1500 }), 'ftb', { ftb: { enable: 0, time: 1500 }, screenGuidList: ['a'] }],
  ['ends programme edit, an AUX screen aside', Code.PGMEdit, selecting(deskScreen('a', [deskShare('A', { pgmEdit: 1 })]), deskScreen('aux', undefined, ScreenType.AUX)), 'pgm-edit', [{ screenGuid: 'a', pgmEdit: 0 }]],
];

test.for(REQUESTS)('a key %s', ([, code, editor, path, body]) => {
  const { press, service } = startCommandWorker(editor);
  press(code);
  expect(service.requests).toEqual([
    { path: `vexhub/screen/${path}`, body, headers: expect.objectContaining({ timeout: '15000', Source: 'page' }) },
  ]);
});

const HOLDS = [Code.screenFreeze, Code.screenFTB];
const OF_SWITCHERS = [Code.PGMEdit, Code.swap, Code.layerEffectTimeAdd];
const ALL = [...HOLDS, ...OF_SWITCHERS, Code.loadToPgm];

const SELECT_FIRST = 'editor-please-select-the-screen-first';

// biome-ignore format: one case to a line
const REFUSED: [string, Code[], Editor][] = [
  ['without a selection', ALL, { screenEditSelectEdit: { selectScreenslist: [] } }],
  ['without a screen in view', [...OF_SWITCHERS, Code.loadToPgm], { viewScreenList: [] }],
  ['on empty screens alone', [...HOLDS, Code.PGMEdit], selecting(empty)],
];

test.for(REFUSED)('%s, exactly these keys say why they do nothing', ([, refused, editor]) => {
  const { press, service, readResults } = startCommandWorker(editor);
  for (const code of ALL) press(code);
  const notices = readResults().filter(({ data }) => (data.extra as { type?: unknown }).type === 'message');
  expect(notices).toEqual(refused.map((tag) => ({ tag, data: { extra: { type: 'message', data: SELECT_FIRST } } })));
  expect(service.requests.length + readResults().length).toBe(ALL.length);
});

// biome-ignore format: one case to a line
const DROPPED: [string, Code[], Editor][] = [
  ['on a splicer', [...OF_SWITCHERS, Code.loadToPgm], { ...SPLICER, loadToState: RegionFlag.PGM }],
  ['on a splicer beside a switcher that loads to preview', [...OF_SWITCHERS, Code.loadToPgm], { ...SPLICER, loadToState: RegionFlag.PVW }],
  ['at the longest effect', [Code.layerEffectTimeAdd], { switchEffect: { type: 1, time: 10_000 } }],
  ['at the shortest effect', [Code.layerEffectTimeMinus], { switchEffect: { type: 1, time: 100 } }],
];

test.for(DROPPED)('%s, exactly these keys do nothing', ([, dropped, editor]) => {
  const { press, service, readResults } = startCommandWorker(editor);
  const count = () => service.requests.length + readResults().length;
  const silent = [...new Set([...dropped, ...ALL])].filter((code) => {
    const before = count();
    press(code);
    return count() === before;
  });
  expect(silent.toSorted()).toEqual(dropped.toSorted());
});

test('only an accepted request has a result, and a broken one ends in the log', async () => {
  const { press, service, readResults, readLog } = startCommandWorker();
  const accept = service.reply;
  service.reply = async () => Response.json({ code: 8257, message: 'busy' });
  press(Code.screenFTB);
  service.reply = () => Promise.reject(new Error('no network'));
  press(Code.screenFreeze);
  await expect.poll(readLog).toMatch(/^(?=.*"code":8257)(?=.*"isUnanswered":true)/s);

  service.reply = accept;
  press(Code.screenFTB);
  await expect
    .poll(readResults)
    .toMatchObject([{ tag: 518, data: { extra: { options: false, screenGuidList: ['main'] } } }]);
});

test.each<[string, Code[], Editor]>([
  ['cut, take and match', [Code.cut, Code.take, Code.matchPGM], {}],
  ['freeze, black and programme edit, while the T-bar moves,', [...HOLDS, Code.PGMEdit], { isTBarStart: true }],
])('%s are left to the page, which knows what has to come first', (_, keys, editor) => {
  const { press, service, readResults } = startCommandWorker(editor);
  for (const code of keys) press(code);
  expect(readResults().map(({ tag }) => tag)).toEqual(keys);
  expect(service.requests).toEqual([]);
});

test('a key behind a screen key that the page does not answer for 2 s is dropped, and the operator is told', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { press, pressMini, bindMini, service, receive, readResults } = startCommandWorker();
  bindMini();
  press(ScreenCommandCode.screenSelect, { payload: { uid: 'side' } });
  press(Code.screenFTB);
  // A small console has done this by itself, so nobody is told to press it again.
  pressMini(Code.PGMEdit, { payload: { deviceSN: 'A' } });
  vi.advanceTimersByTime(1900);
  press(Code.screenFreeze);
  vi.advanceTimersByTime(200);
  expect(readResults()).toMatchObject([{ tag: Code.screenFTB, data: { extra: { data: 'desk-key-dropped' } } }]);
  receive({ type: WorkerMessageType.SCREEN_CHOSEN });
  expect(service.requests.map(({ path }) => path)).toEqual(['vexhub/screen/freeze']);
});

test('no key acts before an earlier one, though the page has answered only the screen key before both', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { press, service, receive } = startCommandWorker();
  receive({ type: WorkerMessageType.ScreenClicked, clickedAtMs: 0 });
  press(ScreenCommandCode.screenSelect, { payload: { uid: 'side' } });
  press(Code.screenFreeze);
  receive({ type: WorkerMessageType.SCREEN_CHOSEN });
  press(Code.screenFTB);
  vi.advanceTimersByTime(3000);
  expect(service.requests.map(({ path }) => path)).toEqual(['vexhub/screen/freeze', 'vexhub/screen/ftb']);
});

test('quick presses build on each other while the page lags, and then its word counts again', () => {
  const { press, tell, receive, readResults } = startCommandWorker({ switchEffect: { type: 0, time: 500 } });
  const answer = (time: number) => {
    tell(BizDataTag.editorModel, { switchEffect: { type: 0, time } });
    receive({ type: WorkerMessageType.SETTING_APPLIED });
  };
  press(Code.layerEffectTimeAdd);
  press(Code.layerEffectTimeQuickAddStart);
  answer(600);
  press(Code.layerEffectTimeAdd);
  answer(700);
  answer(2000);
  for (const code of [Code.layerEffectTimeMinus, Code.swap, Code.swap, Code.loadToPgm, Code.loadToPgm]) press(code);
  expect(readResults().map(({ data }) => (data.extra as { options: object }).options)).toEqual([
    ...[600, 700, 800, 1900].map((time) => ({ type: 0, time })),
    ...[0, 1, 1, 0].map((enable) => ({ enable })),
  ]);
});

/** The header of a report by which a device answers a request of this console. */
const answerOf = (sn: string) => ({ sn, source: WORKER_INIT.sourceId });

test('a key goes by the reports that the page has not passed on yet', () => {
  const { press, report, tell, service } = startCommandWorker();
  report({ tag: DeviceReportTag.screenFreezeTag, header: answerOf('A'), data: [{ screenGuid: 'main', freeze: 1 }] });
  // On another device this id is another screen.
  report({ tag: DeviceReportTag.screenFreezeTag, header: answerOf('B'), data: [{ screenId: 1, freeze: 0 }] });
  press(Code.screenFreeze);
  tell(BizDataTag.editorModel, { screenEditSelectEdit: { selectScreenslist: ['side'] } });
  press(Code.screenFreeze);
  // A device may leave out what is off.
  report({ tag: DeviceReportTag.screenFreezeTag, header: answerOf('A'), data: [{ screenId: 2, freeze: 1 }] });
  report({ tag: DeviceReportTag.screenFreezeTag, header: answerOf('A'), data: [{ screenId: 2 }] });
  press(Code.screenFreeze);
  expect(service.requests.map(({ body }) => body)).toEqual([
    { freeze: 0, screenGuidList: ['main'] },
    ...Array(2).fill({ freeze: 1, screenGuidList: ['side'] }),
  ]);
});

const WALL = [deskScreen('wall', [deskShare('A'), deskShare('B')])];
const PAIR = [deskScreen('left', [deskShare('A')]), deskScreen('right', [deskShare('B')])];
const FREEZE = [Code.screenFreeze, DeviceReportTag.screenFreezeTag, { freeze: 1 }, { freeze: 0 }] as const;
const BLACK = [Code.screenFTB, DeviceReportTag.screenFtbTag, { ftb: { enable: 1 } }, { ftb: { enable: 0 } }] as const;
const PGM_EDIT = [Code.PGMEdit, DeviceReportTag.screenPgmEditTag, { pgmEdit: 1 }, { pgmEdit: 0 }] as const;

test.for([
  ['freeze', 'a wall', WALL, FREEZE],
  ['freeze', 'two screens', PAIR, FREEZE],
  ['black-out', 'a wall', WALL, BLACK],
  ['black-out', 'two screens', PAIR, BLACK],
  ['programme edit', 'two screens', PAIR, PGM_EDIT],
] as const)('a press of %s that only one device of %s has followed is repeated', ([, , screens, row]) => {
  const [code, tag, on, off] = row;
  const { press, report, service } = startCommandWorker(selecting(...screens));
  const tell = (sn: string, state: object) =>
    report({ tag, header: answerOf(sn), data: screens.map(({ guid: screenGuid }) => ({ screenGuid, ...state })) });
  const pressTwice = (state: object) => {
    press(code);
    tell('A', state);
    press(code);
    tell('B', state);
  };
  pressTwice(on);
  pressTwice(off);
  const expected = [on, on, off, off].map((state) => (code === Code.PGMEdit ? screens.map(() => state) : state));
  expect(service.requests).toMatchObject(expected.map((body) => ({ body })));
});

test.for([
  ['its swap setting', Code.swap, AdditionInfoSign.takeCutEffect, '{"swapEnable":1}', 'A', [1]],
  ['something unreadable', Code.swap, AdditionInfoSign.takeCutEffect, '{', 'A', [0]],
  ['its load target', Code.loadToPgm, AdditionInfoSign.sceneInfo, '{"loadToPgm":0}', 'A', [0]],
  ['the preview as the target of a splicer', Code.loadToPgm, AdditionInfoSign.sceneInfo, '{"loadToPgm":0}', 'S', []],
] as const)('a small console tells %s', ([, code, infoSign, content, deviceSN, expected]) => {
  const { press, tell, bindMini, readResults } = startCommandWorker({ viewScreenList: [] });
  const splicer = workerDevice('S', { mode: { workMode: DeviceWorkMode.splicer } });
  tell(BizDataTag.deviceTag, { deviceList: [workerDevice('A'), splicer], currentSn: undefined });
  bindMini(deviceSN);
  press(code, { payload: { deviceSN }, additionInfos: [{ infoSign, content }] }, 'mini');
  expect(readResults()).toMatchObject(expected.map((enable) => ({ data: { extra: { options: { enable } } } })));
});

test('a small console saves scenes only if it says that it can, and asks for no programme edit', () => {
  const { press, tell, bindMini, readResults, service } = startCommandWorker();
  bindMini();
  const pressOnMini = (code: Code) => press(code, { payload: { deviceSN: 'A' } }, 'mini');
  pressOnMini(Code.PGMEdit);
  pressOnMini(Code.presetSave);
  tell(BizDataTag.miniFeatureXmlMapTag, { mini: { SaveSceneSync: { Support: 1 } } });
  pressOnMini(Code.presetSave);
  pressOnMini(Code.switchMutiDel);
  expect(service.requests).toEqual([]);
  expect(readResults()).toEqual([
    {
      tag: 520,
      data: {
        action: 'before',
        extra: { keyId: 7, isMeantToBegin: false },
        isMiniAndInProject: expect.objectContaining({ miniSn: 'mini' }),
      },
    },
    { tag: 521, data: { action: 'before' } },
  ]);
});

function preset(serial: number, ...sns: string[]) {
  const screens = [{ guid: 'main', exist: OnOff.on }];
  const shares = sns.map((sn) => ({
    sn,
    serial,
    guid: `${sn}${serial}`,
    name: '',
    presetId: serial,
    currentRegion: undefined,
    screens,
  }));
  return { serial, guid: `${serial}`, name: '', sceneInfoList: shares };
}

test('a preset that a small console has loaded is not refused any more', () => {
  const { tell, bindMini, press, pressMini, posted } = startCommandWorker();
  bindMini();
  tell(BizDataTag.presetTag, [preset(1, 'A')]);
  const main = { id: 'main', isSuperScreen: false, allowDelete: false, isPlaceholder: false, isBusy: false };
  tell(BizDataTag.screenModel, { screenList: [{ ...main, state: 1 }] });
  pressMini(PresetCommandCode.playPreset, { payload: { deviceSN: 'A', id: 1 } });
  press(PresetCommandCode.playPreset, { payload: { id: 1 } });
  const results = posted.flatMap((one) => (one.type === PageMessageKind.preset ? one.payload.data : []));
  expect(results).toMatchObject([
    { action: ResultAction.selectedScreenSync, extra: { screenGuids: ['main'] } },
    { action: ResultAction.message, extra: { data: 'device-is-busy' } },
  ]);
});

test('the key of a small console that deletes all presets spares those of the other switchers', () => {
  const { tell, bindMini, pressMini, posted } = startCommandWorker();
  bindMini();
  tell(BizDataTag.presetTag, [preset(1, 'A', 'B'), preset(2, 'B')]);
  pressMini(PresetCommandCode.deleteAllPreset, { payload: { deviceSN: 'A' } });
  const results = posted.flatMap((one) => (one.type === PageMessageKind.preset ? one.payload.data.extra : []));
  expect(results).toMatchObject([{ deleted: [{ serial: 1, guids: ['A1', 'B1'] }] }]);
});

import { expect, test } from 'vitest';
import { readShown, startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { PREPARED } from '../../../../tests/support/looks';
import { readShare } from '../../../../tests/support/readShare';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { isProgrammeOpen } from '../../device/layerRules/programmeGuard';
import { HOLDS, type HoldShare, readLight } from '../../device/screenRules/commonState';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { MixedSwitchState } from '../../foundation/enums/editor';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useEditorStore } from '../../layers/layerEditorStore';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { selectScreensForEdit } from '../../screens/model/screenSelection';
import { confirmKey } from './confirmKey';
import { applyScreenFreeze, applyScreenFtb, pressBlack, pressFreeze } from './holdScreens';
import { moveTBar } from './moveTBar';
import { pressPgmEdit, setScreenPgmEdit } from './pgmEdit';
import { pressPreview, setScreenPreview } from './screenPreview';
import { takeWithProjectEffect } from './switchScreens';
import { getHoldTargets, getSwitchTargets } from './switchTargets';

const FREEZE = 'POST vexhub/screen/freeze';
const { on, off } = OnOff;
const { opened, unopen, mix } = MixedSwitchState;

const readLights = () => [HOLDS.freeze, HOLDS.black].map((isOn) => readLight(getHoldTargets(), isOn));
const readMain = () => useEditorStore.getState().screenListModel.find(({ guid }) => guid === MAIN);

test('freeze and black replace each other, show as mixed on some screens, and work during a take', async () => {
  const { readSent } = await startLiveSwitching();
  expect(await applyScreenFreeze(on)).toBe(true);
  expect(readLights()).toEqual([opened, unopen]);
  selectScreensForEdit([MAIN, LEFT_WING]);
  expect(readLights()).toEqual([mix, unopen]);

  const take = takeWithProjectEffect();
  expect(await applyScreenFtb(on)).toBe(true);
  expect(readLights()).toEqual([unopen, opened]);
  expect(readSent('POST vexhub/screen/ftb')).toEqual([
    { ftb: { enable: on, time: 500 }, screenGuidList: [MAIN, LEFT_WING] },
  ]);
  await take;
});

test.each([
  ['one screen', [MAIN]],
  ['two screens', [LEFT_WING, 'SIM30006B-2']],
])(
  'a press on %s that one of two devices has not followed shows as mixed and is repeated, on and off',
  async (_, guids) => {
    const { readSent, service } = await startLiveSwitching();
    selectScreensForEdit(guids);
    const follow = (enable: OnOff) => changeScreenShares(A, (share) => ({ ...share, ftb: { ...share.ftb, enable } }));
    for (const next of [on, off]) {
      service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/ftb', times: 1 });
      const press = pressBlack();
      follow(next);
      expect(readLights()).toEqual([unopen, mix]);
      await Promise.all([press, pressBlack()]);
      expect(readLights()).toEqual([unopen, next === on ? opened : unopen]);
    }
    expect(readSent('POST vexhub/screen/ftb')).toMatchObject([on, on, off, off].map((enable) => ({ ftb: { enable } })));
  },
);

test('BLACK for several screens blacks them all, though one of them is still coming back', async () => {
  const { readSent, service } = await startLiveSwitching();
  await pressBlack();
  service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/ftb', times: 1 });
  const release = pressBlack();
  selectScreensForEdit([MAIN, LEFT_WING]);
  expect(readLights()).toEqual([unopen, mix]);
  await Promise.all([pressBlack(), release]);
  expect(readSent('POST vexhub/screen/ftb').at(-1)).toMatchObject({
    ftb: { enable: on },
    screenGuidList: [MAIN, LEFT_WING],
  });
});

test('without a selection a switcher is left alone, and other devices act on the screens in view', async () => {
  const { readSent, toasts } = await startLiveSwitching();
  selectScreensForEdit([]);
  expect([await applyScreenFreeze(on), await applyScreenFreeze(off)]).toEqual([false, false]);
  expect(toasts).toContain('Please select a screen first.');
  useEditorStore.setState({ viewScreenList: [MAIN, 'SIM25116A-1'] });
  expect(await applyScreenFreeze(on)).toBe(true);
  expect(readSent(FREEZE)).toEqual([{ freeze: on, screenGuidList: ['SIM25116A-1'] }]);
});

test('while the T-bar is mid-way nothing is frozen or blacked, but a frozen screen can be released', async () => {
  await startLiveSwitching();
  await applyScreenFreeze(on);
  moveTBar({ from: 0, to: 30 });
  expect([await applyScreenFtb(on), await applyScreenFreeze(off), await applyScreenFreeze(on)]).toEqual([
    false,
    true,
    false,
  ]);
});

test('a T-bar that is mid-way on one screen leaves the others alone', async () => {
  await startLiveSwitching();
  moveTBar({ from: 0, to: 30 });
  expect([await setScreenPgmEdit(MAIN, true), await setScreenPgmEdit(LEFT_WING, true)]).toEqual([false, true]);
});

test('a refusal is told and shows nothing; a state whose report is lost is read', async () => {
  const { service, toasts } = await startLiveSwitching();
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: FREEZE, times: 1 });
  expect(await applyScreenFreeze(on)).toBe(false);
  expect(readLights()).toEqual([unopen, unopen]);
  service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/pgm-edit' });
  expect(await setScreenPgmEdit(MAIN, true)).toBe(true);
  expect([readShare(readMain())?.pgmEdit, toasts.splice(0)]).toEqual([on, [expect.stringContaining('busy')]]);
});

const setEdit = () => setScreenPgmEdit(MAIN, !isProgrammeOpen(readMain() ?? expect.unreachable()));

test.each([
  ['BLACK', ({ ftb }: HoldShare) => ftb.enable, pressBlack],
  ['FREEZE', ({ freeze }: HoldShare) => freeze, pressFreeze],
  ['PGM EDIT', ({ pgmEdit }: HoldShare) => pgmEdit, setEdit],
] as const)('%s works on the devices that are there, and then on one that comes back', async (_, read, press) => {
  const { service, device, toasts } = await startLiveSwitching();
  const readStates = () =>
    [A, B].map((sn) => read(findScreenByGuid(MAIN, device(sn).screenList) ?? expect.unreachable()));
  const readPage = () => readMain()?.deviceList.map(({ screenInfo, isOffline }) => !isOffline && read(screenInfo));
  await press();
  await expect.poll(readStates).toEqual([on, on]);

  service.cause(B, 'condition', { online: DeviceOnlineState.offline, status: DeviceBusinessState.invalidState });
  await expect.poll(readPage).toEqual([on, false]);
  await press();
  await expect.poll(readStates).toEqual([off, on]);

  service.cause(B, 'condition', { online: DeviceOnlineState.online, status: DeviceBusinessState.businessFree });
  await expect.poll(readPage).toEqual([off, on]);
  await press();
  await expect.poll(readStates).toEqual([off, off]);
  expect(toasts).toEqual([]);
});

test('FREEZE says of a screen whose device is offline that it is, and freezes all others, also by a key', async () => {
  const { service, device, toasts } = await startLiveSwitching();
  service.cause(B, 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  const guids = [MAIN, 'SIM30006B-2'];
  selectScreensForEdit(guids);
  expect([await applyScreenFreeze(on), findScreenByGuid(MAIN, device(A).screenList)?.freeze]).toEqual([false, on]);
  expect(await confirmKey({ screenGuidList: guids, freeze: on })).toBe(false);
  expect(toasts).toEqual(Array(2).fill('Stage right: The device is offline.'));
});

test.each([
  ['BLACK', ({ ftb }: HoldShare) => ftb.enable, pressBlack, { online: DeviceOnlineState.offline }],
  ['FREEZE', ({ freeze }: HoldShare) => freeze, pressFreeze, { status: DeviceBusinessState.underUpgrade }],
  [
    'PGM EDIT',
    ({ pgmEdit }: HoldShare) => pgmEdit,
    () => pressPgmEdit(MAIN, 'SIM30006B-2'),
    { online: DeviceOnlineState.offline },
  ],
] as const)('%s ends with its next press, though the only device of one screen does not follow', async (...row) => {
  const [, read, press, condition] = row;
  const { service, device } = await startLiveSwitching();
  selectScreensForEdit([MAIN, 'SIM30006B-2']);
  service.cause(B, 'condition', condition);
  await expect.poll(() => readDeviceBaseInfo(B)).toMatchObject(condition);
  const readState = () => read(findScreenByGuid(MAIN, device(A).screenList) ?? expect.unreachable());
  for (const state of [on, off]) {
    await press();
    expect(readState()).toBe(state);
  }
});

test.each([DeviceBusinessState.isStandby, DeviceBusinessState.isDehumidification])(
  'BLACK reaches a screen though a device in state %i refuses it for all, and names that device',
  async (status) => {
    const { service, device, toasts } = await startLiveSwitching();
    selectScreensForEdit([MAIN, 'SIM30006B-2']);
    service.cause(B, 'condition', { status, isStrict: true });
    await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(status);
    for (const state of [on, off]) {
      await pressBlack();
      expect(findScreenByGuid(MAIN, device(A).screenList)?.ftb.enable).toBe(state);
    }
    expect(toasts).toEqual([expect.stringContaining('Stage right: ')]);
  },
);

test.each([
  { kind: 'refusal', code: 8257 },
  { kind: 'httpStatus', status: 500 },
] as const)('a refusal by $kind names the device that is offline', async (fault) => {
  const { service, toasts } = await startLiveSwitching();
  service.cause(B, 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  service.faults.add({ ...fault, endpoint: FREEZE });
  expect([await applyScreenFreeze(on), toasts]).toEqual([false, [expect.stringContaining('Stage right')]]);
});

test('a freeze that fails during a take is not blamed on the take', async () => {
  const { service, toasts } = await startLiveSwitching();
  service.cause(B, 'condition', { status: DeviceBusinessState.isTake });
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.isTake);
  service.faults.add({ kind: 'httpStatus', status: 502, endpoint: FREEZE, times: 1 });
  expect([await applyScreenFreeze(on), toasts[0]]).toEqual([false, expect.stringContaining('try again')]);
});

test('preview that is answered late takes the screens of its press', async () => {
  const { service, readOnAir } = await startLiveSwitching();
  service.faults.add({ kind: 'delay', endpoint: 'PUT screen/selected/preview', delayMs: 300, times: 1 });
  const taken = setScreenPreview(on);
  selectScreensForEdit([LEFT_WING]);
  expect([await taken, readOnAir()]).toEqual([true, PREPARED]);
});

test('preview takes when it is switched on, but not when that is refused, nor when it is switched off', async () => {
  const { service, readSent } = await startLiveSwitching();
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT screen/selected/preview', times: 1 });
  expect([await setScreenPreview(on), await setScreenPreview(on)]).toEqual([false, true]);
  expect([readShare(readMain())?.preview, readShown()]).toEqual([on, PREPARED]);
  await setScreenPreview(off);
  expect(readSent('POST vexhub/screen/take')).toHaveLength(1);
});

test('what one of two devices has refused to begin or end of a preview is finished by the next press', async () => {
  const { service, readSent } = await startLiveSwitching();
  for (const next of [on, off]) {
    service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT screen/selected/preview', sn: B, times: 1 });
    expect([await pressPreview(), readLight(getSwitchTargets(), HOLDS.preview)]).toEqual([false, mix]);
    expect([await pressPreview(), readShare(readMain())?.preview]).toEqual([true, next]);
  }
  expect(readSent('POST vexhub/screen/take')).toHaveLength(1);
});

test('a key that screens have not obeyed is told of, whatever was pressed for others since', async () => {
  const { toasts } = await startLiveSwitching();
  const pressed = [
    confirmKey({ screenGuidList: [MAIN], freeze: on }),
    confirmKey({ screenGuidList: [LEFT_WING], freeze: off }),
    confirmKey({ screenGuidList: [MAIN], pgmEdit: off }),
  ];
  expect(await Promise.all(pressed)).toEqual([false, true, true]);
  expect(toasts).toEqual([expect.stringContaining('did not confirm')]);
});

test('FREEZE is not said to have failed where BLACK has ended it before all devices had it', async () => {
  const { service, toasts } = await startLiveSwitching();
  service.faults.add({ kind: 'dropReports', endpoint: FREEZE, times: 1 });
  const freeze = pressFreeze();
  expect([await pressBlack(), await freeze, readLights(), toasts]).toEqual([true, true, [unopen, opened], []]);
});

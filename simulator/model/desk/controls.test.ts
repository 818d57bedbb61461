/*
 * Checks the controls of two desks side by side, a large console and a small one, each with its
 * own snapshot, levers and tolerances. Controls are moved through `cause`, which returns the
 * reports this sets off, while `send` plays the page that binds, calibrates and reads them. Many
 * cases depend on the order of their steps, since a binding or a calibration start changes what
 * the next step yields.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { FuncCommandCode } from '../../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode, ControlKind } from '../../../web/veskos/foundation/enums/desk';
import { BarSendState, CalibrationSignal } from '../../../web/veskos/foundation/enums/deskConfig';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';

const LARGE = 'SIM30006A';
const MINI = 'SIM29711A';

/**
 * Only the name differs between snapshots, which is enough to tell which of them has landed on
 * which desk.
 */
const snapshotOf = (funcName: string) => ({ funcs: [{ funcId: ConsoleKeyCode.swap, funcName, state: 1 }] });

test('each desk keeps its last snapshot, and that of a small console never lands on the large one', () => {
  const { send, cause, service, device } = startModel();
  const change = (sn: string, name: string, headers = {}) =>
    send('PUT vexhub/video-station/data-change', { sn, body: snapshotOf(name), headers }).code;
  const readBoth = () => [service.state.desk.businessSnapshot, device(MINI).desk?.businessSnapshot];

  change(LARGE, 'first');
  // Without the `proxy` header this goes to the large desk although it names the small console, so
  // it replaces 'first' there.
  change(MINI, 'large');
  const { reports } = send('POST video-station/client-binding', { sn: MINI, body: { sn: MINI, uuid: 'pc-1' } });
  expect(reports).toMatchObject([{ tag: DeviceReportTag.miniBindingReportTag, body: { sn: MINI, uuid: 'pc-1' } }]);
  change(MINI, 'small', { proxy: '1', authorization: 'pc-1' });
  expect(readBoth()).toEqual([snapshotOf('large'), snapshotOf('small')]);

  // The first attempt comes from a client that is not bound, the second asks for the large console
  // in the way that only a small one allows.
  const refused = [change(MINI, 'x', { proxy: '1', authorization: 'pc-2' }), change(LARGE, 'x', { proxy: '1' })];
  cause(MINI, 'condition', { online: 0 });
  // This last attempt uses the right client but runs after the small console went offline, so it
  // must fail for that reason alone. Both snapshots then have to be unchanged.
  expect([...refused, change(MINI, 'x', { proxy: '1', authorization: 'pc-1' })]).not.toContain(0);
  expect(readBoth()).toEqual([snapshotOf('large'), snapshotOf('small')]);
});

test('a bound fader follows its value and reports its moves', () => {
  const { send, cause } = startModel();
  const fader = { type: ControlKind.pushRod, index: 5 } as const;
  // The knob is bound next to the fader to show that a value for a control without a motor does no
  // harm.
  const attributes = [{ unique: 'opacity', ...fader }, { unique: 'width', type: ControlKind.knob, index: 3 } as const];
  expect(send('POST vexhub/video-station/midi/binding', { body: { attributes } }).data).toEqual({ attributes });
  send('PUT vexhub/video-station/midi/bar-position', { body: attributes.map(({ unique }) => ({ unique, value: 40 })) });
  const moved = send('GET vexhub/video-station/midi/tbar-position').data.filter(({ percent }) => percent > 0);
  // Push rod 5 is the lever with index 2, and it is the only one that moved. Its `mapValue` is ten
  // times the percentage, 400 for 40.
  expect(moved).toMatchObject([{ index: 2, percent: 40, mapValue: 400 }]);

  expect(cause(LARGE, 'moveControl', { ...fader, value: 75 })).toMatchObject([
    { tag: DeviceReportTag.knobMoveTag, body: { unique: 'opacity', type: ControlKind.pushRod, value: 75 } },
  ]);
  send('POST vexhub/video-station/midi/binding', { body: { attributes: [] } });
  // With the bindings gone the fader still moves, but there is no name left to report it under.
  expect(cause(LARGE, 'moveControl', { ...fader, value: 80 })).toEqual([]);
});

test('a calibration step is abnormal before its start, and each desk has its own tolerances', () => {
  const { send, cause } = startModel();
  // The T-bar already stands at the top, so the first step can be abnormal only because no start
  // came before it.
  cause(MINI, 'moveTbar', { percent: 100 });
  const calibrate = (signal: CalibrationSignal) =>
    send('PUT vexhub/video-station/bar-calibration', { sn: MINI, body: { id: 0, signal, tolerance: 5 } }).data.abnormal;
  expect([CalibrationSignal.top, CalibrationSignal.start, CalibrationSignal.top].map(calibrate)).toEqual([1, 0, 0]);
  const readTolerance = (sn: string) => send('GET vexhub/video-station/midi/tbar-tolerance', { sn }).data[0]?.tolerance;
  // The small desk reads the 5 that was sent with the steps, and the large one still its own 3.
  expect([MINI, LARGE].map(readTolerance)).toEqual([5, 3]);
});

test('a lever reads its whole travel once it was held at each end three times', () => {
  const { send, cause } = startModel();
  const fader = { type: ControlKind.pushRod, index: 11 } as const;
  // Moves push rod 11, which is the lever with index 8, to a height and then takes the calibration
  // step there. It returns 1 if the step was abnormal, otherwise 0.
  const hold = (value: number, signal: CalibrationSignal) => {
    cause(LARGE, 'moveControl', { ...fader, value });
    return send('PUT vexhub/video-station/bar-calibration', { body: { id: 8, signal, tolerance: 3 } }).data.abnormal;
  };
  const { start, top, bottom } = CalibrationSignal;
  // Begins at the bottom with the start signal and then takes the heights in turns as top and
  // bottom, so even places must be near 100 and odd ones near 0.
  const run = (...heights: number[]) => [
    hold(0, start),
    ...heights.map((height, step) => hold(height, step % 2 ? bottom : top)),
  ];
  const readAtTop = () => {
    cause(LARGE, 'moveControl', { ...fader, value: 100 });
    return send('GET vexhub/video-station/midi/tbar-position').data[8]?.percent;
  };
  expect(readAtTop()).toBe(92);
  // The fourth height is 3 where the bottom is expected, so the fifth result, counted after the
  // start, is 1. The steps after it are accepted, yet this run changes nothing: the lever reads 92
  // at full height as before.
  expect(run(100, 0, 100, 3, 100, 0)).toEqual([0, 0, 0, 0, 1, 0, 0]);
  expect(readAtTop()).toBe(92);
  // Three accepted pairs in one run complete the calibration, and only then does full height read
  // 100.
  expect(run(100, 0, 100, 0, 100, 0)).toEqual([0, 0, 0, 0, 0, 0, 0]);
  expect(readAtTop()).toBe(100);
});

test('while the levers are held the T-bar says that it is not meant', () => {
  const { send, cause } = startModel();
  const move = (percent: number) => cause(LARGE, 'moveTbar', { percent })[0]?.body;
  const hold = (isNotSend: BarSendState) => send('PUT vexhub/video-station/midi/bar-state', { body: { isNotSend } });
  hold(BarSendState.not);
  expect(move(20)).toMatchObject({ percent: 20, isNotSend: 'not' });
  // Once sending is wanted again, the field is missing from the report altogether instead of
  // holding another value.
  hold(BarSendState.need);
  expect(move(30)).not.toHaveProperty('isNotSend');
});

test.for([
  [LARGE, false, DeviceReportTag.deskKeyTag, ''],
  [LARGE, true, DeviceReportTag.customKeyTag, ''],
  [MINI, false, DeviceReportTag.miniDeskKeyTag, MINI],
] as const)('a key command comes from its desk: case %#', ([sn, isCustom, tag, sender]) => {
  const body = { command: FuncCommandCode.take, index: 0 };
  expect(startModel().cause(sn, 'deskCommand', { ...body, isCustom })).toEqual([
    { tag, header: { sn: sender, seq: 0, source: '' }, body },
  ]);
});

test('a small console works the switcher that it is told, and no device that does not exist', () => {
  const { send } = startModel();
  const choose = (deviceSn: string, videoStationSn = MINI) =>
    send('POST video-station/binding', { sn: MINI, body: { videoStationSn, deviceSn } });
  const binding = { videoStationSn: MINI, deviceSn: LARGE };
  expect(choose(LARGE).reports).toMatchObject([{ tag: DeviceReportTag.miniSwitcherBindingTag, body: binding }]);
  // One request names a device that does not exist, the other a console that is not the addressed
  // one. The binding read afterwards must still be the one made first.
  expect([choose('SIM1'), choose('', LARGE)].map(({ code }) => code)).not.toContain(0);
  expect(send('GET video-station/binding', { sn: MINI }).data).toMatchObject(binding);
});

import { expect, onTestFinished, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { createOtherConsole } from '../../../../tests/support/otherConsole';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { areLeversHeld } from '../../device/levers/heldLevers';
import { buildSliderCheckList } from '../../device/levers/sliders';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { BarSendState, ConsoleType } from '../../foundation/enums/deskConfig';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { openLevers } from './openLevers';

const START_KEY = { tag: DeviceReportTag.deskKeyTag, protocolData: { command: DataChangeCommandTag.miniConsoleReady } };

test.for([
  ['service', () => serviceConnectionAtom.set({ state: 'connected' })],
  ['desk', () => deviceReportBus.emit(DEVICE_REPORT_CHANNEL, START_KEY)],
] as const)(
  'the levers are bound until the desk has taken that, and again after the %s has started anew',
  async ([, tellStart]) => {
    vi.stubGlobal('window', new EventTarget());
    onTestFinished(() => void vi.unstubAllGlobals());
    const { service } = await connectPage();
    const endpoint = 'POST vexhub/video-station/midi/binding';
    service.faults.add({ kind: 'refusal', code: 1, endpoint, times: 1 });
    const levers = buildSliderCheckList(true);
    const ignore = () => {};
    const { follow } = openLevers(levers, ConsoleType.orlan, undefined);
    onTestFinished(follow({ tbar: ignore, push: ignore, sensitivities: ignore }));
    const countBound = () => service.state.desk.midiBindings.length;
    await expect.poll(countBound).toBe(levers.length);

    service.happen(({ state }) => {
      state.desk.midiBindings = [];
    });
    tellStart();
    await expect.poll(countBound).toBe(levers.length);
  },
);

test('levers stay held for as long as a check wants it, also when another console frees them meanwhile', async () => {
  const { service } = await connectPage();
  const readState = () => service.state.desk.barSendState;
  const { holdLevers } = openLevers(buildSliderCheckList(true), ConsoleType.orlan, undefined);
  expect(await holdLevers(true)).toBe('good');
  expect([readState(), areLeversHeld()]).toEqual([BarSendState.not, true]);

  createOtherConsole(service).other('PUT vexhub/video-station/midi/bar-state', {
    body: { isNotSend: BarSendState.need },
  });
  await expect.poll(readState).toBe(BarSendState.not);

  // The first request may arrive last, and must not count then.
  await Promise.all([holdLevers(true), holdLevers(false)]);
  await expect.poll(() => [readState(), areLeversHeld()]).toEqual([BarSendState.need, false]);
});

/*
 * Runs openLevers against a simulated service and watches the bindings and the send state that it
 * leaves there. The first tests share followLevers, which binds the levers past one refusal and
 * hands out the service, the focus mock and the function that ends it; a start is then reported to
 * see whether the levers are bound again. The last test leaves out following and drives holdLevers
 * alone.
 */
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

/**
 * The report has to pass both isAboutDesk and isDeskStart in openLevers, or it never comes to a
 * new binding.
 */
const START_KEY = { tag: DeviceReportTag.deskKeyTag, protocolData: { command: DataChangeCommandTag.miniConsoleReady } };

/** Follows the levers of a desk that refuses their first binding. */
async function followLevers() {
  vi.stubGlobal('window', new EventTarget());
  // A start binds again only while document.hasFocus gives true. The mock is handed out so that a
  // test can send the window to the back later.
  const hasFocus = vi.fn(() => true);
  vi.stubGlobal('document', { hasFocus });
  onTestFinished(() => void vi.unstubAllGlobals());
  const { service } = await connectPage();
  const endpoint = 'POST vexhub/video-station/midi/binding';
  service.faults.add({ kind: 'refusal', code: 1, endpoint, times: 1 });
  const levers = buildSliderCheckList(true);
  const ignore = () => {};
  const { follow } = openLevers(levers, ConsoleType.orlan, undefined);
  const stop = follow({ tbar: ignore, push: ignore, sensitivities: ignore });
  onTestFinished(stop);
  const awaitBound = (count = levers.length) => expect.poll(() => service.state.desk.midiBindings.length).toBe(count);
  // The one refusal has used up the first request, so the full count is reached only if the
  // binding is tried again.
  await awaitBound();
  return { service, hasFocus, stop, awaitBound };
}

const startDesk = () => deviceReportBus.emit(DEVICE_REPORT_CHANNEL, START_KEY);

test.for([
  ['service', () => serviceConnectionAtom.set({ state: 'connected' })],
  ['desk', startDesk],
] as const)(
  'the levers are bound until the desk has taken that, and again after the %s has started anew',
  async ([, start]) => {
    const { service, awaitBound } = await followLevers();
    // Empties the list as a fresh start would. Otherwise awaitBound would pass at once on the old
    // bindings.
    service.happen(({ state }) => {
      state.desk.midiBindings = [];
    });
    start();
    await awaitBound();
  },
);

test('a window behind another one takes no controls when their desk has started anew', async () => {
  const { service, hasFocus, stop, awaitBound } = await followLevers();
  // A Set tells arrays apart by identity, so each list that the service puts in place of the last
  // one counts, even with the same content.
  const bindings = new Set([service.state.desk.midiBindings]);
  service.watch(({ desk }) => bindings.add(desk.midiBindings));
  hasFocus.mockReturnValue(false);
  startDesk();
  stop();
  await awaitBound(0);
  // The two are the list bound at first and the empty one after the stop. A binding caused by the
  // start of the desk would have added a third.
  expect(bindings.size).toBe(2);
});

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
  // The state and the remembered mark are polled together, because both have to settle on the
  // later call, holdLevers(false).
  await expect.poll(() => [readState(), areLeversHeld()]).toEqual([BarSendState.need, false]);
});

// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { connectDeskControls } from '../../device/settings/deskControls';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { reclaimControls } from './reclaimControls';

const { tBarPositionTag, knobMoveTag } = DeviceReportTag;

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

// The last two columns are the expected counts of bindings asked for anew and of calls to
// freeHeld. A fader of a calibration makes only the binding due, because the held state is read
// from T-bar reports alone. A T-bar report without isNotSend makes nothing due.
test.for([
  ['a lever is checked elsewhere', tBarPositionTag, { index: 0, percent: 20, isNotSend: 'not' }, 1, 1],
  ['a fader moves in a calibration elsewhere', knobMoveTag, { unique: 'sider-3', value: 20 }, 1, 0],
  ['the T-bar acts on the show', tBarPositionTag, { index: 0, percent: 20 }, 0, 0],
  ['a fader moves a value of the panel', knobMoveTag, { unique: 'opacity', value: 20 }, 0, 0],
] as const)(
  'after %s, the window takes the controls back when it comes to the front',
  async ([, tag, data, bound, freed]) => {
    const freeHeld = vi.fn();
    const setBinding = vi.fn();
    onTestFinished(connectDeskControls(setBinding));
    onTestFinished(reclaimControls(freeHeld));
    deviceReportBus.emit(DEVICE_REPORT_CHANNEL, { tag, protocolData: data });
    // The second focus must add nothing, since the first one has used up what was due. Each round
    // waits 1000 ms, longer than the 500 ms of CLOSING_TIME_MS, so the delayed work is done before
    // the next focus.
    for (let time = 0; time < 2; time++) {
      window.dispatchEvent(new Event('focus'));
      await vi.advanceTimersByTimeAsync(1000);
    }
    expect(setBinding.mock.calls.filter(([{ isAnew }]) => isAnew)).toHaveLength(bound);
    expect(freeHeld).toHaveBeenCalledTimes(freed);
  },
);

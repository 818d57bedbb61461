/*
 * Checks when `repeatChange`, and `changeOrTell` with it, send a change again and how the end is
 * reported. The `send` mocks give scripted replies, and some of them also end a project or a
 * device while the request is under way. Those ends go through the real stores, so the import of
 * `owners` is needed for its effect alone. The stores are shared by the tests, so each test sets
 * the state it starts from where that matters.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { DeviceRecord } from '../../foundation/types/device';
import { type ChangeReply, failedReply, type ServiceReply, unansweredReply } from '../client/serviceReply';
import { useDeviceListStore } from '../stores/deviceListStore';
// Notes when devices and projects end, as on every page of the console.
import '../stores/owners';
import { useProjectDeviceStore } from '../stores/projectDevices';
import { endTerm } from '../stores/terms';
import { changeOrTell } from './changeOrTell';
import { repeatChange } from './repeatChange';

const refusal: ServiceReply = { ...failedReply(), code: 8210 };

// A first silence is followed by a second request at once. A refusal of that one may only mean
// that the first was carried out, hence the doubt. A second silence ends the matter, since by then
// only a busy device is waited for.
test.for<[string, string, ServiceReply[]]>([
  ['a refusal', 'refused', [refusal]],
  ['a refusal after a silence', 'in doubt', [unansweredReply(), refusal]],
  ['two silences', 'in doubt', [unansweredReply(), unansweredReply()]],
])('a change that ends with %s counts as %s', async ([, outcome, replies]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const send = vi.fn(async () => replies[send.mock.calls.length - 1] ?? refusal);
  const answer = repeatChange(send);
  await vi.runAllTimersAsync();
  expect((await answer)?.isInDoubt ? 'in doubt' : 'refused').toBe(outcome);
  expect(send).toHaveBeenCalledTimes(replies.length);
});

const listDevice = (status: DeviceBusinessState) =>
  useDeviceListStore.setState({ deviceList: [{ sn: 'A', status } as DeviceRecord] });

// Each row gives the call under test and the event that happens during its first request. The
// first row asks to send until taken, which lifts the time limit, so it is the change of project
// that stops it.
test.for<[string, (send: () => Promise<ChangeReply>) => Promise<unknown>, () => void]>([
  [
    'another project is opened',
    (send) => repeatChange(send, { untilTaken: true }),
    () => useProjectDeviceStore.setState({ project: { identify: 'next', name: '', snList: [] } as never }),
  ],
  [
    'a backup replaces all that a device holds',
    (send) => repeatChange(send),
    () => listDevice(DeviceBusinessState.isApplyRestore),
  ],
  [
    'a backup replaces all that the device of a change holds',
    (send) => changeOrTell('A', send),
    () => listDevice(DeviceBusinessState.isApplyRestore),
  ],
])('nothing is sent again once %s', async ([, change, end]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The device has to be free before the change starts, so that the restore is a step that happens
  // during it.
  listDevice(DeviceBusinessState.businessFree);
  const send = vi.fn(async () => {
    end();
    return unansweredReply();
  });
  const answer = change(send);
  await vi.runAllTimersAsync();
  await answer;
  expect(send).toHaveBeenCalledTimes(1);
});

test('a change for several devices counts as made though another device has ended meanwhile', async () => {
  const send = async () => {
    // The term that ends here is named for another device, and it ends before the success is
    // returned.
    endTerm('another');
    return { ...failedReply(), code: ReplyCode.success };
  };
  expect(await changeOrTell('', send)).toBe(true);
});

test('nobody is told of a silence about a project that was closed meanwhile', async () => {
  // The old project has to be open before `repeatChange` is called, because the call takes hold of
  // the term that is current then.
  useProjectDeviceStore.setState({ project: { identify: 'old', name: '', snList: [] } as never });
  // No fake timers are needed: a first silence brings no pause, and the closed project ends the
  // loop before a second request.
  const answer = repeatChange(async () => {
    useProjectDeviceStore.setState({ project: { identify: 'next', name: '', snList: [] } as never });
    return unansweredReply();
  });
  expect((await answer)?.code).toBe(ReplyCode.cancelled);
});

test('what takes something off the wall is sent until it is taken, also once its project is closed', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const send = vi.fn(async () => {
    useProjectDeviceStore.setState({ project: { identify: 'next', name: '', snList: [] } as never });
    return send.mock.calls.length < 3 ? unansweredReply() : { ...failedReply(), code: ReplyCode.success };
  });
  // Requests leave at 0 ms, 500 ms and 2500 ms, and the third is taken. Without its own
  // `isStillMeant` the change would stop after the first, since the default one ends with the
  // project.
  const answer = repeatChange(send, { untilTaken: true, isStillMeant: () => true });
  await vi.runAllTimersAsync();
  expect([await answer, send.mock.calls.length]).toEqual([undefined, 3]);
});

// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openSmallDeskSwitcher } from '../../../../../tests/support/smallDeskSwitcher';
import { configureKit } from '../../../../kit/config/kitSettings';
import { toast } from '../../../../kit/toast/toast';
import { NetportBackupVerify } from '../../../../veskos/foundation/enums/ports';
import { ReplyCode } from '../../../../veskos/foundation/enums/replyCodes';
import { OnOff, ScreenType } from '../../../../veskos/foundation/enums/screen';
import { PAGE_MESSAGES_EN_US } from '../../../messages/dictionaries';
import { changeSection, useSwitcherStore } from '../switcher/switcherStore';
import { AttributesRegion } from './AttributesRegion';

/**
 * Hoisted because the mock below is lifted above ordinary constants. It is an object so that each
 * test can swap the function inside while the mocked request stays the same.
 */
const carry = vi.hoisted(() => ({ out: (_name: string, _options: object): unknown => undefined }));
vi.mock('../../../client/request', () => ({
  request: async (name: string, options: object) => carry.out(name, options),
}));

const SN = 'SIM30006A';

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(() => {
  cleanup();
  // Done here and not at the end of the test with fake timers, so that a failure in that test does
  // not leave them on for the next.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Shows an LED screen that no layer is selected on. */
function openScreen(snList = [SN]) {
  const { wing, ...switcher } = openSmallDeskSwitcher();
  // Must be set before the render, because the panel asks for the pairs of ports as soon as it is
  // mounted.
  carry.out = switcher.carryOut;
  const led = { ...wing, screenIdObj: { ...wing.screenIdObj, type: ScreenType.LED }, snList };
  // The region shows the backup only for an LED screen with no layers selected, so both conditions
  // are set up here.
  useSwitcherStore.setState({ selectedLayerIds: [], screens: [led] });
  render(<AttributesRegion obstacle={undefined} isBig={false} />);
  return switcher;
}
const getSwitch = () => screen.getByRole<HTMLButtonElement>('switch', { name: 'Port Backup' });

test.each([
  [[SN], false],
  [[SN, 'OTHER'], true],
])('the backup of a screen on %o says that it is only for one device: %s', (snList, isSaid) => {
  openScreen(snList);
  expect(screen.queryByText(/^This screen spans several devices/) !== null).toBe(isSaid);
});

test('a backup that is refused is shown as it was', async () => {
  const { refusals, sent } = openScreen();
  refusals.add('PUT vexhub/screen/netport-backup');
  await act(async () => fireEvent.click(getSwitch()));
  // One request in the list shows that a refusal is not answered by a repetition. The switch has
  // gone back to the stored value.
  expect([sent, getSwitch().getAttribute('aria-checked')]).toEqual([['PUT vexhub/screen/netport-backup'], 'false']);
});

test.each([
  ['another console has chosen a verification since', NetportBackupVerify.backup, 1],
  ['a report tells that it was made', NetportBackupVerify.off, 0],
])('a backup whose answer is lost is not sent again once %s', async (_, verify, toastCount) => {
  const { sent, carryOut } = openScreen();
  const tell = vi.spyOn(toast, 'error');
  carry.out = (name, options) => {
    if (!name.startsWith('PUT')) return carryOut(name, options as never);
    sent.push(name);
    const netportBackup = { enableType: OnOff.on, verify };
    // The store changes before the failure is returned, so the stored backup no longer equals the
    // one from before the click. That is what stops a repetition.
    changeSection('screens', (old) => old.map((one) => ({ ...one, netportBackup })));
    return { code: ReplyCode.failure, message: 'no answer', data: '' };
  };
  await act(async () => fireEvent.click(getSwitch()));
  // With verify off, the store holds just what was sent, so the lost answer is no failure and no
  // toast appears. With verify backup it differs from what was sent, and one toast appears.
  expect([sent, tell.mock.calls.length]).toEqual([['PUT vexhub/screen/netport-backup'], toastCount]);
  expect(getSwitch().getAttribute('aria-checked')).toBe('true');
});

test('the pairs of ports are asked for again when there was no answer', async () => {
  vi.useFakeTimers();
  const { refusals } = openScreen();
  refusals.add('GET vexhub/screen/topology');
  // Starts the reading over before the answer to the first one is handled. The cleanup of the
  // effect drops that answer, so only the refused reading counts.
  act(() => useSwitcherStore.setState({ readingCount: 1 }));
  await act(() => vi.advanceTimersByTimeAsync(100));
  // Unknown pairs do not disable the switch. Only a reading that found none does.
  expect(getSwitch().disabled).toBe(false);
  // Lets the repeated reading succeed once the timers move on.
  refusals.clear();
  await act(() => vi.advanceTimersByTimeAsync(1000));
  // No port of this device stands by for another one.
  expect(getSwitch().disabled).toBe(true);
});

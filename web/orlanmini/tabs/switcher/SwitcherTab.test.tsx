// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { ConfigManage } from '../../../veskos/foundation/config/runtimeConfig';
import { DeviceOnlineState, ModelId } from '../../../veskos/foundation/enums/device';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { DeviceBusinessState } from '../../model/enums';
import { DeskTabs } from '../../page/DeskTabs';
import { type BaseDevice, type SmallDesk, useMiniPageStore } from '../../stores/miniPageStore';
import { SwitcherTab } from './SwitcherTab';

/**
 * Vitest moves `vi.mock` above the imports, so the function that its factory uses must be hoisted
 * too.
 */
const { request } = vi.hoisted(() => ({ request: vi.fn(async () => ({ code: 0, message: '', data: undefined })) }));
vi.mock('../../client/request', () => ({ request }));

/**
 * The cast lets a desk with just these two fields pass.
 */
const DESK = { sn: 'DESK', deviceName: 'Desk' } as SmallDesk;
const switcher = (sn: string, modelId = ModelId.Fyrn3): BaseDevice => ({ sn, modelId, deviceName: sn, ip: '10.1.2.3' });
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
/**
 * Writes the binding straight into the store. `act` lets a tab that is already rendered show it
 * before the next step.
 */
const bind = (uuid: string) => act(() => useMiniPageStore.getState().setBinding(DESK.sn, { uuid, deviceSn: 'Main' }));

// The store outlives a test, so the console and the devices are set anew. The bindings are not,
// and each test calls `bind` itself.
beforeEach(() => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  // Makes HERE the id of this computer, so that a binding to ELSEWHERE belongs to another one.
  vi.spyOn(ConfigManage.getInstance(), 'getPCUUID').mockReturnValue('HERE');
  useMiniPageStore.setState({ console: 'there', deviceBaseList: [switcher('Main'), switcher('Spare')] });
  // This forgets the calls but keeps the reply, also one that a test has set.
  request.mockClear();
});
afterEach(cleanup);

// The question is opened while the desk is bound elsewhere, and answered after the binding has
// changed to HERE. The request must then carry HERE, which keeps the desk bound to this computer.
test('a desk that has come to this computer meanwhile is not let go by the answer to take it over', async () => {
  bind('ELSEWHERE');
  render(<SwitcherTab desk={DESK} obstacle={undefined} />);
  press('Bind to this computer');
  bind('HERE');
  press('OK');
  // The poll returns the mock itself, so each attempt looks at the calls made up to then.
  await expect.poll(() => request).toHaveBeenCalled();
  expect(request.mock.lastCall).toMatchObject([expect.anything(), { body: { uuid: 'HERE' } }]);
});

test('an LED sender, which no small desk can work, is not offered', async () => {
  bind('HERE');
  // The arrow function hands on the serial number alone. Given to `map` directly, `switcher` would
  // take the index as its `modelId`.
  useMiniPageStore.setState({
    deviceBaseList: ['Main', 'Spare'].map((sn) => switcher(sn)).concat(switcher('Wall', ModelId.Zarn1)),
  });
  render(<SwitcherTab desk={DESK} obstacle={undefined} />);
  // The list of the antd select opens on mouse down, not on click.
  fireEvent.mouseDown(screen.getByRole('combobox'));
  // Waiting for Spare proves that the list is open. Otherwise the absence of Wall would mean
  // nothing.
  await screen.findByText('Spare (10.1.2.3)');
  expect(screen.queryByText('Wall (10.1.2.3)')).toBeNull();
});

test('a chosen switcher that has gone cannot be applied', async () => {
  bind('HERE');
  render(<SwitcherTab desk={DESK} obstacle={undefined} />);
  fireEvent.mouseDown(screen.getByRole('combobox'));
  fireEvent.click(await screen.findByText('Spare (10.1.2.3)'));
  const apply = screen.getByRole('button', { name: 'Apply' });
  // Apply must be enabled first, so that the disabled state below can only come from the loss of
  // Spare.
  expect(apply).toHaveProperty('disabled', false);
  // Spare is no longer among the switchers, so `choice` becomes undefined and counts as unchanged.
  act(() => useMiniPageStore.setState({ deviceBaseList: [switcher('Main')] }));
  expect(apply).toHaveProperty('disabled', true);
});

test('a chosen switcher waits for its Apply button while another tab is shown', async () => {
  bind('HERE');
  useMiniPageStore.setState({ service: 'connected' });
  // The other tabs have nothing to read.
  request.mockResolvedValue({ code: 1, message: '', data: undefined });
  const state = { online: DeviceOnlineState.online, status: DeviceBusinessState.businessFree };
  render(<DeskTabs desk={{ ...DESK, ...state } as object as SmallDesk} />);
  const open = (name: string) => fireEvent.click(screen.getByRole('tab', { name }));
  open('Select switcher');
  fireEvent.mouseDown(await screen.findByRole('combobox'));
  fireEvent.click(await screen.findByText('Spare (10.1.2.3)'));
  open('Maintenance');
  // The tab must really be out of sight before it is opened again.
  await expect.poll(() => screen.queryByRole('button', { name: 'Apply' })).toBeNull();
  open('Select switcher');
  // Enabled means that Spare is still chosen. Without a choice the button would be disabled.
  expect(await screen.findByRole('button', { name: 'Apply' })).toHaveProperty('disabled', false);
});

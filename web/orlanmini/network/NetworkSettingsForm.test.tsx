// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../kit/config/kitSettings';
import { AutoDnsMode, DhcpMode } from '../../veskos/foundation/enums/ports';
import { PAGE_MESSAGES_EN_US } from '../messages/dictionaries';
import { NetworkSettingsController } from './NetworkSettingsController';
import { NetworkSettingsForm, type NetworkSettingsFormProps } from './NetworkSettingsForm';
import { DEFAULT_DNS_PAIR, type NetworkSettings } from './networkRules';

const RECORD: NetworkSettings = {
  dhcp: DhcpMode.static,
  ip: '10.1.2.3',
  netmask: '255.255.255.0',
  gateway: '10.1.2.1',
  autoDNS: AutoDnsMode.no,
  dns: ['9.9.9.9', ''],
  interfaceId: 7,
};

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

/**
 * Draws the form with RECORD and the extended callback mode, unless the props say otherwise. The
 * handleSave it returns is its own mock, which stays uncalled when a test passes another one.
 */
function showForm(props: Partial<NetworkSettingsFormProps> = {}) {
  const controller = new NetworkSettingsController();
  const handleSave = vi.fn();
  const all = { netWorkData: RECORD, callbackMode: 'extended', controller, handleSave, ...props } as const;
  const { rerender } = render(<NetworkSettingsForm {...all} />);
  const inputs = (label: string) => [...screen.getByRole('group', { name: label }).querySelectorAll('input')];
  return {
    controller,
    handleSave,
    inputs,
    // Fills one box for each part between the dots. An empty part empties its box, so '...' clears
    // a whole address and '192.168..1' only the third number.
    type(label: string, address: string) {
      for (const [at, value] of address.split('.').entries()) {
        fireEvent.change(inputs(label)[at] ?? expect.unreachable(), { target: { value } });
      }
    },
    choose(label: string, option: string) {
      fireEvent.mouseDown(screen.getByRole('combobox', { name: label }));
      fireEvent.click(screen.getAllByTitle(option)[0] ?? expect.unreachable());
    },
    apply: () => fireEvent.click(screen.getByRole('button', { name: 'Apply' })),
    canApply: () => !screen.getByRole<HTMLButtonElement>('button', { name: 'Apply' }).disabled,
    readErrors: () => screen.queryAllByRole('alert').map(({ textContent }) => textContent),
    load: (netWorkData: NetworkSettings) => rerender(<NetworkSettingsForm {...all} netWorkData={netWorkData} />),
    disable: () => rerender(<NetworkSettingsForm {...all} disabled />),
  };
}

const DEVICE = { applyRulesMode: 'deviceInfo', isStream: false } as const;

test('a device without a gateway gets that of its network, and new settings start the form anew', () => {
  const form = showForm(DEVICE);
  expect(form.canApply()).toBe(false);
  form.type('Gateway', '...');
  form.apply();
  const saved = { ...RECORD, gateway: '10.1.2.1' };
  expect(form.handleSave).toHaveBeenCalledExactlyOnceWith(saved, expect.anything());
  expect(form.controller.getFormData()?.gateway).toBe('10.1.2.1');
  expect(form.canApply()).toBe(true);
  form.load({ ...RECORD });
  expect(form.canApply()).toBe(true);
  form.load({ ...RECORD, ip: '10.1.2.4' });
  expect([form.canApply(), form.controller.getFormData()?.ip]).toEqual([false, '10.1.2.4']);
});

test('everything that is wrong is marked at once, until it is typed anew', () => {
  const form = showForm(DEVICE);
  act(() => void form.controller.setFromData({ ip: '224.1.1.10', netmask: '255.0.255.0', gateway: '10.1' }));
  expect(form.canApply()).toBe(false);
  form.type('Alternate DNS', '9.9.9.9');
  form.apply();
  expect(form.handleSave).not.toHaveBeenCalled();
  expect(form.readErrors()).toEqual([
    'Incorrect IP address',
    'The subnet mask is incorrect.',
    'The gateway is incorrect.',
    expect.stringContaining('The alternate DNS server cannot be the same'),
  ]);
  form.type('IP Address', '10.1.2.9');
  expect(form.readErrors()).not.toContain('Incorrect IP address');
});

// The first gateway differs in the third number, so its field is marked. The second shares three
// numbers, but the mask parts .10 from .100, so the old addresses come back. The last row shows
// that zeros in front are dropped before the checks.
test.for([
  ['192.168.0.10', '255.255.255.0', '192.168.1.1', 'The gateway is incorrect.'],
  ['192.168.0.10', '255.255.255.192', '192.168.0.100', 'restored'],
  ['192.168.0.10', '255.255.0.0', '192.168.0.1', 'saved'],
  ['192.168.0.010', '255.255.0.0', '192.168.000.1', 'saved'],
] as const)('by the older rules %s with %s and %s is %s', ([ip, netmask, gateway, outcome]) => {
  const saved: NetworkSettings[] = [];
  const form = showForm({ callbackMode: 'legacy', handleSave: (values) => saved.push(values) });
  const { controller } = form;
  act(() => {
    controller.setFromData({ ip, netmask, gateway });
    // Needed since setFromData does not count as an edit, and applying an unedited form does
    // nothing.
    controller.setIsEdit(true);
  });
  form.apply();
  if (outcome === 'saved') {
    expect(saved).toEqual([{ ...RECORD, ip: '192.168.0.10', netmask, gateway: '192.168.0.1' }]);
  } else {
    expect(saved).toEqual([]);
    if (outcome === 'restored') expect(controller.getFormData()).toEqual(RECORD);
    else expect(form.readErrors()).toEqual([outcome]);
  }
});

test('by the older rules the owner decides about an address that was left half-typed', () => {
  const form = showForm();
  form.type('IP Address', '192.168..1');
  form.apply();
  const [values, options] = form.handleSave.mock.calls[0] ?? expect.unreachable();
  // The owner gets the address unchecked and unmarked. Only emptyValidClose, called below, puts 0
  // in the gap.
  expect([values.ip, options.isEmptyValid, form.readErrors()]).toEqual(['192.168..1', true, []]);
  act(() => options.emptyValidClose());
  expect(form.controller.getFormData()).toMatchObject({ ip: '192.168.0.1', gateway: '10.1.2.1' });
});

test('with DHCP no addresses are handed over, and going back to a fixed one names the DNS servers again', () => {
  const form = showForm(DEVICE);
  form.choose('Network Mode', 'DHCP');
  // DNS Mode is locked while the address is fixed, so DHCP has to be chosen first.
  form.choose('DNS Mode', 'Auto');
  expect(screen.getAllByText('--')).toHaveLength(2);
  form.apply();
  const leased = { dhcp: DhcpMode.dynamic, ip: '', netmask: '', gateway: '', autoDNS: AutoDnsMode.yes, dns: ['', ''] };
  expect(form.handleSave).toHaveBeenCalledExactlyOnceWith({ ...leased, interfaceId: 7 }, expect.anything());
  // The addresses were emptied only in the saved copy, so the fields still hold those of RECORD.
  // The DNS servers were lost, and leaving DHCP puts the default pair there.
  form.choose('Network Mode', 'Manual');
  expect(form.controller.getFormData()).toEqual({ ...RECORD, dns: DEFAULT_DNS_PAIR });
});

test('Tab leads from address to address, and past the last one to the buttons', () => {
  const form = showForm();
  const labels = ['IP Address', 'Subnet Mask', 'Gateway', 'Preferred DNS', 'Alternate DNS'];
  const pressTab = (label: string) => fireEvent.keyDown(form.inputs(label)[3] ?? expect.unreachable(), { key: 'Tab' });
  for (const [at, label] of labels.slice(0, -1).entries()) {
    pressTab(label);
    expect(document.activeElement).toBe(form.inputs(labels[at + 1] ?? '')[0]);
  }
  // fireEvent gives false when a handler has prevented the default action, so true means that the
  // browser moves the focus itself.
  expect(pressTab('Alternate DNS'), 'left to the browser').toBe(true);
});

test('a reset waits for the operator and for its owner, and one that fails changes nothing', async () => {
  const handleReset = vi.fn(async (_id, _set) => {});
  handleReset.mockRejectedValueOnce(new Error('refused'));
  const form = showForm({ callbackMode: 'legacy', handleReset });
  form.type('IP Address', '10.1.2.9');
  // In the first round the owner refuses and the edit stays; in the second the reset succeeds and
  // Apply shuts. The call count before each agreement, 0 and then 1, shows that opening the
  // question calls nobody.
  for (const canApply of [true, false]) {
    fireEvent.click(screen.getByRole('button', { name: 'Reset' }));
    expect(handleReset).toHaveBeenCalledTimes(canApply ? 0 : 1);
    const buttons = await screen.findAllByRole('button', { name: 'OK' });
    await act(async () => void fireEvent.click(buttons.at(-1) ?? expect.unreachable()));
    expect(form.canApply()).toBe(canApply);
  }
});

test('a reset cannot be agreed to once the form is disabled', async () => {
  const handleReset = vi.fn(async (_id, _set) => {});
  const form = showForm({ callbackMode: 'legacy', handleReset });
  fireEvent.click(screen.getByRole('button', { name: 'Reset' }));
  const agree = await screen.findByRole('button', { name: 'OK' });
  // The question is already open when the lock comes, so its OK button has to follow the lock too.
  form.disable();
  await act(async () => void fireEvent.click(agree));
  expect(handleReset).not.toHaveBeenCalled();
});

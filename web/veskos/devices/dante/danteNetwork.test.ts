import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { findDantePorts } from '../../device/connectors/dantePorts';
import { deviceManager } from '../../device/core/DeviceManager';
import { DYNAMIC_NETWORK_DEFAULT, OPT_NETWORK_DEFAULTS } from '../../device/network/portNetwork';
import { DanteMode } from '../../foundation/enums/audio';
import { DeviceTreeClickEvent } from '../../foundation/enums/interface';
import { DhcpMode, PortRole } from '../../foundation/enums/ports';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { nameLineConnector } from '../attributes/AudioInterfaceInfo';
import { chooseConnector } from '../attributes/chooseConnector';
import { lastDeviceClickAtom } from '../attributes/deviceClick';
import {
  type DanteSettings,
  findPortFlaws,
  hasDanteChanged,
  hasRedundancyConflict,
  isDanteAtDefaults,
  listPortsInUse,
  needsDanteUpdate,
  resetDante,
  toAddressPayload,
  writeDante,
} from './danteNetwork';

const [A, B] = ['SIM30006A', 'SIM30006B'];
const { main, backup } = PortRole;
const DEFAULTS = OPT_NETWORK_DEFAULTS;
const FACTORY: DanteSettings = { mode: DanteMode.switch, ports: DEFAULTS };
const REDUNDANT: DanteSettings = { ...FACTORY, mode: DanteMode.redundancy };

test('the second port counts in redundant mode alone, and must then have an address of its own', () => {
  const same = {
    ...REDUNDANT,
    ports: { [main]: DEFAULTS[main], [backup]: { ...DEFAULTS[main], ip: ' 192.168.50.3' } },
  };
  expect([FACTORY, REDUNDANT].map((settings) => listPortsInUse(settings).length)).toEqual([1, 2]);
  const dynamic = { ...same, ports: { ...same.ports, [backup]: DYNAMIC_NETWORK_DEFAULT } };
  const conflicts = [same, { ...same, mode: DanteMode.switch }, dynamic, REDUNDANT].map(hasRedundancyConflict);
  expect(conflicts).toEqual([true, false, false, false]);

  const spaced = { ...FACTORY, ports: { ...FACTORY.ports, [main]: { ...DEFAULTS[main], ip: ' 192.168.50.3 ' } } };
  expect([hasDanteChanged(FACTORY, spaced), hasDanteChanged(FACTORY, REDUNDANT)]).toEqual([false, true]);
  expect([spaced, REDUNDANT, dynamic].map(isDanteAtDefaults)).toEqual([true, false, false]);
  expect(resetDante({ mode: DanteMode.redundancy, ports: { [main]: DYNAMIC_NETWORK_DEFAULT } })).toEqual({
    mode: DanteMode.switch,
    ports: { [main]: DEFAULTS[main] },
  });
  expect(toAddressPayload(301, { ...DEFAULTS[main], dhcp: DhcpMode.dynamic })).toEqual({
    interfaceId: 301,
    dhcp: 1,
    ip: '',
    netmask: '',
    gateway: '',
  });
});

test('a port without a gateway gets the first address of its network', () => {
  const network = { ...DEFAULTS[main], gateway: '' };
  expect([findPortFlaws(network), toAddressPayload(301, network).gateway]).toEqual([{}, '192.168.50.1']);
});

test('the first port is written first, and its refusal keeps the second and the mode as they were', async () => {
  const { device, expectNoToast } = await startPage();
  const ports = [301, 302].map((interfaceId, role: PortRole) => ({ interfaceId, role }));
  const addressOf = (id: number) => device(A).interfaceList.find(({ interfaceId }) => interfaceId === id)?.netInfo?.ip;
  const taken = device(B).interfaceList.find(({ interfaceId }) => interfaceId === 301)?.netInfo?.ip ?? '';
  const before = addressOf(302);
  const occupied: PortRole[] = [];
  const write = (wanted: DanteSettings, stored = FACTORY) =>
    writeDante(A, ports, { stored, wanted, roles: [main, backup] }, (role) => occupied.push(role));
  const wanted = { ...REDUNDANT, ports: { ...REDUNDANT.ports, [main]: { ...DEFAULTS[main], ip: taken } } };
  expect(await write(wanted)).toMatchObject({ code: ReplyCode.badParameter });
  expect([occupied, addressOf(302)]).toEqual([[main], before]);
  // Reads the device again, as no report tells of the mode.
  const readMode = () => deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.danteInfo)?.danteMode;
  expect(readMode()).toBe(DanteMode.switch);
  expect(await write(REDUNDANT)).toBeUndefined();
  expect(readMode()).toBe(DanteMode.redundancy);
  expect([301, 302].map(addressOf)).toEqual(['192.168.50.3', '192.168.50.4']);
  const other = { ...DEFAULTS[backup], ip: '192.168.50.9' };
  expect(await write({ ...FACTORY, ports: { ...DEFAULTS, [backup]: other } }, REDUNDANT)).toBeUndefined();
  expect([addressOf(302), readMode()]).toEqual([other.ip, DanteMode.switch]);
  expectNoToast();
});

test('the page knows the addresses that the ports have taken, also when the device reports nothing', async () => {
  const { service, device } = await startPage();
  service.faults.add({ kind: 'disorder', seed: 1, maxDelayMs: 0, twicePercent: 0, lostPercent: 100 });
  const wanted = { ...FACTORY, ports: { [main]: { ...DEFAULTS[main], ip: '192.168.50.77' } } };
  const ports = [{ interfaceId: 301, role: main }];
  expect(await writeDante(A, ports, { stored: FACTORY, wanted, roles: [main] }, () => {})).toBeUndefined();
  expect(device(A).interfaceList.find(({ interfaceId }) => interfaceId === 301)?.netInfo?.ip).toBe('192.168.50.77');
  expect(findDantePorts(A)?.main.netInfo?.ip).toBe('192.168.50.77');
});

async function startPage() {
  const page = await startLiveConsole();
  return { ...page, expectNoToast: () => expect(page.toasts).toEqual([]) };
}

test('a Dante port opens the settings of its module, and a copy those of the port that it repeats', async () => {
  const { service, toasts } = await startPage();
  const click = (interfaceId: number) =>
    chooseConnector(A, { type: DeviceTreeClickEvent.clickInterface, payload: { interfaceId } });
  const opened = () => [lastDeviceClickAtom.get()?.type, lastDeviceClickAtom.get()?.payload.interfaceId];
  click(311);
  expect(opened()).toEqual([DeviceTreeClickEvent.clickAudioSetting, 311]);
  service.faults.add({ kind: 'refusal', endpoint: 'GET node/dante', code: ReplyCode.badParameter, times: 1 });
  click(302);
  await expect.poll(() => toasts.length).toBe(1);
  expect(opened()).toEqual([DeviceTreeClickEvent.clickAudioSetting, 311]);
  click(302);
  await expect.poll(opened).toEqual([DeviceTreeClickEvent.clickDanteSetting, 301]);
  // The port that was clicked last is the one that opens.
  for (const sn of [A, 'SIM30006B']) {
    chooseConnector(sn, { type: DeviceTreeClickEvent.clickInterface, payload: { interfaceId: 301 } });
  }
  await expect.poll(() => lastDeviceClickAtom.get()?.payload.sn).toBe('SIM30006B');
  expect(findDantePorts(A)).toMatchObject({ main: { interfaceId: 301 }, backDanteInfo: { interfaceId: 302 } });

  const versions = ['1.3.9', '1.4', '1.4.0', '1.10.1', ''];
  expect(versions.map((danteVersion) => needsDanteUpdate(A, { danteVersion }))).toEqual([
    true,
    false,
    false,
    false,
    false,
  ]);
});

test.for([
  [0, undefined],
  [16, 'Line In 1'],
  [17, 'Line In 2'],
  [19, 'Line Out 2'],
] as const)('connector %d is called %s', ([connectorId, name]) => {
  expect(nameLineConnector({ interfaceIdObj: { slotId: 100, connectorId } })).toBe(name);
});

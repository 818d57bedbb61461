/*
 * Checks the draft of the two network ports as a chain of pure functions, without a service. Each
 * test opens a draft in which the current and the known settings are the same, changes it, and
 * looks at what counts as edited or what would be sent. Most expectations come in two kinds, as
 * independent ports have addresses of their own while a backup pair shares those of port one.
 */
import { expect, test } from 'vitest';
import { NetworkPortMode } from '../../../foundation/enums/consoleSettings';
import { DhcpMode } from '../../../foundation/enums/ports';
import type { EthernetSettings } from '../../../foundation/types/consoleSettings';
import {
  chooseDhcp,
  discardEdits,
  followService,
  hasEdits,
  isAddressRepeated,
  isEdited,
  type NetworkDraft,
  toApplication,
  toApplied,
  toFactoryAddresses,
  toPortMode,
  typeAddress,
} from './networkDraft';

const { backup, independent } = NetworkPortMode;
const { static: fixed, dynamic } = DhcpMode;

const portAt = (ip: string, index: number, dhcp = fixed) => ({
  index,
  ip,
  dhcp,
  netmask: ip && '255.255.255.0',
  gateway: ip.replace(/\d+$/, '1'),
});
const settings = (one: string, two: string, mode = independent): EthernetSettings => ({
  mode,
  infos: [portAt(one, 0), portAt(two, 1)],
});
const open = (known = settings('10.0.0.5', '10.0.1.5')): NetworkDraft => followService(undefined, known);
const readIps = ({ current }: NetworkDraft) => current.infos.map(({ ip }) => ip);

test('typing makes an edit of it, and typing it back makes none', () => {
  const typed = typeAddress(open(), 1, { ip: '10.0.1.6' });
  expect([isEdited(typed, 0), isEdited(typed, 1)]).toEqual([false, true]);
  expect(hasEdits(typeAddress(typed, 1, { ip: '10.0.1.5' }))).toBe(false);
  expect(hasEdits(discardEdits(typed, 1))).toBe(false);
  expect(readIps(typeAddress(open(settings('10.0.0.5', '10.0.0.5', backup)), 0, { ip: '10.0.0.6' }))).toEqual([
    '10.0.0.6',
    '10.0.0.6',
  ]);
});

// The ports are typed in while independent, and the mode in the row is the one the service reports
// afterwards. When that is backup, only an edit of port one survives, and it goes to both entries.
// An edit of port two is dropped, as the second port of a pair has no addresses of its own.
test.for([
  ['nothing', [], independent, ['10.9.0.1', '10.9.1.1']],
  ['port one', [0], independent, ['10.0.0.7', '10.9.1.1']],
  ['port two', [1], independent, ['10.9.0.1', '10.0.0.7']],
  ['both ports', [0, 1], independent, ['10.0.0.7', '10.0.0.7']],
  ['port one', [0], backup, ['10.0.0.7', '10.0.0.7']],
  ['port two', [1], backup, ['10.9.0.1', '10.9.1.1']],
] as const)('a change from outside leaves %s alone that is edited (%#)', ([, edited, mode, ips]) => {
  const draft = edited.reduce<NetworkDraft>((before, port) => typeAddress(before, port, { ip: '10.0.0.7' }), open());
  const next = followService(draft, settings('10.9.0.1', '10.9.1.1', mode));
  expect([readIps(next), next.current.mode]).toEqual([ips, mode]);
});

// The repetition counts only between two static, independent ports. It ends once port one turns to
// DHCP, and a backup pair has the same address twice by design.
test('two ports with one address are still edited, and cannot be applied', () => {
  const draft = typeAddress(open(), 1, { ip: '10.0.0.5' });
  expect([isAddressRepeated(draft), hasEdits(draft)]).toEqual([true, true]);
  expect(isAddressRepeated(chooseDhcp(draft, 0, dynamic))).toBe(false);
  expect(isAddressRepeated(open(settings('10.0.0.5', '10.0.0.5', backup)))).toBe(false);
});

test('a new mode starts from the addresses that the service has', () => {
  const draft = typeAddress(open(), 0, { ip: '10.0.0.9' });
  expect(toPortMode(draft, backup)).toEqual(settings('10.0.0.5', '10.0.0.5', backup));
  const [one, two] = toPortMode(open(settings('10.0.0.5', '10.0.0.5', backup)), independent).infos;
  expect([one?.dhcp, two?.dhcp]).toEqual([fixed, dynamic]);
});

test.for([
  [{}, { ports: 0, settings: { infos: [{ gateway: '10.0.0.1' }, {}] } }],
  [
    { ip: '192.168.1.57', gateway: '' },
    { ports: 0, settings: { infos: [{ gateway: '192.168.1.1' }, {}] } },
  ],
  [{ ip: '10.0.0.' }, { flaws: { ip: 'device-info-network-errorMsg4' } }],
  [{ gateway: '10.7.0.1' }, 'apart'],
  [{ netmask: '' }, { flaws: { netmask: 'device-info-network-errorMsg2' } }],
] as const)('port one with %o is applied as %o', ([part, application]) => {
  const found = toApplication(typeAddress(open(), 0, part), 0);
  // A plain string is compared by itself, because toMatchObject takes only objects.
  if (typeof application === 'string') expect(found).toBe(application);
  else expect(found).toMatchObject(application);
});

// The settings still hold both ports, and the number says which of them is meant. For a pair that
// is 255, whichever port was asked for.
test('a port on DHCP is applied without addresses, and a pair as a whole', () => {
  const draft = chooseDhcp(open(), 1, dynamic);
  expect(toApplication(draft, 1)).toMatchObject({ ports: 1, settings: { infos: [{ ip: '10.0.0.5' }, { ip: '' }] } });
  const pair = chooseDhcp(open(settings('10.0.0.5', '10.0.0.5', backup)), 0, dynamic);
  expect(toApplication(pair, 0)).toMatchObject({ ports: 255, settings: { infos: [{ ip: '' }, { ip: '' }] } });
});

// The single entry says index 0 although port two was applied. The number of the applied port
// decides, so the entry lands in the second place and gets index 1. A reply with two entries is
// taken whole.
test('a reply about one port leaves the other as it was', () => {
  const { known } = open();
  const reply = { mode: independent, infos: [portAt('10.0.1.9', 0)] };
  expect(toApplied(reply, known, 1)).toEqual(settings('10.0.0.5', '10.0.1.9'));
  expect(toApplied(settings('10.0.0.6', '10.0.1.6'), known, 1)).toEqual(settings('10.0.0.6', '10.0.1.6'));
});

// Without a factory address, port two falls back to its known one and not to the half typed
// 10.0.1. in the field. A pair takes the first factory address for both entries, which keep their
// own index.
test('without factory addresses a single port keeps its own, and a pair cannot be reset', () => {
  const factory = [portAt('192.168.0.10', 0), portAt('192.168.1.10', 1)];
  expect(toFactoryAddresses(open(), 1, factory)).toMatchObject({ ports: 1, settings: { infos: [{}, factory[1]] } });
  const typed = typeAddress(open(), 1, { ip: '10.0.1.' });
  expect(toFactoryAddresses(typed, 1, [])?.settings).toEqual(open().known);
  const pair = open(settings('10.0.0.5', '10.0.0.5', backup));
  expect(toFactoryAddresses(pair, 0, factory)?.settings.infos[1]).toMatchObject({ ip: '192.168.0.10', index: 1 });
  expect(toFactoryAddresses(pair, 0, [])).toBeUndefined();
});

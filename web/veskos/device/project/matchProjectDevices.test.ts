import { expect, test } from 'vitest';
import { isSubcardSetMatched, matchProjectDevices, type ProjectFileDevice } from './matchProjectDevices';

const device = (sn: string, deviceName: string, ip: string, more: Partial<ProjectFileDevice> = {}) => ({
  sn,
  deviceName,
  ip,
  ...more,
});
const ONLINE = [device('A', 'Left', '1'), device('B', 'Left', '2'), device('C', 'Right', '3')];

const match = (devices: ProjectFileDevice[], isCompatible = () => true) =>
  matchProjectDevices(devices, ONLINE, isCompatible).map(({ matchDevice }) => matchDevice?.sn);

test.for([
  ['the stored choice before name and address', [device('X', 'Left', '1', { matchDevice: { sn: 'C' } })], ['C']],
  ['the same device before one of the same name', [device('B', 'Right', '3')], ['B']],
  ['name and address before the name', [device('X', 'Left', '2')], ['B']],
  ['the name before the address', [device('X', 'Right', '1')], ['C']],
  ['the address at last', [device('X', 'Other', '3')], ['C']],
  [
    'each device only once',
    [device('X', 'Left', '9'), device('Y', 'Left', '9'), device('Z', 'Left', '9')],
    ['A', 'B', undefined],
  ],
  ['no device that a later row is sure of', [device('X', 'Left', '9'), device('A', 'Left', '1')], ['B', 'A']],
] as const)('a device of a project file gets %s', ([, devices, expected]) => {
  expect(match([...devices])).toEqual(expected);
});

test('an unfit device is never proposed, and the file says what can be taken over', () => {
  expect(match([device('A', 'Left', '1')], () => false)).toEqual([undefined]);
  const rows = matchProjectDevices(
    [device('X', 'x', '0', { fileType: [2] }), device('Y', 'y', '0', { fileType: [1, 2], deviceParam: 0 })],
    [],
    () => true,
  );
  expect(rows).toMatchObject([
    { rowSpan: 1, deviceParam: 1, resourceFile: undefined },
    { deviceParam: 0, resourceFile: 1 },
  ]);
});

test('the project must know every card of the online device', () => {
  const [first, second] = [1, 2].map((slotId) => ({ slotId, modelId: 30976 }));
  const cards = { subcards: [first, second], virtualDeviceSubcards: [first] } as Pick<ProjectFileDevice, 'subcards'>;
  const online = { nodeVersion: { parts: [{ slotId: 2, modelId: 30976 }] } };
  expect([isSubcardSetMatched(cards, online, false), isSubcardSetMatched(cards, online, true)]).toEqual([true, false]);
});

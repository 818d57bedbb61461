/*
 * Works out and checks cascades of made-up devices, whose addresses come from their sn, so A has
 * ip-A. The first test varies who is online, listed or locked; the second checks relations written
 * by hand.
 */
import { expect, test } from 'vitest';
import { PtpStatus } from '../../foundation/enums/synchronisation';
import { checkLinkRelations, computeLinkRelations, type LinkedDevice } from './linkRelations';

const { closed, locked } = PtpStatus;
const device = (sn: string, online?: boolean | number): LinkedDevice => ({ sn, ip: `ip-${sn}`, online });
const status = (sn: string, previous: string[] = [], ptpStatus = closed) => ({
  sn,
  ptpStatus,
  previousDeviceIps: previous.map((one) => `ip-${one}`),
});

test.for([
  ['a locked device after it', [device('A', 1), device('B', true)], locked, ['ip-B'], 1],
  ['one that is not locked', [device('A'), device('B')], closed, ['ip-B'], 0],
  ['itself offline', [device('A', 0), device('B')], locked, [], 0],
  ['an offline device after it', [device('A'), device('B', false)], locked, [], 0],
  ['an unknown device after it', [device('A')], locked, [], 0],
] as const)('link-out with %s', ([, devices, ptpStatus, nextDeviceIps, linkOutStatus]) => {
  // B names A twice, yet ip-B may appear only once in A's list.
  const reported = [status('A'), status('B', ['A', 'A'], ptpStatus)];
  expect(computeLinkRelations(reported, devices)).toEqual([
    { ...reported[0], nextDeviceIps, linkOutStatus },
    { ...reported[1], nextDeviceIps: [], linkOutStatus: 0 },
  ]);
  expect(reported[0]).not.toHaveProperty('nextDeviceIps');
});

test('what does not fit the list of devices is named', () => {
  const relation = (sn: string, previous: string[], next: string[]) => ({
    ...status(sn, previous),
    nextDeviceIps: next.map((one) => `ip-${one}`),
    linkOutStatus: 0,
  });
  // The unknown ip-X is an error and makes the result invalid. B does not name ip-A in return and
  // ip-Y is unknown, which only gives warnings, in the order of A's next devices.
  const relations = [relation('A', ['X'], ['B', 'Y']), relation('B', [], [])];
  expect(checkLinkRelations(relations, [device('A'), device('B')])).toEqual({
    isValid: false,
    errors: ['设备 A 的前级设备 IP ip-X 在设备列表中不存在'],
    warnings: ['设备连接关系不一致: A -> B', '设备 A 的下级设备 IP ip-Y 在设备列表中不存在'],
  });
});

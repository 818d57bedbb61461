import { expect, test } from 'vitest';
import * as commands from './commands';
import { ConnectorCapacity } from './deviceData';
import { isMember, memberName } from './memberName';
import { DataChangeCommandTag } from './messages';

test('no two commands share a code, or one would run the handler of the other', () => {
  const members = Object.values(commands).flatMap((family) =>
    Object.entries(family).filter(([, code]) => typeof code === 'number'),
  );
  members.push(['miniConsoleReady', DataChangeCommandTag.miniConsoleReady]);

  const nameOfCode = new Map(members.map(([name, code]) => [code, name]));
  expect(members.filter(([name, code]) => nameOfCode.get(code) !== name)).toEqual([]);
});

test.for([
  [ConnectorCapacity, 0, 'SL'],
  [ConnectorCapacity, 3, undefined],
  [ConnectorCapacity, 'SL', undefined],
  [ConnectorCapacity, 'toString', undefined],
  [DataChangeCommandTag, 596, 'miniConsoleReady'],
  [DataChangeCommandTag, '596', undefined],
] as const)('only a listed number has a member name: case %#', ([enumeration, value, name]) => {
  expect([memberName(enumeration, value), isMember(enumeration, value)]).toEqual([name, name !== undefined]);
});

import { expect, test } from 'vitest';
import { InterfaceCategory } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isMvrInterface } from './interfaceFacts';

const connector = (interfaceId: number, interfaceType = InterfaceCategory.Output) =>
  ({ interfaceId, auxiliaryInfo: { connectorInfo: { interfaceType } } }) as InterfaceRecord;

test('a connector is one of a multiviewer when it or its entry in the list says so', () => {
  const multiviewer = (id: number) => connector(id, InterfaceCategory.MVR);
  expect([[multiviewer(2)], [multiviewer(1)]].map((list) => isMvrInterface(connector(1), list))).toEqual([false, true]);
  expect(isMvrInterface(multiviewer(1), [])).toBe(true);
});

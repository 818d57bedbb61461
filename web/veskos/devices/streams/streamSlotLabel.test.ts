import { expect, test } from 'vitest';
import { InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import { getStreamSlotLabel } from './streamSlotLabel';

test.for([
  [31045, InterfaceType.SDI_12G, 8, 'Output 3-2'],
  [31045, InterfaceType.Fiber_100G, 1, 'Output 3-1-2'],
  [31040, InterfaceType.SDI_12G, 8, 'Lobby'],
] as const)(
  'the connector of card %i with type %i at place %i is called %s',
  ([subCardModelId, type, place, label]) => {
    const connectorInfo = { subCardModelId, type, interfaceType: InterfaceCategory.Output };
    const connector = { interfaceIdObj: { slotId: 2, connectorId: place }, auxiliaryInfo: { connectorInfo } };
    expect(getStreamSlotLabel({ ...connector, general: { name: 'Lobby' } } as never, undefined)).toBe(label);
  },
);

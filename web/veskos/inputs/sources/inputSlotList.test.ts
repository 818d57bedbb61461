import { expect, test } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { buildInputSlotList } from './inputSlotList';

const connector = (interfaceId: number, connectorId: number, alias = '', info: object = {}) =>
  ({
    ...{ interfaceId, logicInterfaceId: interfaceId, interfaceIdObj: { slotId: 2, connectorId } },
    auxiliaryInfo: { alias, connectorInfo: { interfaceType: 2, workMode: 0, type: 6, ...info } },
  }) as unknown as InterfaceRecord;

const CONNECTORS = [
  ...[connector(3, 9), connector(1, 0), connector(2, 7, 'Main'), connector(1, 3)],
  connector(4, 1, '', { workMode: 2 }),
  connector(5, 2, '', { interfaceType: 4 }),
];
const SLOTS = [
  {
    name: 'IN 3',
    connectors: [
      { interfaceId: 2, index: 7 },
      { interfaceId: 1, index: 0 },
    ],
  },
];

const list = (modelId: ModelId, cardModel = 30976) =>
  buildInputSlotList({ modelId, subcards: [{ modelId: cardModel, connectors: CONNECTORS }] }, SLOTS).map(
    ({ interfaceId, sourceGroupName }) => [interfaceId, sourceGroupName],
  );

test('inputs are listed under their slot, or under their own name, by the model', () => {
  expect(list(ModelId.Fyrn3)).toEqual([
    [1, 'IN 3'],
    [2, 'IN 3'],
  ]);
  expect(list(ModelId.Zarn1)).toEqual([
    [1, 'IN 3'],
    [2, 'IN 3'],
    [3, 'IN 3'],
  ]);
  // A connector without a name of its own is named after its slot on a box too.
  expect(list(ModelId.Yorv2)).toEqual([
    [3, 'IN 3'],
    [1, 'IN 3'],
    [2, 'Main'],
  ]);
  expect(list(ModelId.Zarn1, 15_728_928)).toEqual([]);
});

import { expect, test } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { buildInputSlotList } from './inputSlotList';

const connector = (interfaceId: number, connectorId: number, alias = '', info: object = {}) =>
  ({
    interfaceId,
    logicInterfaceId: interfaceId,
    interfaceIdObj: { slotId: 2, connectorId },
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

const list = (modelId: ModelId, options: object = {}, cardModel = 30976) =>
  buildInputSlotList({
    curDeviceDetails: { modelId, subcards: [{ modelId: cardModel, connectors: CONNECTORS }] },
    inputSlotData: SLOTS,
    ...options,
  }).map(({ slotName, sourceGroupName, sourceDisabled }) => [slotName, sourceGroupName, sourceDisabled]);

test('inputs are named after their slot, their connector or their place, by the model', () => {
  expect(list(ModelId.Fyrn3)).toEqual([
    ['IN 3-2', 'IN 3', undefined],
    ['Main', 'IN 3', undefined],
  ]);
  expect(list(ModelId.Zarn1, { usedInputSourceIds: [3] })).toEqual([
    ['IN 3-1', 'IN 3', false],
    ['Main', 'IN 3', false],
    ['IN 3-10', 'IN 3', true],
  ]);
  expect(list(ModelId.Yorv2, { usedInputSourceIds: [3] })[2]).toEqual(['Main', 'Main', undefined]);
  // A connector without a name of its own is named after its slot on a box too.
  expect(list(ModelId.Yorv2)[0]).toEqual(['IN 3-10', 'IN 3', undefined]);
  expect(list(ModelId.Zarn1, { interfaceType: [4] })).toEqual([['OUT 3-3', 'OUT 3', undefined]]);
  expect(list(ModelId.Zarn1, {}, 15_728_928)).toEqual([]);
  // This card counts its connectors from 7.
  expect(list(ModelId.Zarn1, {}, 30_983).at(-1)?.[0]).toBe('IN 3-3');
});

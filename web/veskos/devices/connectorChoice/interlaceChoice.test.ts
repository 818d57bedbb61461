/*
 * Checks the rules for de-interlacing on plain records, without drawing anything. Lists come from
 * buildInterlaceItems, and turn passes a list with one changed item to changeInterlaced. That
 * gives a new list and leaves the old one alone, so several edits can start from the same state.
 */
import { expect, test } from 'vitest';
import { InterfaceCategory } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { buildInterlaceItems, changeInterlaced, getConnectorSignature } from './interlaceChoice';

const { Input, MVR } = InterfaceCategory;

const connector = (interfaceId: number, enable = 0, workMode = 0, interfaceType = Input) =>
  ({
    interfaceId,
    slotId: 1,
    modelId: 31492,
    type: 13,
    state: 1,
    general: { name: '' },
    removeInterlace: { enable },
    interfaceIdObj: { slotId: 1, connectorId: interfaceId },
    auxiliaryInfo: { connectorInfo: { subCardModelId: 31492, workMode, interfaceType } },
  }) as InterfaceRecord;

const listOffered = (items: ReturnType<typeof buildInterlaceItems>) =>
  items.filter(({ hideInterlace }) => !hideInterlace).map(({ interfaceId }) => interfaceId);

test('no more signals are deinterlaced than the card can, and none of a multiviewer', () => {
  // Connector 4 has work mode 2 and is left out of the items, so the lists below hold 1, 2, 3 and
  // 5, in that order.
  const connectors = [connector(1, 1), connector(2), connector(3), connector(4, 0, 2), connector(5, 0, 0, MVR)];
  const items = buildInterlaceItems(connectors, 2);
  expect(listOffered(items)).toEqual([1, 2, 3, 5]);
  const turn = (from: typeof items, id: number, isInterlace: boolean) => {
    const item = from.find(({ interfaceId }) => interfaceId === id) ?? expect.unreachable();
    return changeInterlaced(from, { ...item, isInterlace }, 2, connectors);
  };
  const full = turn(items, 2, true);
  expect(listOffered(full)).toEqual([1, 2]);
  // With 1 and 2 on, turning on 3 makes a count of 3 against a limit of 2, so changeInterlaced
  // sets just the changed item back.
  expect(turn(full, 3, true).map(({ isInterlace }) => isInterlace)).toEqual([true, true, false, false]);
  expect(listOffered(turn(full, 1, false))).toEqual([1, 2, 3]);

  // A device may report more than its card allows.
  expect(listOffered(buildInterlaceItems([connector(1, 1), connector(2, 1), connector(3)], 1))).toEqual([1, 2]);
  const [signature, other] = [connectors, connectors.with(0, connector(1))].map(getConnectorSignature);
  expect(signature).not.toBe(other);
  // Connector 4 is not among those that work, so interlacing reported for it must leave the
  // signature as it was.
  expect(getConnectorSignature(connectors.with(3, connector(4, 1, 2)))).toBe(signature);
});

import { keepIfEqual } from '../../../common/isEqual';
import { ownedBy } from '../../api/stores/owners';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import { changeDevicesAtOnce } from '../project/followDeviceLists';
import type { Interfaces } from './changeInterfaces';
import { changeEach, changeNamed } from './listChanges';

/**
 * How long changes are collected before they enter the records of their devices. A new record makes the page rebuild
 * every list of devices, which a flickering signal must not cause each time.
 */
const RECORD_DELAY_MS = 250;

const outdatedRecords = ownedBy('device', new Set<string>());

/**
 * Repeats changes of interfaces on the cards of the device, which list the same interfaces as connectors. The section
 * of the cards changes at once, the device's record a moment later.
 */
export function changeConnectors(sn: string, changed: Interfaces): void {
  if (changed.length === 0) return;
  deviceManager.changeDeviceSection(sn, Key.subcardList, (cards) =>
    changeEach(cards, (card) => withConnectors(card, changed)),
  );
  if (outdatedRecords.size === 0) setTimeout(() => changeDevicesAtOnce(updateRecords), RECORD_DELAY_MS);
  outdatedRecords.add(sn);
}

function updateRecords(): void {
  const snList = [...outdatedRecords];
  outdatedRecords.clear();
  for (const sn of snList) {
    const subcards = [...readDeviceSubcardList(sn)];
    deviceManager.deriveSection(sn, Key.baseInfo, (old) => old && keepIfEqual(old, { ...old, subcards }));
  }
}

function withConnectors(card: SubcardRecord, changed: Interfaces): SubcardRecord {
  if (!card.connectors) return card;
  const connectors = changeNamed(card.connectors, 'interfaceId', changed, (old, { general, auxiliaryInfo, state }) => {
    const { type, workMode } = auxiliaryInfo.connectorInfo;
    return keepIfEqual(old, { ...old, general, auxiliaryInfo, state, type, workMode });
  });
  return connectors === card.connectors ? card : { ...card, connectors: [...connectors] };
}

import { keepIfEqual } from '../../../common/isEqual';
import { ownedBy } from '../../api/stores/owners';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { changeDevicesAtOnce } from '../project/followDeviceLists';
import { changeEach } from './listChanges';

/**
 * How long changes are collected before they enter the records of their devices. A new record makes the page rebuild
 * every list of devices, which a flickering signal must not cause each time.
 */
const RECORD_DELAY_MS = 250;

const outdatedRecords = ownedBy('device', new Set<string>());

/**
 * Repeats the interfaces of a device on its cards, which list them as connectors. The section of the cards changes at
 * once, the device's record a moment later.
 */
export function repeatOnCards(sn: string): void {
  const interfaces = new Map(readDeviceInterfaceList(sn).map((record) => [record.interfaceId, record]));
  const before = readDeviceSubcardList(sn);
  if (interfaces.size === 0) return;
  deviceManager.deriveSection(sn, Key.subcardList, (cards) =>
    changeEach(cards, (card) => withConnectors(card, interfaces)),
  );
  if (readDeviceSubcardList(sn) === before) return;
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

function withConnectors(card: SubcardRecord, interfaces: ReadonlyMap<number, InterfaceRecord>): SubcardRecord {
  if (!card.connectors) return card;
  const connectors = changeEach(card.connectors, (old) => {
    const record = interfaces.get(old.interfaceId);
    if (!record) return old;
    const { general, auxiliaryInfo, state } = record;
    const { type, workMode } = auxiliaryInfo.connectorInfo;
    return keepIfEqual(old, { ...old, general, auxiliaryInfo, state, type, workMode });
  });
  return connectors === card.connectors ? card : { ...card, connectors: [...connectors] };
}

/** Has the cards follow every change of the interfaces, also one that was read. Returns a function that stops this. */
export const followInterfaces = () => deviceManager.watchSection(Key.interfaceList, repeatOnCards);

/*
 * Turns changes of a device's cards and connectors into log lines by comparing snapshots. Both
 * section watches call the same `compare`, which reads all parts anew, writes a line where a
 * part's state differs from the last snapshot, and then keeps the new snapshot for the next call.
 */
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { getSlotName } from '../../../device/cards/describedCardNames';
import { deviceManager } from '../../../device/core/DeviceManager';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import { stopAll } from '../../../foundation/utils/stopAll';
import { ProductionLogType, ProductionMessageType, writeProductionLog } from '../runner/productionLog';
import { formatProductionText } from '../runner/productionText';
import { isCardOnline } from './interfaceTools';
import { describeConnector, isPluggedIn } from './testedConnectors';

/**
 * The state is held as the id of its message, so one value serves both for the comparison and for
 * the text of the line.
 */
interface PartState {
  name: string;
  stateId: MessageId;
}

/** The cards of a device and its connectors, by keys that hold while the device does. */
function readParts(sn: string): Map<string, PartState> {
  const cards = readDeviceSubcardList(sn).map(({ slotId, online }): [string, PartState] => [
    `card ${slotId}`,
    {
      name: getSlotName(slotId, readDeviceXml(sn)),
      stateId: isCardOnline({ online }) ? 'device-state-online' : 'offline',
    },
  ]);
  const connectors = readDeviceInterfaceList(sn).map((record): [string, PartState] => [
    `connector ${record.interfaceId}`,
    {
      name: describeConnector(sn, record).name,
      stateId: isPluggedIn(record) ? 'production-usb-connected' : 'production-usb-not-connected',
    },
  ]);
  // The key prefixes keep a card in slot 3 and a connector with id 3 apart in this one map.
  return new Map([...cards, ...connectors]);
}

/**
 * Writes into the device's own log what comes and goes on the device under test, also while no test looks. Gives the
 * function that ends this.
 */
export function followDeviceLog(): () => void {
  let known: { sn?: string; parts: ReadonlyMap<string, PartState> } = { parts: new Map() };
  function compare(changedSn: string): void {
    // Read again at each change, so the watches need no restart when another device is put under
    // test.
    const sn = useDeviceDataStore.getState().deviceDataModel?.sn;
    if (!sn || changedSn !== sn) return;
    const parts = readParts(sn);
    for (const [key, { name, stateId }] of parts) {
      // `before` is false after a change of device and undefined for a part not seen before. Both
      // are skipped, so the first snapshot of a device fills `known` without writing a line.
      const before = known.sn === sn && known.parts.get(key);
      if (!before || before.stateId === stateId) continue;
      writeProductionLog(`${name}: ${formatProductionText({ id: stateId })}`, {
        logType: ProductionLogType.device,
        msgType: ProductionMessageType.info,
      });
    }
    // Replaces the snapshot as a whole. A part that has left the lists is forgotten without a
    // line, and counts as new if it returns.
    known = { sn, parts };
  }
  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.subcardList, compare),
    deviceManager.watchSection(DeviceStoreKey.interfaceList, compare),
  );
}

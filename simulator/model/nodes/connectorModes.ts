/*
 * Changes how the connectors of a device work: their capacity, which output repeats another, and
 * which of a group are in use. The settings lie in the connector info of each interface record and
 * are changed in place. Capacity and copies are reported once after all changes, while choosing
 * connectors sends no report itself.
 */
import { ConnectorBackupRole, type ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { getSelectNum } from '../interfaces/cardConnectors';
import { getInterface, isOutput } from '../interfaces/lookups';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { refuse } from '../Refusal';
import { findScreenOfOutput } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { listSlotInterfaces } from './lookups';
import { releaseInputs, releaseOutputs } from './releaseInterfaces';
import type { Subcard } from './sections';

interface ConnectorCopy {
  interfaceId: number;
  copyInterfaceId: number;
  enable: OnOff;
}

/** Sets the capacity of connectors. What has used one goes, as the console has warned, unless nothing changes. */
export function setCapacity(step: Step, device: DeviceState, ids: number[], capacity: ConnectorCapacity): void {
  // Must be collected before the capacity is written, since afterwards no connector would differ.
  // Connectors that already have this capacity stay out of the list, so whatever uses them is not
  // released.
  const changed = ids
    .map((id) => getInterface(device, id))
    .filter(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.capacity !== capacity);
  for (const { auxiliaryInfo } of changed) auxiliaryInfo.connectorInfo.capacity = capacity;
  releaseInputs(step, device, changed);
  releaseOutputs(step, device, changed);
  reportInterfaces(step, device);
}

export function setConnectorCopies(step: Step, device: DeviceState, copies: ConnectorCopy[]): void {
  for (const { interfaceId, copyInterfaceId, enable } of copies) {
    const [original, copy] = [getInterface(device, interfaceId), getInterface(device, copyInterfaceId)];
    if (original === copy || !isOutput(original) || !isOutput(copy) || original.slotId !== copy.slotId) {
      refuse('only another output of the same card can be a copy');
    }
    // Only an output that no screen uses can become a copy. Turning a copy back into a main
    // connector skips this check.
    if (enable && findScreenOfOutput(device, copyInterfaceId)) refuse(`output ${copyInterfaceId} is in use`);

    const { connectorInfo } = copy.auxiliaryInfo;
    // The link is kept on the copy alone: with `interfaceId` 5 and `copyInterfaceId` 6, record 6
    // gets the copy mode and the id 5, and record 5 is left as it is.
    connectorInfo.workMode = enable ? ConnectorBackupRole.copy : ConnectorBackupRole.main;
    connectorInfo.copyInfo = enable ? { id: interfaceId } : undefined;
  }
  reportInterfaces(step, device);
}

/** Chooses the connectors of a group that work, up to the number in the description. The others keep their settings. */
export function chooseConnectors(
  device: DeviceState,
  card: Subcard,
  wishes: { interfaceId: number; workMode: ConnectorBackupRole }[],
): void {
  for (const { interfaceId, workMode } of wishes) {
    const record = getInterface(device, interfaceId);
    if (record.slotId !== card.slotId) refuse(`interface ${interfaceId} is on another card`);
    record.auxiliaryInfo.connectorInfo.workMode = workMode;
  }
  // Counted only after all wishes are applied, so swapping two connectors of a full group passes
  // in whichever order they are listed.
  const working = listSlotInterfaces(device, card.slotId)
    .filter(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.main)
    .map(({ auxiliaryInfo }) => auxiliaryInfo.group.id);
  for (const groupId of new Set(working)) {
    // Holds one group id per working connector: for [1, 1, 2] and a limit of 1, group 1 is refused
    // with 2. A group without a limit gets the length of the whole list, which its own count
    // cannot exceed.
    const selectNum = getSelectNum(card, groupId) ?? working.length;
    if (working.filter((id) => id === groupId).length > selectNum) refuse(`only ${selectNum} connectors can work`);
  }
}

import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import { SourceLinkMode } from '../../foundation/enums/source';
import { SIGNAL_PRESENT_STATES } from '../../foundation/tables/interfaceIcons';
import { CONTROL_DEVICE_MODELS } from '../../foundation/tables/modelLists';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { compareByPlace } from './compareByPlace';

export interface InputGroup {
  list: InterfaceRecord[];
}

/** How inputs are grouped: in one group for each slot, or all together. */
export type InputGrouping = 'bySlot' | 'together';

type Interfaces = readonly InterfaceRecord[];
export type InputDevice = Partial<Pick<DeviceRecord, 'sn' | 'mac' | 'type' | 'modelId' | 'deviceName'>>;

export const isLinked = ({ linkInfo }: Partial<Pick<InterfaceRecord, 'linkInfo'>>) =>
  linkInfo?.isLink === SourceLinkMode.link;

/** Leaves out the linked inputs whose source is plugged into this device. */
export function excludeInterfacesLinkedTo(interfaces: Interfaces, device: InputDevice | undefined): Interfaces {
  const mac = device?.mac?.toLowerCase();
  return interfaces.filter(({ linkInfo }) => {
    const { identify, sn } = linkInfo?.sourceInfo ?? {};
    // `identify` may be only the end of the device's MAC address.
    const hasOwnAddress = identify && mac?.endsWith(identify.toLowerCase());
    return !hasOwnAddress && !(sn && sn === device?.sn);
  });
}

/** Lists the inputs that other devices share with this one. */
export const selectLinkedInterfaces = (interfaces: Interfaces, device: InputDevice | undefined) =>
  excludeInterfacesLinkedTo(interfaces.filter(isLinked), device).toSorted(compareByPlace);

/** Whether an input is plugged into the device and has a picture of its own. Others only copy or back up another. */
function isOwnInput(candidate: InterfaceRecord, { modelId }: InputDevice): boolean {
  const { interfaceType, workMode, type } = candidate.auxiliaryInfo.connectorInfo;
  const hidesInternalSources = modelId !== undefined && CONTROL_DEVICE_MODELS.includes(modelId);
  if (isLinked(candidate) || (hidesInternalSources && type === InterfaceType.InterSource)) return false;
  return interfaceType === InterfaceCategory.Input && workMode === ConnectorBackupRole.main;
}

/** Groups the inputs that are plugged into the device, sorted by slot and connector. */
export function groupDeviceInputs(interfaces: Interfaces, device: InputDevice, grouping: InputGrouping): InputGroup[] {
  const inputs = interfaces.filter((candidate) => isOwnInput(candidate, device));

  const groups = new Map<number, InputGroup>();
  for (const input of inputs.sort(compareByPlace)) {
    const key = grouping === 'bySlot' ? input.interfaceIdObj.slotId : 0;
    const group = groups.get(key) ?? { list: [] };
    group.list.push(input);
    groups.set(key, group);
  }
  return [...groups.values()];
}

/** Lists the inputs with a signal, then the internal source, and at last the inputs without a signal. */
export function putSignalsFirst(inputs: Interfaces): InterfaceRecord[] {
  const rankOf = ({ auxiliaryInfo, state }: InterfaceRecord) => {
    if (auxiliaryInfo.connectorInfo.type === InterfaceType.InterSource) return 1;
    return SIGNAL_PRESENT_STATES.includes(state) ? 0 : 2;
  };
  return inputs.toSorted((a, b) => rankOf(a) - rankOf(b));
}

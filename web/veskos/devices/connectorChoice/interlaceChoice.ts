// The rules by which the operator chooses the inputs that are de-interlaced. Some cards can do that for only some of
// their inputs.
import { isEqual } from '../../../common/isEqual';
import { toConnectorCheckItems } from '../../device/connectors/connectorCheckItems';
import { isMvrInterface } from '../../device/connectors/interfaceFacts';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { InterfaceSelectorItem } from './connectorGroups';

const listMain = (connectors: readonly InterfaceRecord[]) =>
  connectors.filter(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.main);

/** Lists the connectors that work, as the device has them now. */
export function buildInterlaceItems(connectors: readonly InterfaceRecord[], maxCount: number): InterfaceSelectorItem[] {
  const main = listMain(connectors).map((record) => ({
    ...record,
    index: record.interfaceIdObj.connectorId,
    workMode: record.auxiliaryInfo.connectorInfo.workMode,
  }));
  const { slotId = 0, modelId = 0 } = main[0] ?? {};
  const isBelowLimit = main.filter(({ removeInterlace }) => removeInterlace?.enable === OnOff.on).length < maxCount;
  return toConnectorCheckItems(main, isBelowLimit, { connectors: main, slotId, modelId }).map((item) => ({
    ...item,
    groupIndex: 0,
    type: main.find(({ interfaceId }) => interfaceId === item.interfaceId)?.type ?? 0,
    workMode: ConnectorBackupRole.main,
    // The connectors that work are chosen elsewhere.
    disableChecked: true,
  }));
}

/** Keeps edits that are not applied until the device changes something on which the choice depends. */
export function keepInterlaced(
  reported: InterfaceSelectorItem[],
  edited: InterfaceSelectorItem[],
  before: InterfaceSelectorItem[],
): InterfaceSelectorItem[] {
  const listFacts = (items: InterfaceSelectorItem[]) =>
    items.map(({ interfaceId, isInterlace, connectorState }) => [interfaceId, isInterlace, connectorState]);
  return isEqual(listFacts(reported), listFacts(before)) ? edited : reported;
}

/** Puts a changed item into the list. At the limit, only those that are chosen can still be changed. */
export function changeInterlaced(
  items: readonly InterfaceSelectorItem[],
  changed: InterfaceSelectorItem,
  maxCount: number,
  interfaces: readonly InterfaceRecord[],
): InterfaceSelectorItem[] {
  const next = items.map((item) => (item.interfaceId === changed.interfaceId ? changed : item));
  const count = next.filter(({ isInterlace }) => isInterlace).length;
  const isMvr = ({ interfaceId }: InterfaceSelectorItem) => {
    const record = interfaces.find((one) => one.interfaceId === interfaceId);
    return record !== undefined && isMvrInterface(record, interfaces);
  };
  return next.map((item) => {
    const isInterlace = item.isInterlace && !(count > maxCount && item === changed);
    return { ...item, isInterlace, hideInterlace: isMvr(item) || (count >= maxCount && !isInterlace) };
  });
}

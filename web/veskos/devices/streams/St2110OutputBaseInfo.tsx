/*
 * Draws the name, type and slot facts of an output connector that sends a stream. From the
 * device's interface list it gathers the connectors on the same card that are set as copies of
 * this one, and these decide both the note beside the name and the backup row. The kind of device
 * decides whether the name can be edited.
 */
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { DeviceSort } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { InputNameField } from '../../inputs/attributes/InputNameField';
import { InputTypeRow } from '../../inputs/attributes/ReceivedSignal';
import { getStreamSlotLabel } from './streamSlotLabel';

/** The kinds of devices that let their outputs be named. */
const NAMING_SORTS: readonly DeviceSort[] = [DeviceSort.videoSwitch, DeviceSort.videoSplicer];
const MOST_CHARACTERS = 64;
/** What an output that sends a stream is called, and which connectors send the same. */
export function St2110OutputBaseInfo({ record }: { record: DeviceInterface }) {
  const { sn, interfaceId, slotId, modelId } = record;
  const formatMessage = useFormatMessage();
  const description = readDeviceXml(sn);
  const sort = useDeviceSection(sn, DeviceStoreKey.baseInfo)?.sort;
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? [];
  // For output 5, connector 6 counts when it has the same slot and model, the copy role and a
  // copyInfo.id of 5. Without copyInfo it is left out, since undefined never equals an id.
  const copies = interfaces.filter(({ auxiliaryInfo: { connectorInfo }, ...one }) => {
    const isOnCard = one.slotId === slotId && one.modelId === modelId && one.interfaceId !== interfaceId;
    return (
      isOnCard && connectorInfo.workMode === ConnectorBackupRole.copy && connectorInfo.copyInfo?.id === interfaceId
    );
  });
  // A 100G fibre output shows the slot of its first 100G fibre copy, while another type lists the
  // names of its copies. Without a copy this gives undefined or an empty string, and the row below
  // shows the empty-value text for both.
  const isFibre = record.type === InterfaceType.Fiber_100G;
  const fibreCopy = copies.find(({ type }) => type === InterfaceType.Fiber_100G);
  const backup = isFibre
    ? fibreCopy && getStreamSlotLabel(fibreCopy, description)
    : copies.map(({ general }) => general.name).join(', ');
  // The note depends on copies of any type, so a fibre output can carry it while its backup row is
  // empty. The name stays read-only until the kind of device is known.
  return (
    <>
      <InputNameField
        record={record}
        note={copies.length > 0 ? `(${formatMessage({ id: 'main-identification' })})` : undefined}
        mostCharacters={MOST_CHARACTERS}
        isReadOnly={sort === undefined || !NAMING_SORTS.includes(sort)}
      />
      <InputTypeRow record={record} />
      <dl className="input-facts">
        <dt>{formatMessage({ id: 'device-attribute-slotNo-major' })}</dt>
        <dd>{getStreamSlotLabel(record, description)}</dd>
        <dt>{formatMessage({ id: 'device-attribute-slotNo-backup' })}</dt>
        <dd>{backup || EMPTY_VALUE_TEXT}</dd>
      </dl>
    </>
  );
}

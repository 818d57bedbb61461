// Lists what the source keys show.

import { getThirteenSelectEightInfo } from '../../device/cards/subcardConnectors';
import { getDeviceInputList, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { pictureImportsAtom, toImportKey } from '../../device/pictures/pictureAddress';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import {
  getSourceBackup,
  readDeviceBaseInfo,
  readDevicePictureList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceRecord } from '../../foundation/types/device';
import { withBackupFlags } from '../../sync/payload/backupFlags';
import { isCropRecord, toPanelInputRecords, toPanelPictureRecords } from '../../sync/payload/inputRecords';
import { sortByPlaceIn } from '../../sync/payload/sortByPlaceIn';

/** Lists the sources of a tab. Gives nothing for the tab of the screens, which the worker knows itself. */
export function listTabSources(device: DeviceRecord, tab: Tab): PanelInputRecord[] {
  const { sn } = device;
  return tab === Tab.InputSource
    ? toPanelInputRecords(sn, [...getLinkedInterfaces(sn).map(withOriginSignal), ...getDeviceInputList(device).data])
    : toPanelPictureRecords(sn, readDevicePictureList(sn), tab);
}

/** Lists the sources of a tab as its keys show them: the newest imported picture first, and inputs with their backups. */
export function listKeySources(device: DeviceRecord, tab: Tab): PanelInputRecord[] {
  const { sn } = device;
  const records = listTabSources(device, tab);
  if (tab === Tab.InputSource) return withBackupFlags(withoutRepeats(records), getSourceBackup(sn));
  const imports = [...pictureImportsAtom.get().keys()].reverse();
  return sortByPlaceIn(imports, records, ({ id }) => toImportKey(sn, id));
}

/** Leaves out what is listed twice. A linked interface and a crop of one may have the same type and id. Both stay. */
function withoutRepeats(records: readonly PanelInputRecord[]): PanelInputRecord[] {
  const seen = new Set<string>();
  return records.filter((record) => {
    const key = `${record.type}-${record.id}-${isCropRecord(record)}`;
    return !seen.has(key) && seen.add(key);
  });
}

/** Whether a device has the connector without which two models offer no multiviewers as sources. */
export function hasMultiviewerConnector(sn = ''): boolean {
  const device = readDeviceBaseInfo(sn);
  if (!device) return false;
  const cards = { type: device.modelId, subcardList: readDeviceSubcardList(sn) };
  return getThirteenSelectEightInfo(cards, readDeviceXml(sn)).have13Select8;
}

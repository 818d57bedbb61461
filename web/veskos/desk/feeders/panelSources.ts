// Lists what the source keys show.

import { getThirteenSelectEightInfo } from '../../device/cards/subcardConnectors';
import { getDeviceInputList, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import {
  readDeviceBaseInfo,
  readDevicePictureList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceRecord } from '../../foundation/types/device';
import { toPanelInputRecords, toPanelPictureRecords } from '../../sync/payload/inputRecords';

/** Lists the sources of a tab. Gives nothing for the tab of the screens, which the worker knows itself. */
export function listTabSources(device: DeviceRecord, tab: Tab): PanelInputRecord[] {
  const { sn } = device;
  return tab === Tab.InputSource
    ? toPanelInputRecords(sn, [...getLinkedInterfaces(sn).map(withOriginSignal), ...getDeviceInputList(device).data])
    : toPanelPictureRecords(sn, readDevicePictureList(sn), tab);
}

/** Whether a device has the connector without which two models offer no multiviewers as sources. */
export function hasMultiviewerConnector(sn = ''): boolean {
  const device = readDeviceBaseInfo(sn);
  if (!device) return false;
  const cards = { type: device.modelId, subcardList: readDeviceSubcardList(sn) };
  return getThirteenSelectEightInfo(cards, readDeviceXml(sn)).have13Select8;
}

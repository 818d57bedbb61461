// What the source keys show.

import { getDeviceInputList, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceRecord } from '../../foundation/types/device';
import { toPanelInputRecords, toPanelPictureRecords } from '../../sync/payload/inputRecords';

/** Nothing for the tab of the screens: the worker knows those itself. */
export function listTabSources(device: DeviceRecord, tab: Tab): PanelInputRecord[] {
  const { sn } = device;
  return tab === Tab.InputSource
    ? toPanelInputRecords(sn, [...getLinkedInterfaces(sn).map(withOriginSignal), ...getDeviceInputList(device).data])
    : toPanelPictureRecords(sn, readDevicePictureList(sn), tab);
}

import { useEffect } from 'react';
import { getDeviceInputList } from '../../device/connectors/deviceInputs';
import { deviceManager } from '../../device/core/DeviceManager';
import { type LinkSourceEntry, useLinkGroupStore } from '../../device/link/linkGroupStore';
import { InterfaceType } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';

/** Keeps the inputs of the selected group's members at hand. */
export function useLinkGroupSources(): void {
  const snText = useLinkGroupStore(({ selectedLinkInfo }) => selectedLinkInfo.deviceSNList.join());
  useEffect(() => {
    const snList = snText.split(',').filter(Boolean);
    const { setSourceListGroup, updateSourceListGroup } = useLinkGroupStore.getState();
    setSourceListGroup(snList.map(listSources));
    return deviceManager.subscribeToDeviceStores(
      DeviceStoreKey.interfaceList,
      snList,
      (sn) => updateSourceListGroup(listSources(sn)),
      'device-interfaces-subscription',
    );
  }, [snText]);
}

/** What several inputs make together cannot be shared. */
const listSources = (sn: string): LinkSourceEntry => ({
  sn,
  inputs: getDeviceInputList(readDeviceBaseInfo(sn) ?? {}).data.filter(
    ({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.type !== InterfaceType.MosaicSource,
  ),
});

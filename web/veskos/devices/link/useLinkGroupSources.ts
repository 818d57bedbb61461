import { useEffect } from 'react';
import { getDeviceInputList } from '../../device/connectors/deviceInputs';
import { deviceManager } from '../../device/core/DeviceManager';
import { type LinkSourceEntry, useLinkGroupStore } from '../../device/link/linkGroupStore';
import { InterfaceType } from '../../foundation/enums/interface';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';

const RELOAD_DELAY_MS = 100;

/**
 * Keeps the inputs of the selected group's members at hand. They are read again when the members have begun to fit
 * together, or no longer do.
 */
export function useLinkGroupSources(isConsistent: boolean): void {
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

  useEffect(() => {
    const snList = snText.split(',').filter(Boolean);
    if (snList.length === 0) return;
    logger.info('Link组内设备一致性检测变化，强制重新加载源列表', { isConsistent });
    const timer = setTimeout(() => {
      for (const sn of snList) void deviceManager.reloadSections(sn, [DeviceStoreKey.interfaceList]);
    }, RELOAD_DELAY_MS);
    return () => clearTimeout(timer);
  }, [snText, isConsistent]);
}

/** Lists the sources that can be shared. One that several inputs make together cannot. */
const listSources = (sn: string): LinkSourceEntry => ({
  sn,
  inputs: getDeviceInputList(readDeviceBaseInfo(sn) ?? {}).data.filter(
    ({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.type !== InterfaceType.MosaicSource,
  ),
});

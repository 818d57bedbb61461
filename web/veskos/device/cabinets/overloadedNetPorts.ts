import { NetPortMode } from '../../foundation/enums/ports';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';

/** Lists the Ethernet ports with more cabinets than they can drive, by the numbers on the devices. */
export function getOverloadedNetPorts(snList: readonly string[]): { name: string; result: number[] }[] {
  return snList.flatMap((sn) => {
    const ports = currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.netPortList) ?? [];
    const result = ports
      .filter(({ netPortMode, useRatio }) => netPortMode === NetPortMode.physics && useRatio > 100)
      .map(({ netportIndex }) => netportIndex + 1);
    return result.length > 0 ? { name: readDeviceBaseInfo(sn)?.deviceName ?? '', result } : [];
  });
}

import { OnOff } from '../../foundation/enums/screen';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';

/** Gives the source of the first layer of a device that is switched on. */
export function getFirstEnabledLayerSourceId(sn: string | undefined, fallback = 0): number {
  const layer = sn ? readDeviceLayerList(sn).find(({ enable }) => enable === OnOff.on) : undefined;
  const sourceId: unknown = layer?.source.general.sourceId;
  return typeof sourceId === 'number' ? sourceId : fallback;
}

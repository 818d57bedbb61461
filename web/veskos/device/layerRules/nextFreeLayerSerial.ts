import { OnOff } from '../../foundation/enums/screen';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';

/** Gives the lowest number from 1 on that no layer shown on a screen has. */
export function nextFreeLayerSerial(sn: string, screenGuid: string): number {
  const taken = readDeviceLayerList(sn)
    .filter(({ enable, layerIdObj }) => enable === OnOff.on && layerIdObj.screenGuid === screenGuid)
    .map(({ serial }) => serial);
  let free = 1;
  while (taken.includes(free)) free++;
  return free;
}

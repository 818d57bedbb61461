// The abilities of devices to show something over a programme. A preset may come from a larger device, and hold more
// than this one can.

import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OsdDisabledFlag as Flag, OsdComponentType } from '../../foundation/enums/layer';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { OsdTemplate } from '../../foundation/types/osd';

const PARTS: Readonly<Record<OsdComponentType, { element: string; flag: Flag }>> = {
  [OsdComponentType.text]: { element: 'StaticText', flag: Flag.STATIC_TXT_DISABLED },
  [OsdComponentType.dynamicText]: { element: 'DynamicText', flag: Flag.DYNAMIC_TXT_DISABLED },
  [OsdComponentType.time]: { element: 'Time', flag: Flag.TIME_COM_DISABLED },
  [OsdComponentType.weather]: { element: 'Weather', flag: Flag.WEATHER_COM_DISABLED },
};

const describeTexts = (sn: string) => readDeviceXml(sn)?.layer(LayerTypeBit.osd)?.child('OSD.Text');

/** Gives the parts that a device does not have, as bits. What its description leaves out is there. */
export function readOsdDisabledFlags(sn: string): number {
  const description = describeTexts(sn);
  if (description?.number('Support') === 0) return Flag.ALL_DISABLED;
  const missing = Object.values(PARTS).filter(({ element }) => description?.number(`${element}.Support`) === 0);
  const flags = missing.reduce((sum, { flag }) => sum | flag, Flag.NONE as number);
  return flags === Flag.ALL_COMP_DISABLED ? flags | Flag.PRESET_STATE_DIABLED : flags;
}

/** Whether a device does not have this kind of part. It does have a kind that only newer firmware knows. */
export const isOsdPartDisabled = (flags: number, type: OsdComponentType) =>
  (flags & (PARTS[type]?.flag ?? Flag.NONE)) !== 0;

/** Whether a device cannot show all that a preset holds. */
export function isOsdPresetDisabled(sn: string, { preset }: OsdTemplate): boolean {
  const flags = readOsdDisabledFlags(sn);
  const components = preset.osdInfo.text?.components ?? [];
  return (
    (flags & Flag.PRESET_STATE_DIABLED) !== 0 ||
    components.some(({ componentType }) => isOsdPartDisabled(flags, componentType))
  );
}

/** Whether a device gets the weather of any city. Without that, its weather stays that of the city which it has. */
export const isSupportQWeather = (sn: string) => describeTexts(sn)?.number('Weather.QWeather.Support') !== 0;

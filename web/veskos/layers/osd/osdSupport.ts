// The abilities of devices to show something over a programme. A preset may come from a larger device, and hold more
// than this one can.

import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OsdComponentType } from '../../foundation/enums/layer';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { OsdTemplate } from '../../foundation/types/osd';

/** The elements that describe the kinds of parts. */
const ELEMENTS: Readonly<Record<OsdComponentType, string>> = {
  [OsdComponentType.text]: 'StaticText',
  [OsdComponentType.dynamicText]: 'DynamicText',
  [OsdComponentType.time]: 'Time',
  [OsdComponentType.weather]: 'Weather',
};

const describeTexts = (sn: string) => readDeviceXml(sn)?.layer(LayerTypeBit.osd)?.child('OSD.Text');

/**
 * Whether a device does not have this kind of part. What its description leaves out is there, and so is a kind that only
 * newer firmware knows.
 */
export function isOsdPartDisabled(sn: string, type: OsdComponentType): boolean {
  const texts = describeTexts(sn);
  return type in ELEMENTS && (texts?.number('Support') === 0 || texts?.number(`${ELEMENTS[type]}.Support`) === 0);
}

/** Whether a device cannot show all that a preset holds, or has no parts at all. */
export function isOsdPresetDisabled(sn: string, { preset }: OsdTemplate): boolean {
  const isDisabled = (type: OsdComponentType) => isOsdPartDisabled(sn, type);
  const components = preset.osdInfo.text?.components ?? [];
  return (
    Object.keys(ELEMENTS).map(Number).every(isDisabled) ||
    components.some(({ componentType }) => isDisabled(componentType))
  );
}

/** Whether a device gets the weather of any city. Without that, its weather stays that of the city which it has. */
export const isSupportQWeather = (sn: string) => describeTexts(sn)?.number('Weather.QWeather.Support') !== 0;

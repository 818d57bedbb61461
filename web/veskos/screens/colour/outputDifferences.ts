import type { ColourField } from '../../device/capabilities/colourFeatures';
import { findInterface } from '../../device/timing/connectorLabel';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { ScreenShare } from '../model/screenSetting';

const ON_INTERFACES = {
  colorSpace: 'colorSpace',
  colorDepth: 'colorDepth',
  dynamicRange: 'colorDynamicRange',
  colorGamut: 'colorGamut',
  colorRange: 'colorRange',
} as const satisfies Record<ColourField, keyof InterfaceRecord>;

/**
 * Whether the outputs that one device has of a screen differ in a colour. Each can be set by itself elsewhere, and the
 * screen's own value then tells nothing. Only connectors of the first one's type are compared.
 */
export function areOutputsMixed(field: ColourField, { sn, mosaic }: Pick<ScreenShare, 'sn' | 'mosaic'>): boolean {
  const records = mosaic.outputs.flatMap(({ interfaceId }) => findInterface(sn, interfaceId) ?? []);
  const ofOneType = records.filter(({ type }) => type === records[0]?.type);
  return new Set(ofOneType.map((record) => record[ON_INTERFACES[field]]?.preset)).size > 1;
}

/*
 * Checks and writes the colour settings of an interface. setColour writes the wanted value first
 * and then tests the record as a whole, because depth, dynamic range, gamut and colour space limit
 * one another and the bandwidth. listAllowedDepths holds the depth rule, which other code can also
 * ask about a dynamic range that is not yet set.
 */
import {
  ColorDepth,
  ColorGamut,
  ColorRange,
  ColorSpace,
  DynamicRangeMode,
} from '../../../web/veskos/foundation/enums/colour';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import { refuse } from '../Refusal';
import { requireCarried } from './bandwidth';
import { factoryColour } from './factorySettings';

const CHOICES = {
  colorSpace: ColorSpace,
  colorDepth: ColorDepth,
  colorRange: ColorRange,
  colorGamut: ColorGamut,
  colorDynamicRange: DynamicRangeMode,
};

export type ColourField = keyof typeof CHOICES;

const FOLLOW_SIGNAL = 255;

/**
 * The list runs from low to high and is never empty, since 10 bit is in it for any connector.
 * HDR10 on SDI_12G leaves only 10 bit.
 */
export function listAllowedDepths({ type }: InterfaceRecord, dynamicRange: number): ColorDepth[] {
  const isHdr = dynamicRange === DynamicRangeMode.HDR10 || dynamicRange === DynamicRangeMode.HLG;
  return [
    ...(isHdr ? [] : [ColorDepth.bit8]),
    ColorDepth.bit10,
    ...(type === InterfaceType.SDI_12G ? [] : [ColorDepth.bit12]),
  ];
}

/** Sets a colour format, or refuses what the connector cannot do. A dynamic range brings the depth that it needs. */
export function setColour(record: InterfaceRecord, field: ColourField, preset: number): void {
  // A numeric enum also maps its values back to names, so "in" finds a preset by its number.
  if (preset !== FOLLOW_SIGNAL && !(preset in CHOICES[field])) refuse(`${preset} is no ${field}`);
  // The simulated sources all send the factory's colours.
  Object.assign(record[field], { preset, actual: preset === FOLLOW_SIGNAL ? factoryColour()[field].actual : preset });

  const depths = listAllowedDepths(record, record.colorDynamicRange.actual);
  const [least = ColorDepth.bit10] = depths;
  // A depth that no longer fits is refused only if it was the thing asked for. Otherwise it gives
  // way: 8 bit becomes 10 bit when HDR10 is set.
  if (!depths.includes(record.colorDepth.actual)) {
    if (field === 'colorDepth') refuse(`interface ${record.interfaceId} does not take this depth now`);
    record.colorDepth = { preset: least, actual: least };
  }
  if (record.colorGamut.actual === ColorGamut.DCIP3 && record.colorSpace.actual >= ColorSpace.YCbCr422) {
    refuse('the gamut does not go with the colour space', ReplyCode.COLOR_SPACE_SETTING);
  }
  requireCarried(record, { timing: record.presetTiming });
}

import { isSuccess } from '../../api/client/serviceReply';
import { postInterfaceDepthRectify } from '../../api/endpoints/interfaceTiming';
import { ColorDepth, ColorSpace } from '../../foundation/enums/colour';
import { TimingField } from '../../foundation/enums/timing';

/** The answer of a device to the question which depths are left. Some devices use the first name, others the second. */
interface AllowedDepths {
  tagValueEnum?: readonly number[];
  tagValueEnums?: readonly number[];
  tagValueMin?: number;
  tagValueMax?: number;
}

/** The colour field that is changed. */
export type ColourTag = 'colorSpace' | 'colorDepth' | 'dynamicRange';

/** The value of a depth that follows the signal. It counts as 8 bits, the least that a signal has. */
const AUTO = 255;

const isDepth = (value: number | undefined): value is ColorDepth => value !== undefined && value in ColorDepth;

/** Gives the least depth that the device allows, or nothing when it names none. */
export function pickLowestColorDepth(allowed: AllowedDepths): ColorDepth | undefined {
  const { tagValueEnum = [], tagValueEnums = [], tagValueMin, tagValueMax } = allowed;
  const depths = [...tagValueEnum, ...tagValueEnums]
    .map((depth) => (depth === AUTO ? ColorDepth.bit8 : depth))
    .filter(isDepth);
  if (depths.length > 0) return Math.min(...depths);
  if (!isDepth(tagValueMin)) return undefined;
  return isDepth(tagValueMax) && tagValueMin > tagValueMax ? undefined : tagValueMin;
}

/** Asks a device for the least colour depth that remains once the field of an interface has this value. */
export async function fetchRectifiedColorDepth(
  value: number,
  tag: ColourTag,
  { sn, interfaceId }: { sn: string; interfaceId: number },
): Promise<ColorDepth | undefined> {
  const reply = await postInterfaceDepthRectify([{ interfaceId, tagName: TimingField[tag], value }], { sn });
  const allowed = isSuccess(reply) ? reply.data?.[0] : undefined;
  return allowed && pickLowestColorDepth(allowed);
}

interface ColourPresets {
  colorSpace: { preset: number };
  colorDepth: { preset: number };
}

/**
 * Gives the colours to check for a change. The other fields keep their values, except that 4:2:2 is sent only with 10
 * bits.
 */
export function resolveColours({ colorSpace, colorDepth }: ColourPresets, tag: ColourTag, value: number) {
  const space = tag === 'colorSpace' ? value : colorSpace.preset;
  const depth = tag === 'colorDepth' ? value : colorDepth.preset;
  const isForced = tag === 'colorSpace' && space === ColorSpace.YCbCr422;
  return { colorSpace: space, colorDepth: isForced ? ColorDepth.bit10 : depth };
}

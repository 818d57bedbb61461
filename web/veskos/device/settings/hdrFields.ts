import type { Field } from '../../../kit/form/section';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import type { MessageId } from '../../foundation/messages/lookup';
import type { HdrSettings } from '../../foundation/types/signalColour';
import type { HdrFieldSupport } from '../capabilities/hdrRules';

const { HDR10, HLG } = DynamicRangeMode;

const NITS = { min: 100, max: 10_000, step: 1 };

/**
 * Gives HDR values as they are after a change. While tone mapping is on, the device works out the light level of HDR10
 * pictures, so that keeps its value.
 */
export const applyHdrAttribute = (next: HdrSettings, before: HdrSettings): HdrSettings =>
  next.hdr10.toneMapping ? { ...next, hdr10: { ...next.hdr10, maxcll: before.hdr10.maxcll } } : next;

/**
 * The values that go with the dynamic range of a screen or a connector. Each lies in the part of the record that
 * belongs to its dynamic range, and no change touches the other parts.
 */
export function createHdrFields<Thing extends { hdr: HdrSettings }>(
  getSupport: (thing: Thing) => HdrFieldSupport,
  /** The dynamic range in force. */
  rangeOf: (thing: Thing) => DynamicRangeMode,
): readonly Field<Thing, HdrSettings, MessageId>[] {
  return [
    {
      kind: 'switch',
      path: 'hdr10.toneMapping',
      labelId: 'colour-tone-mapping',
      isOffered: (_, thing) => getSupport(thing).toneMapping,
    },
    {
      kind: 'slider',
      path: 'hdr10.maxcll.presetMaxcll',
      labelId: 'device-attribute-maxLight',
      isOffered: (_, thing) => getSupport(thing).maxCll,
      range: () => NITS,
      unit: { suffix: 'nit' },
      complete: (next, { hdr }) => applyHdrAttribute(next, hdr),
    },
    {
      kind: 'slider',
      path: 'hdr10.peakLuminance',
      labelId: 'attr-peak-luminance',
      isOffered: (_, thing) => rangeOf(thing) === HDR10 && getSupport(thing).peakLuminance,
      range: () => NITS,
      unit: { suffix: 'nit' },
    },
    {
      kind: 'slider',
      path: 'hlg.peakLuminance',
      labelId: 'attr-peak-luminance',
      isOffered: (_, thing) => rangeOf(thing) === HLG && getSupport(thing).peakLuminance,
      range: () => NITS,
      unit: { suffix: 'nit' },
    },
    {
      kind: 'slider',
      path: 'sdr.gamma',
      labelId: 'led-screen-gamma-title',
      isOffered: (_, thing) => getSupport(thing).gamma,
      range: () => ({ min: 1, max: 4, step: 0.1 }),
    },
  ];
}

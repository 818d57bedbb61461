import { expect, test } from 'vitest';
import { ColorDepth, ColorGamut, ColorSpace, DynamicRangeMode } from '../../foundation/enums/colour';
import { explainGamuts, isGamutOptionDisabled, isHdrInEffect } from './hdrRules';

const { Rec709, DCIP3, Rec2020, P3D65 } = ColorGamut;
const { SDR, HDR10, HLG, fromInput } = DynamicRangeMode;
const set = (preset: number, actual = preset) => ({ preset, actual });

test.for([
  ['SDR', {}, []],
  ['HDR', { dynamicRange: set(HLG) }, [Rec709]],
  ['HDR by its signal', { dynamicRange: set(fromInput, HDR10) }, [Rec709]],
  ['SDR by its signal', { dynamicRange: set(fromInput, SDR), colorGamut: set(Rec2020) }, []],
  [
    'HDR with 10 bits in Rec.2020',
    { dynamicRange: set(fromInput, HDR10), colorDepth: set(ColorDepth.bit10), colorGamut: set(Rec2020) },
    [Rec709, DCIP3, P3D65],
  ],
  ['a source that it takes for HDR', { hdrOverrides: { dynamicRange: HLG } }, [Rec709]],
  ['an HDR source that it takes for SDR', { dynamicRange: set(HLG), hdrOverrides: { dynamicRange: SDR } }, []],
  [
    'HDR and a source that it believes',
    { dynamicRange: set(HLG), hdrOverrides: { dynamicRange: fromInput } },
    [Rec709],
  ],
  ['shared colours', { colorSpace: set(ColorSpace.YCbCr420) }, [DCIP3]],
] as const)('an input with %s leaves out the gamuts that do not go with it', ([, change, disabled]) => {
  const colours = {
    ...{ dynamicRange: set(SDR), colorSpace: set(ColorSpace.RGB444), colorDepth: set(ColorDepth.bit8) },
    ...{ colorGamut: set(Rec709), ...change },
  };
  const all = [Rec709, DCIP3, Rec2020, P3D65];
  expect(all.filter((gamut) => isGamutOptionDisabled(gamut, colours, 'input'))).toEqual(disabled);
});

test('what an input takes its source for decides over HDR, and its signal only when it is to be believed', () => {
  expect(isHdrInEffect(set(SDR), { dynamicRange: HDR10 })).toBe(true);
  expect(isHdrInEffect(set(HDR10), { dynamicRange: SDR })).toBe(false);
  expect(isHdrInEffect(set(SDR, HLG), { dynamicRange: fromInput })).toBe(true);
});

test('the hint at a gamut that does not go with HDR names only gamuts that are offered', () => {
  const bits = { colorSpace: set(ColorSpace.RGB444), colorDepth: set(ColorDepth.bit10), colorGamut: set(Rec2020) };
  const readHint = (values: readonly number[], target: 'input' | 'screen') =>
    explainGamuts(
      values.map((value) => ({ value, labelId: 'colour-gamut-rec-2020' })),
      { ...bits, dynamicRange: set(HDR10) },
      target,
    ).at(0)?.obstacle;
  expect(readHint([Rec709, Rec2020, ColorGamut.fromInput], 'input')).toBe('color-gamut-tooltip');
  expect(readHint([Rec709, Rec2020], 'screen')).toBe('colour-gamut-hdr');
});

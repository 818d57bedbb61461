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
    dynamicRange: set(SDR),
    colorSpace: set(ColorSpace.RGB444),
    colorDepth: set(ColorDepth.bit8),
    colorGamut: set(Rec709),
    ...change,
  };
  const all = [Rec709, DCIP3, Rec2020, P3D65];
  expect(all.filter((gamut) => isGamutOptionDisabled(gamut, colours, 'input'))).toEqual(disabled);
});

test('what an input takes its source for decides over HDR, and its signal only when it is to be believed', () => {
  expect(isHdrInEffect(set(SDR), { dynamicRange: HDR10 })).toBe(true);
  expect(isHdrInEffect(set(HDR10), { dynamicRange: SDR })).toBe(false);
  expect(isHdrInEffect(set(SDR, HLG), { dynamicRange: fromInput })).toBe(true);
});

test.for([
  ['From input', 'an input', 'input', ColorDepth.bit8, 'color-gamut-tooltip'],
  ['no other', 'an input that takes 10 bits in Rec.2020', 'input', ColorDepth.bit10, 'colour-gamut-hdr'],
  ['no other', 'a screen', 'screen', ColorDepth.bit8, 'colour-gamut-hdr'],
] as const)('the hint at a gamut that does not go with HDR recommends %s for %s', ([, , target, depth, hint]) => {
  const values = [Rec709, Rec2020, ...(target === 'input' ? [ColorGamut.fromInput] : [])];
  const colours = {
    colorSpace: set(ColorSpace.RGB444),
    colorDepth: set(depth),
    colorGamut: set(Rec2020),
    dynamicRange: set(HDR10),
  };
  const options = values.map((value) => ({ value, labelId: 'colour-gamut-rec-2020' as const }));
  expect(explainGamuts(options, colours, target).at(0)?.obstacle).toBe(hint);
});

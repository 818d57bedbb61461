/*
 * Checks two rules that are worked out over a whole list of cabinets: the state of the low-gray
 * switch and the flash areas of a save. Both take their input from one builder, which makes a
 * cabinet out of a few flags. The tables then name only the fields that matter to a row.
 */
import { expect, test } from 'vitest';
import { CorrectionCoefficientType, CorrectionFlashArea } from '../../foundation/enums/cabinets';
import type { CabinetRecord, FactoryDataKind } from '../../foundation/types/cabinet';
import { getCorrectionFlashAreas } from './correctionFlashAreas';
import { getLowGraySwitchState } from './lowGraySwitch';

const { LightCoefficient, FullGrayCoefficient, LowGrayCoefficient } = CorrectionCoefficientType;
const { FlashUserArea, FlashFactoryArea, FlashLightBorder } = CorrectionFlashArea;

/**
 * Fills in just the fields that these tests need, hence the cast. A factory kind becomes a key of
 * the correction parameters with the value 1, and without one no such key exists.
 */
function cabinet({ on = 0, data = 0, lowGray = 0, moduleFlash = 0, moduleID = 1 }, factory?: FactoryDataKind) {
  return {
    cabinetBaseInfo: { functionTable: { lowGray, moduleFlash } },
    cabinetCorrectionParam: {
      correctionEffectSwitch: { lowGraySwitchEnable: on },
      lowGrayFlag: data,
      ...(factory && { [factory]: 1 }),
    },
    cabinetModules: [{ moduleID }],
  } as CabinetRecord;
}

// Only the fields named in a row are compared. One cabinet that is switched on is enough for
// `isOpen`, and `mixed` tells that another one differs.
test.for([
  [[], { isSupport: false, isOpen: false, disabled: true, isShowTips: false }],
  [[{ on: 1 }, { on: 1 }], { isOpen: true, mixed: false }],
  [[{ on: 0 }, { on: 1 }], { isOpen: true, mixed: true }],
  [[{ on: 0 }, { on: 0 }], { isOpen: false, mixed: false, isSupport: false }],
  [[{}, { lowGray: 1 }], { isSupport: true, disabled: true, isShowTips: true }],
  [[{}, { data: 1 }], { disabled: false, isShowTips: false }],
] as const)('the low-gray switch of %j is %j', ([cabinets, state]) => {
  expect(getLowGraySwitchState(cabinets.map((fields) => cabinet(fields)))).toMatchObject(state);
});

test.for([
  [LightCoefficient, undefined, false],
  [LightCoefficient, 'factoryChroma', true],
  [FullGrayCoefficient, 'factoryMultilayer', true],
  [FullGrayCoefficient, 'factoryLowGray', false],
  [LowGrayCoefficient, 'factoryLowGray', true],
  [LowGrayCoefficient, 'factoryMultilayer', false],
] as const)('saving type %s with the factory data %s writes the factory area: %s', ([type, kind, isWritten]) => {
  // The first cabinet has no factory data, so a single cabinet that carries it decides for the
  // whole list. The comparison covers the order of the areas too.
  const areas = getCorrectionFlashAreas([cabinet({}), cabinet({}, kind)], [type]);
  expect(areas).toEqual(isWritten ? [FlashUserArea, FlashFactoryArea] : [FlashUserArea]);
});

test('modules are written only where the cabinet that holds them can do so', () => {
  const cabinets = [cabinet({ moduleID: 1 }), cabinet({ moduleID: 2, moduleFlash: 1 })];
  // Module 1 sits in the cabinet without module flash. That the other cabinet has it does not
  // help.
  expect(getCorrectionFlashAreas(cabinets, [], [{ moduleID: 1 }])).toEqual([FlashUserArea]);
  expect(getCorrectionFlashAreas(cabinets, [], [{ moduleID: 2 }])).toEqual([FlashUserArea, FlashLightBorder]);
});

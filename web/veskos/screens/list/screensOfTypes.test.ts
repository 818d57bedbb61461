/*
 * Checks which screens the type helpers pick and in what order, using the index of a screen as its
 * id.
 */
import { expect, test } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import { compareScreensByType, currentDeviceScreensOfTypes, enabledScreensOfTypes } from './screensOfTypes';

const { AUX, normal, LED, MVR } = ScreenType;
const SCREENS = [MVR, AUX, normal, LED, normal].map((type, id) => ({
  id,
  screenIdObj: { id, type },
  enable: id === 4 ? 0 : 1,
}));

// Screen 4 is disabled, so only the first case drops it. The second leaves out MVR although it is
// asked for.
test.for([
  ['enabled', enabledScreensOfTypes(SCREENS, [AUX, normal]), [2, 1]],
  ['of a device', currentDeviceScreensOfTypes(SCREENS, [AUX, MVR, LED, normal]), [3, 2, 4, 1]],
  ['sorted by type', SCREENS.toSorted(compareScreensByType), [1, 2, 4, 3, 0]],
] as const)('screens, %s', ([, screens, ids]) => {
  expect(screens.map(({ id }) => id)).toEqual(ids);
});

/*
 * Checks that a preset meets a frozen screen only when device, screen id and type all agree. The
 * first screen is frozen under id 1 on A and id 7 on B, so id 1 on B finds nothing.
 */
import { expect, test } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import { isAnyPresetScreenFrozen } from './frozenPresetScreens';

test.for([
  ['A', 1, ScreenType.normal, true],
  ['B', 7, ScreenType.normal, true],
  ['B', 1, ScreenType.normal, false],
  ['A', 1, ScreenType.AUX, false],
  ['A', 2, ScreenType.normal, false],
] as const)('a preset on device %s, screen %i of type %i, meets a frozen screen: %s', ([sn, id, type, isFrozen]) => {
  const share = (id: number, freeze: number) => ({ screenIdObj: { id, type: ScreenType.normal }, freeze });
  const screens = [
    {
      deviceList: [
        { sn: 'A', screenInfo: share(1, 1) },
        { sn: 'B', screenInfo: share(7, 1) },
      ],
    },
    { deviceList: [{ sn: 'A', screenInfo: share(2, 0) }] },
  ];
  const named = [{ screenIdObj: { id, type } }];
  expect(isAnyPresetScreenFrozen([{ sn, screens: named }], screens)).toBe(isFrozen);
  // The same reference must count in either list.
  expect(isAnyPresetScreenFrozen([{ sn, screens: [], screenInfo: named }], screens)).toBe(isFrozen);
});

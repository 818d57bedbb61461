import { expect, it } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import { getScreensWithOutputs } from './screenLookup';

it('leaves out screens that are known to have no outputs', () => {
  const { normal, LED } = ScreenType;
  const empty = { outputs: [] };
  const screens = [{ type: normal }, { type: LED, mosaic: empty }, { type: normal, mosaic: empty }];
  expect(getScreensWithOutputs(screens)).toEqual(screens.slice(0, 2));
});

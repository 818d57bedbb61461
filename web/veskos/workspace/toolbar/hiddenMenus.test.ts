/*
 * Checks which optional menus remain for a model, a work mode and a type of screen.
 */
import { expect, it } from 'vitest';
import { DeviceWorkMode, ModelId } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { getHiddenToolbarMenus } from './hiddenMenus';

it.each([
  [ModelId.Fyrn3, DeviceWorkMode.switch, ScreenType.normal, 'resetView copy mirror nits'],
  [ModelId.Fyrn3, DeviceWorkMode.splicerAndCtrl, ScreenType.normal, 'resetView'],
  [ModelId.Yorv2, DeviceWorkMode.controller2in1, ScreenType.LED, 'brightness'],
  [ModelId.Zoze1, DeviceWorkMode.splicer, ScreenType.normal, 'copy mirror nits'],
  [ModelId.Zoze1, DeviceWorkMode.splicer, ScreenType.LED, 'copy mirror brightness nits'],
  [ModelId.Zarn1, DeviceWorkMode.splicer, ScreenType.LED, 'copy brightness nits'],
])('model %i in mode %i offers for screen type %i: %s', (modelId, workMode, type, offered) => {
  // Without a description there is no support flag to read, so cmd is hidden in every row.
  const hidden = getHiddenToolbarMenus({ modelId, workMode, description: undefined }, type);
  // The names come out in the order of the record in the function, so each expected string must
  // keep that order.
  expect(Object.entries(hidden).flatMap(([menu, isHidden]) => (isHidden ? [] : menu))).toEqual(offered.split(' '));
});

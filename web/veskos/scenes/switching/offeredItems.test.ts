import { expect, test, vi } from 'vitest';
import { DeviceWorkMode, ModelId } from '../../foundation/enums/device';
import { isControllerDisplaySelected, isOffered } from './offeredItems';

const DEVICES = {
  switcher: { modelId: ModelId.Tavik, mode: { workMode: DeviceWorkMode.switch } },
  merged: { modelId: ModelId.Tavik, mode: { workMode: DeviceWorkMode.splicerAndCtrl } },
  display: { modelId: ModelId.Tavik, mode: { workMode: DeviceWorkMode.controller } },
};
type Name = keyof typeof DEVICES;

const chosen = vi.hoisted(() => ({ screens: [] as { sn: string }[] }));
vi.mock('./switchTargets', () => ({
  getSwitchTargets: () => chosen.screens,
  getSelectedScreens: () => chosen.screens,
}));
vi.mock('../../foundation/stores/readDeviceSections', () => ({ readDeviceBaseInfo: (sn: Name) => DEVICES[sn] }));

test('what one of the selected screens can do is offered, whichever was selected first', () => {
  const select = (...names: Name[]) => {
    chosen.screens = names.map((sn) => ({ sn }));
    return [isOffered('t-bar'), isControllerDisplaySelected()];
  };
  expect([select('merged'), select('merged', 'switcher'), select('switcher', 'merged')]).toEqual([
    [false, false],
    [true, false],
    [true, false],
  ]);
  expect([select('display')[1], select('display', 'switcher')[1], select()[1]]).toEqual([true, false, false]);
});

import { expect, it } from 'vitest';
import {
  DEVICE_BLOCKING_STATES,
  DEVICE_LOADING_STATES,
  DeviceSort,
  DeviceWorkMode,
  ModelId,
  DeviceBusinessState as State,
} from '../../foundation/enums/device';
import { SWITCHER_MODELS } from '../../foundation/tables/modelLists';
import {
  getDeviceLoadingState,
  getDeviceSortByModel,
  getDeviceStateTip,
  hasBusyDevice,
  isDeviceBlocked,
  isSwitchModeScreen,
} from './deviceState';

it.each([
  [{ status: State.businessFree }, false, false, 'default'],
  [{ status: State.loading }, true, false, 'default'],
  [{ status: State.underUpgrade }, true, true, 'default'],
  [{ status: State.isTake }, true, false, 'takeLoading'],
  [{ status: State.isBusy }, false, false, 'default'],
  [{ status: State.isBusy, subStatus: [State.hdrDoing] }, false, false, 'default'],
  [{ status: State.isBusy, subStatus: [State.hdrDoing, State.isSceneKeyFraming] }, true, true, 'takeLoading'],
  [undefined, false, false, 'default'],
])('a device in %j is masked: %s, blocked: %s', (device, needLoading, isBlocked, loadingStyle) => {
  expect(getDeviceLoadingState(device)).toMatchObject({ needLoading, loadingStyle });
  expect(isDeviceBlocked(device)).toBe(isBlocked);
});

it('has a tip for every state that masks a device', () => {
  const masking = [...DEVICE_BLOCKING_STATES, ...DEVICE_LOADING_STATES, State.isBusy];
  expect(masking.filter((state) => !getDeviceStateTip(state))).toEqual([]);
});

it('finds a device that is not free', () => {
  expect(hasBusyDevice([{}, { status: State.businessFree }])).toBe(false);
  expect(hasBusyDevice([{}, { status: State.loading }])).toBe(true);
});

it.each([
  [[...SWITCHER_MODELS, 12345], DeviceSort.videoSwitch],
  [[ModelId.Zarn1], DeviceSort.controlDev],
  [[ModelId.Zoze3Pro], DeviceSort.videoSplicer],
  [[ModelId.KetlaPro], DeviceSort.controlVideoMerge],
])('sorts the models %j', (models, sort) => {
  expect(new Set(models.map(getDeviceSortByModel))).toEqual(new Set([sort]));
});

it('takes a super screen for a switching one when all its members are', () => {
  const isSwitching = (...modes: DeviceWorkMode[]) =>
    isSwitchModeScreen({
      screen: { isSuperScreen: true, normalScreenList: modes.map((workMode) => ({ deviceList: [{ workMode }] })) },
    });
  expect(isSwitching(DeviceWorkMode.switch, DeviceWorkMode.switch)).toBe(true);
  expect(isSwitching(DeviceWorkMode.switch, DeviceWorkMode.splicer)).toBe(false);
  expect(isSwitching()).toBe(false);
});

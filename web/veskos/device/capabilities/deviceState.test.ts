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
import { getDeviceLoadingState, getDeviceSortByModel, getDeviceStateTip, isSwitchModeScreen } from './deviceState';

it.each([
  [{ status: State.businessFree }, false, 'default'],
  [{ status: State.loading }, true, 'default'],
  [{ status: State.underUpgrade }, true, 'default'],
  [{ status: State.isTake }, true, 'takeLoading'],
  [{ status: State.isBusy }, false, 'default'],
  [{ status: State.isBusy, subStatus: [State.hdrDoing] }, false, 'default'],
  [{ status: State.isBusy, subStatus: [State.hdrDoing, State.isSceneKeyFraming] }, true, 'takeLoading'],
  [undefined, false, 'default'],
])('a device in %j is marked: %s', (device, needLoading, loadingStyle) => {
  expect(getDeviceLoadingState(device)).toMatchObject({ needLoading, loadingStyle });
});

it('has a tip for every state that marks a device', () => {
  const marking = [...DEVICE_BLOCKING_STATES, ...DEVICE_LOADING_STATES, State.isBusy];
  expect(marking.filter((state) => !getDeviceStateTip(state))).toEqual([]);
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

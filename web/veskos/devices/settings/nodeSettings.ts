import { isSuccess } from '../../api/client/serviceReply';
import {
  getNodeAntiStatic,
  getNodeFanMode,
  getNodePreference,
  postNodeAntiStatic,
  postNodeFanMode,
  postNodePreference,
} from '../../api/endpoints/nodeSettings';
import { putSystemCtrlDynamicRangConversion } from '../../api/endpoints/system';
import { deviceManager } from '../../device/core/DeviceManager';
import { retryUntilDone } from '../../device/core/Retry';
import { deviceSetting } from '../../device/settings/deviceSetting';
import { describeDevice, section } from '../../device/settings/section';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { FanMode } from '../../foundation/enums/device';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { mayDisturb } from '../../screens/timing/mayInterrupt';
import { readFanModeFeature, readPreferenceFeature } from './nodeFeatures';
import { listScreensAtStake } from './ScreensAtStake';

export const nodeIdOf = (sn: string) => readDeviceBaseInfo(sn)?.nodeId ?? DEFAULT_NODE_ID;

/**
 * Asks a device for the settings that it does not report. What the operator changes before the last answer is newer, and
 * stays. Gives whether the device has answered everything, or what it was asked about `field`.
 */
export async function loadNodeSettings(sn: string, field?: string): Promise<boolean> {
  const nodeId = nodeIdOf(sn);
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.nodeSettings]);
  const [fan, preference, antiStatic] = await Promise.all([
    readFanModeFeature('Support', sn) ? getNodeFanMode({ nodeId }, { sn }) : undefined,
    readPreferenceFeature('Support', sn) ? getNodePreference({ nodeId }, { sn }) : undefined,
    getNodeAntiStatic({ nodeId }, { sn }),
  ]);
  store({
    nodeSettings: {
      // A setting that the device does not tell now stays as it was.
      ...deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.nodeSettings),
      ...(fan && isSuccess(fan) && { fanMode: fan.data.mode }),
      ...(preference && isSuccess(preference) && { preference: preference.data.preference }),
      ...(isSuccess(antiStatic) && { antiStatic: antiStatic.data }),
    },
  });
  return Object.entries({ fanMode: fan, preference, antiStatic }).every(
    ([name, reply]) => (field && name !== field) || !reply || isSuccess<unknown>(reply) || !reply.isUnanswered,
  );
}

/**
 * Reads these settings until the device has answered. Without an answer their controls would be missing, as on a device
 * that does not have them. Gives the function that ends it.
 */
export const followNodeSettings = (sn: string): (() => void) => retryUntilDone(() => loadNodeSettings(sn));

export const fanSection = section({
  titleId: 'device-fanMode-title',
  setting: deviceSetting(DeviceStoreKey.nodeSettings, 'fanMode', {
    send: (mode, { sn }) => postNodeFanMode({ nodeId: nodeIdOf(sn), mode }, { sn }),
    load: loadNodeSettings,
  }),
  fields: [
    {
      kind: 'buttons',
      path: '',
      labelId: 'device-fanMode-title',
      isOffered: (mode) => mode !== undefined,
      options: () => [
        { value: FanMode.silent, labelId: 'device-fanMode-mode-1' },
        { value: FanMode.power, labelId: 'device-fanMode-mode-2' },
      ],
    },
  ],
});

export const preferenceSection = section({
  titleId: 'preference-settings',
  setting: deviceSetting(DeviceStoreKey.nodeSettings, 'preference', {
    send: (preference, { sn }) => postNodePreference({ nodeId: nodeIdOf(sn), preference }, { sn }),
    load: loadNodeSettings,
  }),
  fields: [
    { kind: 'switch', path: '', labelId: 'preference-settings', isOffered: (preference) => preference !== undefined },
  ],
});

export const antiStaticSection = section({
  titleId: 'device-antistatic-title',
  helpId: 'device-antistatic-title-tips',
  setting: deviceSetting(DeviceStoreKey.nodeSettings, 'antiStatic', {
    send: (antiStatic, { sn }) => postNodeAntiStatic({ nodeId: nodeIdOf(sn), ...antiStatic }, { sn }),
    load: loadNodeSettings,
  }),
  switchPath: 'enable',
  fields: [
    {
      kind: 'number',
      path: 'duration',
      labelId: 'panel-time-antistatic',
      range: () => ({ min: 1, max: 60, step: 1 }),
      unit: {
        get suffix() {
          return formatMessage({ id: 'switch-effect-time-unit' });
        },
      },
    },
  ],
});

/** The section for converting between HDR formats. A device that can do so says it in its own record. */
export const hdrSection = section({
  titleId: 'device-hdr-switch',
  setting: deviceSetting(DeviceStoreKey.baseInfo, 'dynamicRangConversion', {
    pace: 'end',
    check: (sn) => mayDisturb(listScreensAtStake([sn]), 'device-hdr-switch'),
    send: (conversion, device) => putSystemCtrlDynamicRangConversion({ dynamicRangConversion: conversion }, device),
  }),
  feature: (thing) => describeDevice(thing, 'Features.DynamicRangConversion'),
  fields: [
    {
      kind: 'switch',
      path: 'enable',
      labelId: 'device-hdr-switch',
      isOffered: (conversion) => conversion !== undefined,
    },
  ],
});

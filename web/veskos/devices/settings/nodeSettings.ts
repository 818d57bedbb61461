import { isSuccess } from '../../api/client/serviceReply';
import {
  getNodeFanMode,
  getNodePreference,
  postNodeFanMode,
  postNodePreference,
} from '../../api/endpoints/nodeSettings';
import { putSystemCtrlDynamicRangConversion } from '../../api/endpoints/system';
import { deviceManager } from '../../device/core/DeviceManager';
import { retryUntilDone } from '../../device/core/Retry';
import { untilAnswered } from '../../device/reread/drawnAhead';
import { deviceSetting } from '../../device/settings/deviceSetting';
import { describeDevice, section } from '../../device/settings/section';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { FanMode } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { mayDisturb } from '../../screens/timing/mayInterrupt';
import { loadAntiStatic } from './antiStatic';
import { readFanModeFeature, readPreferenceFeature } from './nodeFeatures';
import { listScreensAtStake } from './ScreensAtStake';

export const nodeIdOf = (sn: string) => readDeviceBaseInfo(sn)?.nodeId ?? DEFAULT_NODE_ID;

/**
 * Asks a device for the settings that it does not report. What the operator changes before the last answer is newer, and
 * stays. Gives whether the device has answered everything.
 */
export async function loadNodeSettings(sn: string): Promise<boolean> {
  const nodeId = nodeIdOf(sn);
  await untilAnswered([sn]);
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.nodeSettings]);
  const [fan, preference, antiStatic] = await Promise.all([
    readFanModeFeature('Support', sn) ? getNodeFanMode({ nodeId }, { sn }) : undefined,
    readPreferenceFeature('Support', sn) ? getNodePreference({ nodeId }, { sn }) : undefined,
    loadAntiStatic(sn, nodeId),
  ]);
  store({
    nodeSettings: {
      // A setting that the device does not tell now stays as it was.
      ...deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.nodeSettings),
      ...(fan && isSuccess(fan) && { fanMode: fan.data.mode }),
      ...(preference && isSuccess(preference) && { preference: preference.data.preference }),
    },
  });
  return [fan, preference, antiStatic].every((reply) => !reply || isSuccess(reply) || !reply.isUnanswered);
}

/**
 * Reads these settings until the device has answered. Without an answer their controls would be missing, as on a device
 * that does not have them. Gives the function that ends it.
 */
export const followNodeSettings = (sn: string): (() => void) => retryUntilDone(() => loadNodeSettings(sn));

const readBack = (things: readonly { sn: string }[]) => things.map(({ sn }) => loadNodeSettings(sn));

export const fanSection = section({
  titleId: 'device-fanMode-title',
  setting: deviceSetting(DeviceStoreKey.nodeSettings, 'fanMode', {
    send: (mode = FanMode.power, { sn }) => postNodeFanMode({ nodeId: nodeIdOf(sn), mode }, { sn }),
    readBack,
  }),
  fields: [
    {
      ...{ kind: 'buttons', path: '', labelId: 'device-fanMode-title' },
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
    send: (preference = OnOff.off, { sn }) => postNodePreference({ nodeId: nodeIdOf(sn), preference }, { sn }),
    readBack,
  }),
  fields: [
    {
      ...{ kind: 'switch', path: '', labelId: 'preference-settings' },
      isOffered: (preference) => preference !== undefined,
    },
  ],
});

/** The section for converting between HDR formats. A device that can do so says it in its own record. */
export const hdrSection = section({
  titleId: 'device-hdr-switch',
  setting: deviceSetting(DeviceStoreKey.baseInfo, 'dynamicRangConversion', {
    pace: 'end',
    check: (sn) => mayDisturb(listScreensAtStake([sn]), 'device-hdr-switch'),
    send: (conversion, device) =>
      putSystemCtrlDynamicRangConversion({ dynamicRangConversion: conversion ?? { enable: OnOff.off } }, device),
  }),
  feature: (thing) => describeDevice(thing, 'Features.DynamicRangConversion'),
  fields: [
    {
      ...{ kind: 'switch', path: 'enable', labelId: 'device-hdr-switch' },
      isOffered: (conversion) => conversion !== undefined,
    },
  ],
});

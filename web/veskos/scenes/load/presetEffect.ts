// A device that is no switcher has one effect for all its presets.
import { putSystemCtrlPresetSwitchEffect } from '../../api/endpoints/system';
import { isDeviceOnline } from '../../api/stores/devicePageState';
import { supportsPresetSwitchEffect } from '../../device/capabilities/presetFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { valueSetting } from '../../device/settings/valueSetting';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import type { SwitchEffect } from '../../foundation/types/preset';

const changeEffect = valueSetting<SwitchEffect>({
  source: Key.sceneEffectInfo,
  tag: DeviceReportTag.switchEffectTag,
  read: ({ sn }) => deviceManager.getDeviceStoreByKey(sn, Key.sceneEffectInfo),
  draw(edits) {
    for (const { sn, value } of edits) deviceManager.changeDeviceSection(sn, Key.sceneEffectInfo, () => value);
  },
  send: ([{ value }], { sn, seq }) => putSystemCtrlPresetSwitchEffect({ ...value, seq }, { sn, seq }),
});

/** Changes the effect on several devices, so that no part of a preset cuts while another one fades. */
export const updateSwitchEffect = (snList: readonly string[], change: Partial<SwitchEffect>) =>
  changeEffect(
    snList.map((sn) => ({ sn, id: 0 })),
    (now) => ({ ...now, ...change }),
  );

/** Lists the devices of the project that have such an effect and can be reached. */
export const listEffectDevices = (devices: readonly DeviceRecord[]): string[] =>
  devices.flatMap((device) => (isDeviceOnline(device) && supportsPresetSwitchEffect(device.sn) ? device.sn : []));

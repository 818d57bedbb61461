// Where a device loads a preset, and the request for it.
import type { Body } from '../../api/contract/index';
import { DeviceType, DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SceneSettingOption } from '../../foundation/enums/editor';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { OnOff } from '../../foundation/enums/screen';
import type { DeviceRecord } from '../../foundation/types/device';
import type { EditorModel } from '../../layers/layerEditorStore';
import type { SceneInfo } from './presetList';

type Device = Pick<DeviceRecord, 'type' | 'mode'> | undefined;
type LoadSettings = Pick<EditorModel, 'loadToState' | 'switchEffect' | 'enableSwap' | 'sceneSettingCheckbox'>;

export const isSplicing = (device: Device) => device?.mode?.workMode === DeviceWorkMode.splicer;

/** Whether a device can load a preset into the preview. Any other device puts a preset straight on air. */
export const loadsToPreview = (device: Device) => device?.type === DeviceType.switch && !isSplicing(device);

function getTargetRegion(device: Device, loadToState: RegionFlag) {
  if (loadsToPreview(device)) return loadToState === RegionFlag.PGM ? RegionFlag.PGM : RegionFlag.PVW;
  return device?.type && device.type !== DeviceType.splicer ? RegionFlag.PGM : RegionUsage.none;
}

/** Whether a load runs key frames. They need the effect, so without it there are none. A splicer always runs them. */
function getKeyFrameEnable(device: Device, options: LoadSettings['sceneSettingCheckbox']): OnOff {
  const { takeSpecialEffects, executeKeyframes } = SceneSettingOption;
  const isLeftOut = [takeSpecialEffects, executeKeyframes].every((option) => options.includes(option));
  return isLeftOut && !isSplicing(device) ? OnOff.off : OnOff.on;
}

/**
 * Builds the entry with which a device loads its share of a preset. `sceneSettingCheckbox` lists the options that are
 * switched OFF.
 */
export function buildApplySceneItem(
  { sn, guid, serial, switchEffect: saved }: SceneInfo,
  device: Device,
  { loadToState, switchEffect, enableSwap, sceneSettingCheckbox }: LoadSettings,
): Body<'POST vexhub/preset/apply'>[number] {
  const skipsEffect = sceneSettingCheckbox.includes(SceneSettingOption.takeSpecialEffects);
  const auxiliary = {
    keyFrame: { enable: getKeyFrameEnable(device, sceneSettingCheckbox) },
    switchEffect: { type: saved?.type || switchEffect.type, time: switchEffect.time },
    swapEnable: enableSwap,
    effect: { enable: skipsEffect ? OnOff.off : OnOff.on },
  };
  return { sn, data: { presetId: guid, serial, targetRegion: getTargetRegion(device, loadToState), auxiliary } };
}

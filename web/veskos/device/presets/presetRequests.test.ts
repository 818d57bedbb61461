/*
 * Checks the request data built for a load into the preview, across device types, work modes and
 * switched-off options.
 */
import { expect, test } from 'vitest';
import { DeviceType, DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SceneSettingOption } from '../../foundation/enums/editor';
import type { SceneInfo } from './presetList';
import { buildApplySceneItem } from './presetRequests';

const { takeSpecialEffects, executeKeyframes } = SceneSettingOption;
/**
 * The saved type 0 counts as unset, so the type 1 of the settings is expected. The time is 500,
 * since the saved 900 is never used.
 */
const SHARE = { sn: 'A', guid: 'A-p1', serial: 1, switchEffect: { type: 0, time: 900 } } as SceneInfo;

// The third column lists options that are switched off. Key frames stop when both are listed,
// except in splicer mode. Region 4 needs a switcher that is not splicing; the others get 2, or 0
// for a splicer.
test.each([
  [DeviceType.switch, DeviceWorkMode.switch, [], { region: 4, keyFrame: 1, effect: 1 }],
  [DeviceType.switch, DeviceWorkMode.switch, [executeKeyframes], { region: 4, keyFrame: 1, effect: 1 }],
  [
    DeviceType.switch,
    DeviceWorkMode.switch,
    [executeKeyframes, takeSpecialEffects],
    { region: 4, keyFrame: 0, effect: 0 },
  ],
  [
    DeviceType.switch,
    DeviceWorkMode.splicer,
    [executeKeyframes, takeSpecialEffects],
    { region: 2, keyFrame: 1, effect: 0 },
  ],
  [DeviceType.controlMerge, DeviceWorkMode.switch, [], { region: 2, keyFrame: 1, effect: 1 }],
  [DeviceType.splicer, DeviceWorkMode.splicer, [], { region: 0, keyFrame: 1, effect: 1 }],
])('a load into the preview, for type %i in mode %i with %j', (type, workMode, sceneSettingCheckbox, wanted) => {
  const switchEffect = { type: 1, time: 500 };
  const settings = { loadToState: RegionFlag.PVW, switchEffect, enableSwap: 1, sceneSettingCheckbox };
  expect(buildApplySceneItem(SHARE, { type, mode: { workMode } }, settings).data).toEqual({
    presetId: 'A-p1',
    serial: 1,
    targetRegion: wanted.region,
    auxiliary: {
      keyFrame: { enable: wanted.keyFrame },
      effect: { enable: wanted.effect },
      switchEffect,
      swapEnable: 1,
    },
  });
});

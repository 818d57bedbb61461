/*
 * Saves what a region shows now as a preset, points the preset groups at its new guid and reports
 * the result. The old guid has to be looked up before storePreset, which drops the preset of that
 * serial from the list. The reports come last, when list, groups and shown regions agree.
 */
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { toPresetRecord } from './presetRecords';
import { reportShownPresets, showPreset } from './shownPresets';
import { type PresetWish, storePreset } from './storePreset';

/** Saves a preset. An overwritten one gets no deletion report: the console would drop its serial on every device. */
export function savePreset(step: Step, device: DeviceState, wish: PresetWish): void {
  const replacedGuid = device.presetList.find(({ serial }) => serial === wish.serial)?.guid;
  const preset = storePreset(device, device, wish);
  for (const group of step.state.presetGroups) {
    group.presets = group.presets.map((guid) => (guid === replacedGuid ? preset.guid : guid));
  }
  for (const { screenId } of preset.screens) showPreset(device, screenId, preset.sourceRegion, preset.guid);
  // Set ahead of the reports, so that updateCurrentRegions finds this preset unchanged and
  // reportShownPresets lists just the others.
  if (preset.screens.length > 0) preset.currentRegion |= preset.sourceRegion;
  step.report(device, DeviceReportTag.sceneCreateTag, toPresetRecord(device, preset));
  step.report(device, DeviceReportTag.presetCreateTag, { list: [{ presetId: preset.presetId }] });
  reportShownPresets(step, device);
}

import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { TakeReportStatus } from '../../../web/veskos/foundation/enums/presets';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { PresetDetail } from '../../../web/veskos/foundation/types/preset';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { forgetLayerKeys } from '../desk/forgetLayerKeys';
import { workFor } from '../deviceStatus';
import { requireResources } from '../layers/assessLayers';
import { listLayers } from '../layers/findLayers';
import { reportLayerList, reportScreenResources } from '../layers/layerReports';
import { refuse } from '../Refusal';
import { findScreen } from '../screens/lookups';
import { durationOf, hasPreview, reportTake } from '../screens/transitions';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { restoreSettings, type StoredPreset } from './presetParams';
import { getPreset } from './presetRecords';
import { restoreLayers } from './restoreLayers';
import { reportShownPresets, showPreset } from './shownPresets';

type Load = Body<'POST vexhub/preset/apply'>[number]['data'];

export const PREVIEW_LOAD_MS = 100;

/** Loads a preset into one region. The console's next load, cut or take waits for the reports in this order. */
export function loadPreset(step: Step, device: DeviceState, { presetId, targetRegion, auxiliary }: Load): void {
  const { sn } = device.baseInfo;
  // The load goes on with this copy, also when the preset is deleted or saved anew meanwhile.
  const preset = snapshot(getPreset(device, presetId));
  const region = targetRegion === RegionFlag.PVW ? RegionFlag.PVW : RegionFlag.PGM;
  const screens = listRemainingScreens(device, preset);
  for (const screen of screens) requireLoadable(device, screen, region, preset);

  const goesOnAir = region === RegionFlag.PGM;
  const guids = screens.map(({ guid }) => guid);
  const hasEffect = auxiliary?.effect?.enable ?? true;
  const takeMs = hasEffect ? durationOf(auxiliary?.switchEffect ?? preset.switchEffect) : 0;
  const durationMs = goesOnAir ? takeMs : PREVIEW_LOAD_MS;
  const status = goesOnAir ? DeviceBusinessState.isTake : DeviceBusinessState.isScenePresets;

  const finish = (then: Step, held: DeviceState) => {
    if (goesOnAir) reportTake(then, held, TakeReportStatus.End, guids);
    play(then, held, region, preset);
  };
  const screenIds = screens.map(({ screenId }) => screenId);
  workFor(step, device, status, durationMs, finish, [], screenIds);
  step.report(device, DeviceReportTag.presetApplyTag, {
    list: [{ screenIds: screens.map(({ screenId }) => screenId), presetId: preset.guid }],
  });
  if (goesOnAir) reportTake(step, device, TakeReportStatus.Start, guids);
  step.later(durationMs, (then) => {
    reportShownPresets(then, then.getDevice(sn));
    reportScreenResources(then, then.getDevice(sn));
  });
}

const listRemainingScreens = (device: DeviceState, preset: PresetDetail) =>
  preset.screens.flatMap(({ screenId }) => findScreen(device, screenId) ?? []);

function requireLoadable(
  device: DeviceState,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  preset: PresetDetail,
): void {
  if (region === RegionFlag.PVW && !hasPreview(device, screen)) refuse(`screen ${screen.guid} has no preview`);
  const loaded = { ...device, layerList: snapshot(device.layerList) };
  restoreLayers(loaded, screen, region, preset);
  requireResources(loaded, listLayers(loaded, screen.screenId, region));
}

function play(step: Step, device: DeviceState, region: RegionFlag, preset: StoredPreset): void {
  const screens = listRemainingScreens(device, preset);
  const exchanges = screens.map((screen) => {
    showPreset(device, screen.screenId, region, preset.guid);
    screen.tbar.percent = 0;
    return restoreLayers(device, screen, region, preset);
  });
  const deleteLayers = exchanges.flatMap((exchange) => exchange.deleteLayers);
  forgetLayerKeys(step.state, device, (bound) => deleteLayers.some(({ layerId }) => layerId === bound.layerId));
  step.report(device, DeviceReportTag.scenePlayTag, {
    deleteLayers,
    createLayers: exchanges.flatMap(({ createLayers }) => createLayers),
    selectScreens: screens.map(({ screenId, guid }) => ({ screenId, guid })),
  });
  reportLayerList(step, device);
  restoreSettings(step, device, preset);
}

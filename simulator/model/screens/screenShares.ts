import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { deleteLiveBkgs } from '../interfaces/liveBackgrounds';
import { addBackgroundLayers } from '../layers/addLayer';
import { listLayers } from '../layers/findLayers';
import { refreshLayerSources } from '../layers/layerReports';
import { removeLayers } from '../layers/regionLayers';
import { settleTopology } from '../led/settleTopology';
import { forgetShownPresets, reportShownPresets } from '../presets/shownPresets';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { blankScreen } from './blankScreen';
import { findScreen, findScreenByGuid } from './lookups';
import { markOutputs } from './outputMarks';
import { reportScreens } from './screenRecords';

/** Adds a screen to a device, without outputs and under an id of its own. The rest is as on the model. */
export function addShare(device: DeviceState, model: DeviceScreenInfo): DeviceScreenInfo {
  const { sn, mode } = device.baseInfo;
  if (!mode) refuse(`device ${sn} cannot carry a screen`);
  if (findScreenByGuid(device, model.guid)) refuse(`device ${sn} is on this screen already`);

  const screenId = nextScreenId(device);
  const { screenIdObj, mosaic } = blankScreen({ ...model, screenId });
  const screen = snapshot({ ...model, screenId, screenIdObj, mosaic, canvasInfoList: undefined });
  device.lastScreenId = screenId;
  device.screenList.push(screen);
  addBackgroundLayers(device, screen);
  if (screen.type === ScreenType.LED) adoptFreeCanvases(device, screenId);
  return screen;
}

export const nextScreenId = ({ lastScreenId, screenList }: DeviceState) =>
  Math.max(lastScreenId, ...screenList.map(({ screenId }) => screenId)) + 1;

/** Removes screens with their layers. Outputs and canvases are free again, and presets keep what they hold. */
export function removeShares(step: Step, device: DeviceState, screens: DeviceScreenInfo[]): void {
  const guids = screens.map(({ guid }) => guid);
  const deletedLayers = screens.flatMap(({ screenId }) => removeLayers(device, listLayers(device, screenId)));
  for (const { screenId } of screens) forgetShownPresets(device, screenId);
  device.screenList = device.screenList.filter(({ guid }) => !guids.includes(guid));
  const liveBkgs = device.liveBkgSourceList.filter(({ screenGuid }) => guids.includes(screenGuid));
  device.subScreenList = device.subScreenList.filter(({ screenGuid }) => !guids.includes(screenGuid));
  device.planList = device.planList.filter(({ screenId }) => !screens.some((screen) => screen.screenId === screenId));
  device.cabinetGroups = device.cabinetGroups.filter(({ guid }) => !guids.includes(guid));

  reportScreens(step, device, DeviceReportTag.deleteNormalScreenTag, screens, () => ({}));
  if (deletedLayers.length > 0) step.report(device, DeviceReportTag.deleteLayerTag, deletedLayers);
  markOutputs(step, device);
  refreshLayerSources(step, device);
  reportShownPresets(step, device);
  deleteLiveBkgs(step, device, liveBkgs);
}

/** Gives a screen the free canvases of its device. Those of other screens stay there. */
function adoptFreeCanvases(device: DeviceState, screenId: number): void {
  for (const canvas of device.canvasList) {
    if (!findScreen(device, canvas.screenId)) canvas.screenId = screenId;
  }
  settleTopology(device);
}

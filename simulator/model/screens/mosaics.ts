import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { EdgeFusionMode, OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo, MosaicOutput } from '../../../web/veskos/foundation/types/screen';
import { listWritable } from '../deviceStatus';
import { getInterface, isOutput } from '../interfaces/lookups';
import { addBackgroundLayers } from '../layers/addLayer';
import { listLayers } from '../layers/findLayers';
import { reportLayerList, reportScreenResources } from '../layers/layerReports';
import { fitLayersToScreen } from '../layers/layerWindows';
import { removeLayers } from '../layers/regionLayers';
import { forgetShownPresets, reportShownPresets } from '../presets/shownPresets';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { getOwnShares, getScreenByGuid, type Share } from './lookups';
import { boundingWindow, isRegularGrid } from './mosaicGeometry';
import { markOutputs } from './outputMarks';
import { requireRotatable } from './rotation';
import { reportMosaics, reportScreenList, reportScreens } from './screenRecords';

type MosaicChange = Body<'PUT vexhub/screen/mosaic'>[number];
type MosaicWish = MosaicChange['mosaicList'][number]['mosaic'];

/** Changes the outputs of screens. An output may go from one screen to another within one request. */
export function changeMosaics(step: Step, changes: MosaicChange[]): void {
  const changed = new Map<DeviceState, DeviceScreenInfo[]>();
  for (const { guid, screenIdObj, mosaicList } of changes) {
    for (const { sn, mosaic } of listWritable(mosaicList, (share) => step.getDevice(share.sn))) {
      const device = step.getDevice(sn);
      const screen = getScreenByGuid(device, guid);
      const hasOutputs = mosaicList.some((share) => share.mosaic.outputs.length > 0);
      layOut(device, screen, mosaic);
      if (hasOutputs) setType(step, device, screen, screenIdObj?.type || screen.type || ScreenType.normal);
      changed.set(device, [...(changed.get(device) ?? []), screen]);
    }
  }
  for (const { guid } of changes) leaveBasicBlending(step, guid, changed);
  for (const [device, screens] of changed) {
    requireSingleUse(device);
    settleMosaics(step, { device, screens });
  }
}

/** Has the outputs feathered one by one where one overlap no longer fits them all, for lack of a regular grid. */
function leaveBasicBlending(step: Step, guid: string, changed: Map<DeviceState, DeviceScreenInfo[]>): void {
  const shares = getOwnShares(step.state, guid);
  if (isRegularGrid(shares.flatMap(({ screen }) => screen.mosaic.outputs))) return;
  for (const { device, screen } of shares) {
    const { edgeFusion, mosaic } = screen;
    if (!edgeFusion.enable || edgeFusion.mode !== EdgeFusionMode.basic) continue;
    edgeFusion.mode = EdgeFusionMode.advanced;
    for (const output of mosaic.outputs) Object.assign(output, { feather: [], area: [] });
    const known = changed.get(device) ?? [];
    if (!known.includes(screen)) changed.set(device, [...known, screen]);
    reportScreens(step, device, DeviceReportTag.screenEdgeFusionModeTag, [screen], () => edgeFusion);
  }
}

/** Adjusts windows, backgrounds and marks after outputs have come, gone or moved, and reports everything. */
export function settleMosaics(step: Step, { device, screens }: Share): void {
  const layersBefore = JSON.stringify(device.layerList);
  for (const screen of screens) {
    const { mosaic } = screen;
    mosaic.interfaceId = mosaic.outputs[0]?.interfaceId ?? 0;
    // The window of an LED screen comes from its canvases.
    if (screen.type !== ScreenType.LED) mosaic.window = boundingWindow(mosaic.outputs);
    addBackgroundLayers(device, screen);
    fitLayersToScreen(device, screen);
  }
  reportMosaics(step, device, screens);
  reportScreenList(step, device);
  markOutputs(step, device);
  if (JSON.stringify(device.layerList) !== layersBefore) reportLayerList(step, device);
  reportScreenResources(step, device);
}

/** Changes the type of a screen. Its layers go, because those of one type cannot lie on another. */
function setType(step: Step, device: DeviceState, screen: DeviceScreenInfo, type: ScreenType): void {
  if (screen.type === type) return;
  screen.type = type;
  screen.screenIdObj.type = type;
  const deleted = removeLayers(device, listLayers(device, screen.screenId));
  if (deleted.length > 0) step.report(device, DeviceReportTag.deleteLayerTag, deleted);
  forgetShownPresets(device, screen.screenId);
  reportShownPresets(step, device);
}

function layOut(device: DeviceState, screen: DeviceScreenInfo, { outputs, splice, isShowRect }: MosaicWish): void {
  const { mosaic } = screen;
  if (screen.type === ScreenType.LED) refuse('an LED screen is made of cabinets');
  if (mosaic.outputs.length === 0 && outputs[0]) {
    const { presetThumbTiming, presetTiming, timingSelect } = getInterface(device, outputs[0].interfaceId);
    Object.assign(screen, snapshot({ thumbTiming: presetThumbTiming, timing: presetTiming, timingSelect }));
  }
  mosaic.outputs = outputs.map((output) => toOutput(device, output));
  Object.assign(mosaic.splice, splice);
  if (isShowRect !== undefined) mosaic.isShowRect = isShowRect ? OnOff.on : OnOff.off;
}

function toOutput(device: DeviceState, wish: MosaicWish['outputs'][number]): MosaicOutput {
  const { interfaceId, pos, crop, feather = [], area = [], rotate = { enable: OnOff.off, angle: 0 } } = wish;
  const record = getInterface(device, interfaceId);
  if (!isOutput(record)) refuse(`interface ${interfaceId} is no output`);
  if (crop.width === 0 || crop.height === 0) refuse(`output ${interfaceId} shows nothing`);
  if (rotate.enable) requireRotatable(record.interfaceId, record.presetThumbTiming);
  return { interfaceId, interfaceOnline: OnOff.on, name: record.general.name, pos, crop, feather, rotate, area };
}

function requireSingleUse({ screenList }: DeviceState): void {
  const ids = screenList.flatMap(({ mosaic }) => mosaic.outputs.map(({ interfaceId }) => interfaceId));
  const doubled = ids.find((id, index) => ids.indexOf(id) !== index);
  if (doubled !== undefined) refuse(`output ${doubled} is in use`);
}

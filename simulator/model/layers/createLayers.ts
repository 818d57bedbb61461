/*
 * Makes layers, either from a description or as copies of existing ones. Both paths first put all
 * new layers into the device, then check the cards and the multiviewer windows for the whole
 * batch, and report last. Backgrounds are the exception among created layers: they exist already,
 * so they are switched on and reported as changed instead of new. A copy starts as a plain new
 * layer and then takes over the look of its original, and its cut layer if there is one.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import type { CreatedLayer } from '../../../web/veskos/api/contract/layers/placement';
import { LayerTypeBit, type RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { AspectLock } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import { refuse } from '../Refusal';
import { getScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { addLayer, addOsdLayer } from './addLayer';
import { requireResources } from './assessLayers';
import { changeSource } from './changeSource';
import { changeCutFill } from './cutAndFill';
import { findCutLayer, getScreenOfLayer, isBackground, isCutLayer, isOsdLayer, listLayers } from './findLayers';
import { type DeviceRequest, getEntryLayer, requireOwnEntry } from './layerEntries';
import { reportLayerSources, reportLayerSwitches, reportScreenResources } from './layerReports';
import { setLayerWindow } from './layerWindows';
import { requireFreeWindows } from './multiviewerWindows';

type NewLayer = Exclude<Body<'PUT layers/create'>, unknown[]>;
type CopyEntry = Body<'PUT layers/copy'>[number];

export function createLayers(request: DeviceRequest<Body<'PUT layers/create'>>): CreatedLayer[] {
  const { device, body } = request;
  // The body may be one entry or a list, and `flat` brings both to a list.
  const layers = [body].flat().map((entry) => createLayer(device, entry));
  // The check comes after the whole batch is made, because layers that fit one by one may be too
  // many together.
  requireResources(device, layers);
  requireFreeWindows(device, layers);
  const backgrounds = layers.filter(isBackground);
  reportLayerSources(request, device, backgrounds);
  reportLayerSwitches(request, device, backgrounds);
  reportNewLayers(
    request,
    device,
    layers.filter((layer) => !isBackground(layer)),
  );
  // The answer lists the ids of the text components of an OSD, so that the caller can address
  // them. Other layers get an empty list.
  return layers.map((layer) => ({
    ...layer,
    components: layer.osd?.osdInfo.text?.components.map(({ componentId }) => ({ componentId })) ?? [],
  }));
}

/** Copies layers. A cut layer is copied with its fill layer, whether it has an entry or not. */
export function copyLayers(request: DeviceRequest<CopyEntry[]>): void {
  const { device, body } = request;
  const copies = body.flatMap((entry) => {
    const original = getEntryLayer(device, entry);
    // An entry for a cut layer adds nothing, as the entry of its fill layer makes that copy. A cut
    // layer sent without its fill layer is therefore not copied.
    return isCutLayer(original) ? [] : copyLayer(device, original, entry);
  });
  requireResources(device, copies);
  requireFreeWindows(device, copies);
  reportNewLayers(request, device, copies);
}

function reportNewLayers(step: Step, device: DeviceState, layers: LayerRecord[]): void {
  // A batch of backgrounds alone ends here, without an empty report of new layers.
  if (layers.length === 0) return;
  step.report(device, DeviceReportTag.createLayerTag, layers);
  reportScreenResources(step, device);
}

function createLayer(device: DeviceState, entry: NewLayer): LayerRecord {
  requireOwnEntry(device, entry);
  const { layerIdObj, window, general, namePrefix } = entry;
  const { type, sceneType, attachScreenId } = layerIdObj;
  if (type === LayerTypeBit.cut) refuse('a cut layer comes with its fill layer');
  const screen = getScreen(device, attachScreenId);
  const draft = { type, window, namePrefix, name: general?.name };
  const layer =
    type === LayerTypeBit.bkg
      ? switchBackgroundOn(device, attachScreenId, sceneType)
      : type === LayerTypeBit.osd
        ? addOsdLayer(device, screen, sceneType, draft)
        : addLayer(device, screen, sceneType, draft);
  // The layer is made without a source, so that the chosen one passes the checks of `changeSource`
  // and an OSD layer gets its contents.
  changeSource(device, layer, entry.source);
  layer.aspectRatio.locked = entry.locked ?? AspectLock.unlock;
  layer.keyPosition = entry.keyPosition ?? null;
  return layer;
}

/** Switches the background of a region on. Each region has one such layer, which is there already. */
function switchBackgroundOn(device: DeviceState, screenId: number, region: RegionFlag): LayerRecord {
  const layer =
    listLayers(device, screenId, region).find(isBackground) ?? refuse(`screen ${screenId} has no background`);
  layer.enable = OnOff.on;
  return layer;
}

function copyLayer(
  device: DeviceState,
  original: LayerRecord,
  { window, flipType, namePrefix }: CopyEntry,
): LayerRecord[] {
  if (isBackground(original) || isOsdLayer(original)) refuse('a region has only one such layer');
  const { type, sceneType } = original.layerIdObj;
  // `addLayer` gives the copy an id, serial and place in the stack of its own, which `takeLook`
  // then leaves alone.
  const copy = addLayer(device, getScreenOfLayer(device, original), sceneType, { type, window, namePrefix });
  takeLook(copy, original);
  copy.general.flipType = flipType;
  // `takeLook` has just overwritten the window with that of the original, so the asked one has to
  // be set again. The flip type above is set late for the same reason.
  setLayerWindow(device, copy, window);

  const originalCut = findCutLayer(device, original);
  if (!originalCut) return [copy];
  // Switching cut and fill on makes sure that the copy has a cut layer to take the look. The
  // values of the original cut layer follow at the end, and the result holds the cut layer too, so
  // it is checked and reported with its fill layer.
  changeCutFill(device, copy, { enable: OnOff.on });
  const cut = findCutLayer(device, copy);
  if (cut) takeLook(cut, originalCut);
  return changeCutFill(device, copy, originalCut.cutFill);
}

/** Copies all but what makes the copy a layer of its own. */
function takeLook(copy: LayerRecord, original: LayerRecord): void {
  // These values are read before the assignment, which replaces them in the copy. `general` still
  // points to the old object afterwards, so the copy keeps the name it was made with. A copy of a
  // frozen layer starts unfrozen.
  const { layerId, layerIdObj, serial, zorder, isLock, cutId, fillId, keyPosition, general } = copy;
  Object.assign(copy, snapshot(original), { layerId, layerIdObj, serial, zorder, isLock, cutId, fillId, keyPosition });
  Object.assign(copy.general, { name: general.name, isFreeze: OnOff.off });
}

/*
 * Answers the requests that list, create, delete, place, restack, switch and lock layers or give
 * them a source. A handler that writes usually finds the layers of the request's entries, changes
 * their records in place and then reports the fields that changed. The order matters: old values
 * are read before a change, and reports are made after it. Source and switch changes to
 * backgrounds are also carried to the other devices of the screen.
 */
import type { LAYER_PLACEMENT_ENDPOINTS } from '../../../web/veskos/api/contract/layers/placement';
import { LayerScaleMode } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import { requireWritable } from '../deviceStatus';
import type { Handlers } from '../handler';
import { getWritableShares } from '../screens/lookups';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { changeSource } from './changeSource';
import { copyLayers, createLayers } from './createLayers';
import { deleteLayers } from './deleteLayers';
import { isOsdLayer, listLayers } from './findLayers';
import {
  type DeviceRequest,
  getEntryLayer,
  type LayerEntry,
  requireUnlocked,
  setsField,
  writeEntries,
} from './layerEntries';
import {
  reportLayerResources,
  reportLayerSources,
  reportLayerSwitches,
  reportLayers,
  withResourceReport,
} from './layerReports';
import { getScaledWindow, type LayerMove, moveLayers, restackLayer } from './moveLayers';
import { passOnBackgrounds } from './passOnBackgrounds';

export const placementHandlers: Handlers<typeof LAYER_PLACEMENT_ENDPOINTS> = {
  /** Lists layers. A type or screen id of 0 asks for all. */
  'GET layers/list-detail': ({ device, query: { type, attachScreenId, layerId } }) => ({
    list: device.layerList.filter(
      (layer) =>
        (!type || (layer.layerIdObj.type & type) !== 0) &&
        (!attachScreenId || layer.layerIdObj.attachScreenId === attachScreenId) &&
        (layerId === undefined || layer.layerId === layerId),
    ),
  }),

  'GET vexhub/layers/list-detail': ({ state, body: guids, headers }) => ({
    list: Object.values(state.devices)
      .filter(({ baseInfo, screenList }) => baseInfo.online && screenList.some(({ guid }) => guids.includes(guid)))
      .map(({ baseInfo, layerList }) => ({
        sn: baseInfo.sn,
        layerDetailInfo: { list: layerList.filter(({ layerIdObj }) => guids.includes(layerIdObj.screenGuid)) },
      })),
    seq: Number(headers.seq) || 0,
  }),

  'PUT layers/create': createLayers,
  'PUT layers/copy': copyLayers,

  'DELETE layers'(request) {
    // All entries are looked up before the first layer is removed, so the lookups see the full
    // list.
    const layers = request.body.map((entry) => getEntryLayer(request.device, entry));
    deleteLayers(request, request.device, layers);
  },

  'POST vexhub/layers/clear'(request) {
    for (const { screenGuid, sceneType } of request.body) {
      // A screen can be spread over several devices, so each share is cleared on its own device,
      // and only in the region that was asked for.
      for (const { device, screens } of getWritableShares(request.state, [screenGuid])) {
        const layers = screens.flatMap(({ screenId }) => listLayers(device, screenId, sceneType));
        deleteLayers(request, device, layers);
      }
    }
  },

  'PUT layers/window'(request) {
    const { device, body } = request;
    const moves = body.map((entry): LayerMove => [requireUnlocked(getEntryLayer(device, entry)), entry.window]);
    // Runs while the old scale modes are still in place, so a refused move stops the handler
    // before any mode is changed.
    moveLayers(request, device, moves);
    // A layer that was placed by hand no longer follows its scale mode.
    const freed = moves.map(([layer]) => layer).filter(({ scale }) => scale.mode !== LayerScaleMode.custom);
    // `freed` was gathered before this loop; filtering afterwards would find no layer, since all
    // would be custom by then.
    for (const { scale } of freed) scale.mode = LayerScaleMode.custom;
    reportScaleModes(request, device, freed);
  },

  'PUT layers/scale-mode'(request) {
    const { device } = request;
    const layers = writeEntries(request, (layer, { mode }) => {
      requireUnlocked(layer).scale.mode = mode;
    });
    reportScaleModes(request, device, layers);
    // A custom layer keeps its window, so there is nothing to move. For the others the new mode is
    // already written, and getScaledWindow reads it from the record.
    const placed = layers.filter(({ scale }) => scale.mode !== LayerScaleMode.custom);
    moveLayers(
      request,
      device,
      placed.map((layer) => [layer, getScaledWindow(device, layer)]),
    );
  },

  'PUT layers/zorder'(request) {
    const { device } = request;
    const layers = writeEntries(request, (layer, { zorder }) =>
      restackLayer(device, requireUnlocked(layer), zorder.para),
    );
    // Restacking renumbers the whole stack, so layers that the request did not name can change
    // too. The map holds each touched region once: three entries in the same region of screen 2
    // lead to one report for it.
    const regions = new Map(
      layers.map(({ layerIdObj: place }) => [`${place.attachScreenId} ${place.sceneType}`, place]),
    );
    for (const { attachScreenId, sceneType } of regions.values()) {
      // OSD layers are left out of the stacking report.
      const region = listLayers(device, attachScreenId, sceneType).filter((layer) => !isOsdLayer(layer));
      reportLayers(request, device, DeviceReportTag.layerZOrderTag, region, ({ zorder }) => ({
        zorder: { para: zorder },
      }));
    }
  },

  'PUT layers/aspect-ratio'(request) {
    const layers = writeEntries(request, (layer, { aspectRatio, locked }) => {
      layer.aspectRatio = { aspectRatio, locked };
    });
    reportLayers(request, request.device, DeviceReportTag.layerAspectRatioTag, layers, ({ aspectRatio }) => ({
      aspectRatio,
    }));
  },

  'PUT layers/source'(request) {
    const { device } = request;
    // The source changes and their reports all run inside this callback.
    withResourceReport(request, device, () => {
      const resized: LayerRecord[] = [];
      const layers = writeEntries(request, (layer, { source }) => {
        // Read before changeSource, which changes the layer in place; only a layer whose capacity
        // differs afterwards counts as resized.
        const { capacity } = requireUnlocked(layer).general;
        changeSource(device, layer, source);
        if (layer.general.capacity !== capacity) resized.push(layer);
      });
      reportLayerSources(request, device, layers);
      // Only layers that now show a solid colour are passed on, and passOnBackgrounds narrows them
      // further to backgrounds.
      const coloured = layers.filter(({ source }) => source.general.sourceType === LayerSourceType.solidColorBKG);
      const others = passOnBackgrounds(request, device, coloured, (from, to) => {
        // Each device gets its own copy, so a later change in place on one does not show on
        // another.
        to.source = snapshot(from.source);
      });
      for (const [other, changed] of others) reportLayerSources(request, other, changed);
      reportLayerResources(request, device, resized);
      // The OSD content is reported along with the source for each layer that has any.
      const withOsd = layers.filter(({ osd }) => osd);
      reportLayers(request, device, DeviceReportTag.layerOsdTag, withOsd, ({ osd }) => ({ osd }));
    });
  },

  'PUT layers/select'({ device, body }) {
    // Replaces the whole selection. Entries with `selected` off are dropped before the lookup, so
    // a request that selects nothing clears the list.
    device.selectedLayerIds = body
      .filter(({ selected }) => selected)
      .map((entry) => getEntryLayer(device, entry).layerId);
  },

  'PUT layers/lock': setsField('isLock', DeviceReportTag.layerLockTag),
  'PUT layers/switch'(request) {
    // The argument switchLayers(request) is evaluated first, so the first device is already
    // switched and reported when its `enable` is copied to the others.
    const others = passOnBackgrounds(request, request.device, switchLayers(request), (from, to) => {
      to.enable = from.enable;
    });
    for (const [other, changed] of others) reportLayerSwitches(request, other, changed);
  },

  'PUT vexhub/layers/switch'(request) {
    // One request may name several devices. The set gives each serial number once, and its entries
    // are handled together, so three entries for two devices make two rounds.
    for (const sn of new Set(request.body.map((entry) => entry.sn))) {
      const body = request.body.filter((entry) => entry.sn === sn);
      // The copied request carries the device and entries of this round, so switchLayers writes
      // and reports there. Backgrounds are not passed on here.
      switchLayers({ ...request, body, device: requireWritable(request.getDevice(sn)) });
    }
  },
};

/**
 * Gives back the switched layers, so that the caller can pass backgrounds on.
 */
function switchLayers(request: DeviceRequest<(LayerEntry & { enable: OnOff })[]>): LayerRecord[] {
  const layers = writeEntries(request, (layer, { enable }) => {
    layer.enable = enable;
  });
  reportLayerSwitches(request, request.device, layers);
  return layers;
}

function reportScaleModes(step: Step, device: DeviceState, layers: LayerRecord[]): void {
  reportLayers(step, device, DeviceReportTag.layerScaleModeTag, layers, ({ scale }) => ({ mode: scale.mode }));
}

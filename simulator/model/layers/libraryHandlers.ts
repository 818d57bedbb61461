/*
 * Holds the request handlers for layer templates, layer presets and on-screen-display lists,
 * working directly on the state of the device in the request. Ids sent by the caller are first
 * resolved to held objects, and a template, preset or screen that can't be found ends in `refuse`.
 * Applying a template or preset changes layers, then checks resources on the changed result, then
 * reports the layer list and screen resources. The two libraries live in `mvrTemplateList` and
 * `layerPresetList`, from which the next id is also worked out.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import type { LAYER_LIBRARY_ENDPOINTS } from '../../../web/veskos/api/contract/layers/library';
import type { EditTargetKind } from '../../../web/veskos/foundation/enums/deviceData';
import { AspectLock, LayerTemplateType } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerTemplate } from '../../../web/veskos/foundation/types/layerTemplate';
import { evenWhileBusy, type Handlers } from '../handler';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import { findScreenByGuid } from '../screens/lookups';
import type { DeviceState, ServiceState } from '../state';
import { snapshot } from '../transact';
import { applyLayerPreset } from './applyLayerPreset';
import { applyTemplate } from './applyTemplate';
import { assessLayers, placementOf, requireResources } from './assessLayers';
import { findCutLayer, getLayer } from './findLayers';
import { requireUnlocked } from './layerEntries';
import { reportLayerList, reportScreenResources } from './layerReports';
import { requireFreeWindows } from './multiviewerWindows';

const { CUSTOMER, ALL } = LayerTemplateType;

export const libraryHandlers: Handlers<typeof LAYER_LIBRARY_ENDPOINTS> = {
  'GET layers/template': ({ device, query }) => listTemplates(device, query.moduleType),

  'PUT layers/template/create'({ device, body }) {
    // Ids are counted per module type, so two module types can both hold a template 1. Lookups
    // must therefore match the module type as well as the id.
    const templateId = getNextId(listTemplates(device, body.moduleType).map((template) => template.templateId));
    device.mvrTemplateList.push(toTemplate(templateId, body));
  },

  'PUT layers/template'({ device, body }) {
    // The held object is overwritten in place, keeping its position in the list. Optional parts
    // left out of the body fall back to the defaults of `toTemplate` instead of keeping their old
    // values.
    Object.assign(getTemplate(device, body, CUSTOMER), toTemplate(body.templateId, body));
  },

  'DELETE layers/template'({ device, body }) {
    // Every entry is resolved before the list is replaced, so one unknown id refuses the request
    // with nothing removed. Matching is by object identity, which makes a repeated entry harmless.
    const doomed = body.map((entry) => getTemplate(device, entry, CUSTOMER));
    device.mvrTemplateList = device.mvrTemplateList.filter((template) => !doomed.includes(template));
  },

  'PUT layers/template/select'(request) {
    const { device, body } = request;
    const { templateId, templateType, moduleType } = body;
    const screen = findScreenByGuid(device, body.guid) ?? refuse(`no screen ${body.guid}`);
    const layers = applyTemplate(device, screen, body.sceneType, getTemplate(device, body, templateType));
    // Both checks take the layers `applyTemplate` returns, so they have to follow it.
    requireResources(device, layers);
    requireFreeWindows(device, layers);
    for (const layer of layers) layer.aspectRatio.locked = body.locked ?? AspectLock.unlock;
    // The screen keeps only the three keys that `getTemplate` needs to find the template, not its
    // contents.
    screen.template = { id: templateId, type: templateType, moduleType };
    request.report(device, DeviceReportTag.screenTemplateTag, { screenId: screen.screenId, templateId, templateType });
    reportLayerList(request, device);
    reportScreenResources(request, device);
  },

  'GET vexhub/layers/layer-preset/list-detail': ({ state, query }) => ({
    list: Object.values(state.devices)
      .filter(({ baseInfo }) => baseInfo.online && baseInfo.projectInfo.identify === query.projectId)
      .map(({ baseInfo, layerPresetList }) => ({ sn: baseInfo.sn, layerPresetDetailInfo: { list: layerPresetList } })),
  }),

  'PUT layers/layer-preset/create'({ device, body }) {
    for (const preset of body) {
      // The names are listed afresh for each preset, so a second preset in the same body is also
      // checked against the first.
      requireFreeName(preset.general.name, listPresetNames(device));
      const layerPresetId = getNextId(device.layerPresetList.map((held) => held.layerPresetId));
      // The new id comes after the spread and so wins over any id sent along; `index` is set to
      // the same number.
      device.layerPresetList.push({ ...preset, layerPresetId, general: { ...preset.general, index: layerPresetId } });
    }
  },

  'PUT layers/layer-preset/apply-modify'({ device, body }) {
    for (const {
      layerPresetId,
      general: { name, labelColor },
    } of body) {
      const { general } = getLayerPreset(device, layerPresetId);
      // The preset's own name is in the list, so an unchanged name must skip the check or a mere
      // colour change would clash with itself.
      if (name !== general.name) requireFreeName(name, listPresetNames(device));
      Object.assign(general, { name, labelColor });
    }
  },

  'DELETE layers/layer-preset/delete'({ device, body }) {
    const doomed = body.map(({ layerPresetId }) => getLayerPreset(device, layerPresetId));
    device.layerPresetList = device.layerPresetList.filter((preset) => !doomed.includes(preset));
  },

  /** Judges the layers as the preset would make them, without changing them. */
  'PUT layers/layer-preset/apply-access': evenWhileBusy(({ state, device, body }) => {
    const trial = snapshot(device);
    // A layer is judged together with its cut layer, after all presets in the body are applied.
    // The first state other than pass is answered, so pass means that both passed.
    return applyLayerPresets(state, trial, body).map((layer) => ({
      layerId: layer.layerId,
      state: assessPair(trial, layer).find((state) => state !== AssessCheckResult.pass) ?? AssessCheckResult.pass,
    }));
  }),

  'PUT layers/layer-preset/apply'(request) {
    const { state, device, body } = request;
    // The presets are applied while the arguments are evaluated, so the check sees the layers as
    // changed, cut layers included.
    requireResources(
      device,
      applyLayerPresets(state, device, body).flatMap((layer) => listPair(device, layer)),
    );
    reportLayerList(request, device);
    reportScreenResources(request, device);
  },

  'GET layers/osd/template-list': ({ device }) => ({ presets: device.osdTemplateList }),
  'GET layers/osd/font-list': ({ device }) => ({ list: device.osdFontList }),
};

/**
 * Held ids 1, 2 and 5 give 6, as gaps are not filled; an empty list gives 1. Deleting the highest
 * id makes it available again.
 */
const getNextId = (taken: number[]) => Math.max(0, ...taken) + 1;

const listTemplates = ({ mvrTemplateList }: DeviceState, moduleType: EditTargetKind) =>
  mvrTemplateList.filter(({ templateIdObj }) => templateIdObj.moduleType === moduleType);

function getTemplate(
  device: DeviceState,
  { templateId, moduleType }: { templateId: number; moduleType: EditTargetKind },
  type: LayerTemplateType,
) {
  const found = listTemplates(device, moduleType).find(
    (held) => held.templateId === templateId && held.templateIdObj.type === type,
  );
  return found ?? refuse(`no template ${templateId} of type ${type}`);
}

/**
 * Whatever the caller sends, the result is of type `CUSTOMER`, the only type the update and delete
 * handlers look up. A single grid and an array of grids both become an array, with `ALL` as the
 * type where a grid brings none. A margin of only `left: 5` becomes 5 on the left and 0 on the
 * other sides.
 */
function toTemplate(templateId: number, sent: Body<'PUT layers/template/create'>): LayerTemplate {
  const { moduleType, layout, cells, combinationData = [], margin, cellGap = 0, radius = 0 } = sent;
  return {
    templateId,
    templateIdObj: { type: CUSTOMER, moduleType },
    layout: [layout].flat().map((grid) => ({ type: ALL, ...grid })),
    cells,
    combinationData,
    margin: { left: 0, top: 0, right: 0, bottom: 0, ...margin },
    cellGap,
    radius,
  };
}

const getLayerPreset = ({ layerPresetList }: DeviceState, wantedId: number) =>
  layerPresetList.find(({ layerPresetId }) => layerPresetId === wantedId) ?? refuse(`no layer preset ${wantedId}`);

const listPresetNames = ({ layerPresetList }: DeviceState) => layerPresetList.map(({ general }) => general.name);

/** Gives the layers that have got a preset. */
function applyLayerPresets(
  state: ServiceState,
  device: DeviceState,
  body: Body<'PUT layers/layer-preset/apply'>,
): LayerRecord[] {
  // All presets and layers are looked up, and locks checked, before the first change. With preset
  // 1 for layers 4 and 5 and preset 2 for layer 5, there are three uses: layer 5 gets preset 1,
  // then 2, and is returned twice.
  const uses = body.flatMap(({ layerPresetId, layerIds }) =>
    layerIds.map((layerId) => ({
      preset: getLayerPreset(device, layerPresetId),
      layer: requireUnlocked(getLayer(device, layerId)),
    })),
  );
  for (const { layer, preset } of uses) applyLayerPreset(state, device, layer, preset);
  return uses.map(({ layer }) => layer);
}

/** A layer, with its cut layer while that is in use. */
function listPair(device: DeviceState, layer: LayerRecord): LayerRecord[] {
  // If the cut is enabled but no cut layer is found, the layer stands alone.
  const cut = layer.cutFill.enable ? findCutLayer(device, layer) : undefined;
  return cut ? [layer, cut] : [layer];
}

const assessPair = (device: DeviceState, layer: LayerRecord) =>
  assessLayers(
    device,
    listPair(device, layer).map((member) => placementOf(device, member)),
  ).map(({ state }) => state);

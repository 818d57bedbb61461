/*
 * Answers what would happen if layers were created, copied, moved or changed. The handlers turn
 * the request body into placements, let assessLayers judge them and return its verdicts, without
 * storing the change. Requests to one device are wrapped so that a busy device answers them too,
 * while those under vexhub go to assessScreens, which looks across devices.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { Body } from '../../../web/veskos/api/contract/index';
import type { ASSESSMENT_ENDPOINTS } from '../../../web/veskos/api/contract/system/assessments';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import { evenWhileBusy, type Handlers } from '../handler';
import { getInput } from '../interfaces/lookups';
import { exceedsLayers } from '../interfaces/mergedSources';
import { assessLayers, cutPlacementOf, isShaping, newCutPlacement, placementOf } from '../layers/assessLayers';
import { requireFittingSource } from '../layers/changeSource';
import { findCutLayer, getLayer, isCutLayer } from '../layers/findLayers';
import { type DeviceRequest, getEntryLayer, type LayerEntry, requireOwnEntry } from '../layers/layerEntries';
import { getCard } from '../nodes/lookups';
import { getScreenByGuid } from '../screens/lookups';
import { assessScreens } from './assessScreens';

type LayerRequest = DeviceRequest<(LayerEntry & { window?: Rectangle })[]>;

const PASS = { state: AssessCheckResult.pass };

/**
 * An entry without a window is judged where its layer lies now.
 */
const listPlacements = ({ device, body }: LayerRequest) =>
  body.map((entry) => placementOf(device, getEntryLayer(device, entry), entry.window));

/**
 * Of each entry only the layer and its optional window count here, so a new crop, cutout or aspect
 * ratio is judged by the space the layer takes, not by the new setting itself.
 */
const assessChange = evenWhileBusy((request: LayerRequest) => assessLayers(request.device, listPlacements(request)));

/** Judges moved layers. Cut layers follow their fill layers and have no entries of their own. */
const assessMoves = evenWhileBusy((request: LayerRequest) => {
  const { device, body } = request;
  // A cut layer that has an entry of its own must not be added again as a follower, or it would be
  // judged twice.
  const moved = new Set(body.map(({ layerId }) => layerId));
  const followers = body.flatMap((entry) => {
    const layer = getEntryLayer(device, entry);
    const cut = findCutLayer(device, layer);
    // The cut layer goes where its fill layer goes: to the window asked for, or to the present one
    // if the entry names none.
    return cut && isShaping(cut) && !moved.has(cut.layerId)
      ? [cutPlacementOf(device, cut, entry.window ?? layer.window)]
      : [];
  });
  // Followers come last, so the first verdicts still match the entries of the body by position.
  return assessLayers(device, [...listPlacements(request), ...followers]);
});

/** Judges cut and fill, which takes a second layer, also when the device has yet to make it. */
const assessPairs = evenWhileBusy(({ device, body }: DeviceRequest<Body<'PUT layers/cut-fill-switch'>>) => {
  const placements = body.flatMap((entry) => {
    const layer = getEntryLayer(device, entry);
    const { enable, relative } = entry.cutFill;
    // An entry may name either layer of a pair. A cut layer leads to its fill layer, from which
    // the pair is then looked up.
    const fill = isCutLayer(layer) ? getLayer(device, layer.fillId) : layer;
    const cut = findCutLayer(device, fill);
    // With a cut layer in place both are judged, whether the function is being switched on or off.
    // One entry can thus give two verdicts, and positions no longer match those of the body.
    if (cut) return [placementOf(device, fill), cutPlacementOf(device, cut, fill.window, relative)];
    // Without one, switching on also counts the cut layer that would have to be made.
    return enable === OnOff.on
      ? [placementOf(device, fill), newCutPlacement(device, fill, relative)]
      : [placementOf(device, fill)];
  });
  return assessLayers(device, placements);
});

const guidsOf = (entries: { guid: string }[]) => entries.map(({ guid }) => guid);

export const assessmentHandlers: Handlers<typeof ASSESSMENT_ENDPOINTS> = {
  'PUT system/auxiliary/assess/layers-create': evenWhileBusy(({ device, body }) => {
    const placements = body.map((entry) => {
      requireOwnEntry(device, entry);
      const { screenGuid, sceneType, type } = entry.layerIdObj;
      const screen = getScreenByGuid(device, screenGuid);
      // There is no layerId to give, so the verdicts can be told apart only by their order.
      return { screen, region: sceneType, window: entry.window, type, source: entry.source?.general, isNew: true };
    });
    return assessLayers(device, placements);
  }),

  'PUT system/auxiliary/assess/layers-copy': evenWhileBusy((request) => {
    // As new layers the copies count beside their originals. With one place left, two copies of
    // the same layer give a pass and then a failure.
    const copies = listPlacements(request).map((original) => ({ ...original, isNew: true }));
    return assessLayers(request.device, copies);
  }),

  'PUT system/auxiliary/assess/layers-source': evenWhileBusy(({ device, body }) => {
    const placements = body.map((entry) => {
      const layer = getEntryLayer(device, entry);
      const source = entry.source.general;
      requireFittingSource(device, layer, source);
      // The source must follow the spread, or the present source of the layer would win.
      return { ...placementOf(device, layer), source };
    });
    return assessLayers(device, placements);
  }),

  'PUT system/auxiliary/assess/layers-window': assessMoves,
  'PUT system/auxiliary/assess/layers-scale-mode': assessChange,
  'PUT system/auxiliary/assess/layers-crop': assessChange,
  'PUT system/auxiliary/assess/layers-cutout': assessChange,
  'PUT system/auxiliary/assess/layers-cutfill': assessPairs,
  'PUT system/auxiliary/assess/layers-aspect-ratio': assessChange,

  // The next three requests add no layer.
  'PUT system/auxiliary/assess/switch-capacity': evenWhileBusy(() => {}),
  'PUT system/auxiliary/assess/mosaic-source': evenWhileBusy(({ device, body }) => {
    // The inputs found are not used; the lookup is made for every named source before the limit is
    // judged.
    for (const { interfaceId } of body.sources) getInput(device, interfaceId);
    return [exceedsLayers(device, body) ? { state: AssessCheckResult.resourceOverLimit } : PASS];
  }),
  'PUT system/auxiliary/assess/subcard-mode': evenWhileBusy(({ device, body }) => {
    // Every card in the list is looked up, but the answer is a single pass, however many there
    // are.
    for (const entry of body.list) getCard(device, entry);
    return [PASS];
  }),

  'POST vexhub/system/auxiliary/assess/screen-thumb-timing': ({ state, body }) => assessScreens(state, guidsOf(body)),
  'POST vexhub/system/auxiliary/assess/screen-crop-mosaic': ({ state, body }) => assessScreens(state, guidsOf(body)),
  'POST vexhub/system/auxiliary/assess/screen-edge': ({ state, body }) => assessScreens(state, [body.guid]),
};

import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { LayerVerdict } from '../../../web/veskos/api/contract/system/assessments';
import { ConnectorCapacity, LayerTypeBit, type RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { AssessCheckResult, LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord, ScreenResources, SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import {
  countPlaces,
  countUse,
  judgeLayers,
  KIND_CUT,
  KIND_FREE,
  KIND_LAYER,
  KIND_LIVE_BACKGROUND,
  RuleCard,
  RuleLayer,
  RuleOutput,
} from '../../plugin/resourceRule';
import { MAIN_SLOT } from '../nodes/deviceModels';
import { refuse } from '../Refusal';
import { CARD_RESOURCES } from './cardResources';
import { getScreenOfLayer, isCutLayer, listRegions } from './findLayers';
import { findSource } from './layerSources';
import { getCutWindow } from './layerWindows';
import type { LayerHost } from './sections';

/** Where a layer is to lie, and what it is to show. */
export interface Placement {
  layerId?: number;
  screen: DeviceScreenInfo;
  region: RegionFlag;
  window: Rectangle;
  type?: LayerTypeBit;
  source?: SourceReference;
  isKeyed?: boolean;
  fillId?: number;
  isNew: boolean;
}

export const placementOf = (device: LayerHost, layer: LayerRecord, window = layer.window): Placement => ({
  layerId: layer.layerId,
  screen: getScreenOfLayer(device, layer),
  region: layer.layerIdObj.sceneType,
  window,
  type: layer.layerIdObj.type,
  source: layer.source.primary,
  isKeyed: layer.cutout.enable === OnOff.on,
  fillId: layer.fillId,
  isNew: false,
});

export const isShaping = ({ cutFill }: LayerRecord) => cutFill.enable === OnOff.on;

/** The cut layer of a fill layer, placed in this window. One that shapes nothing yet counts as new. */
export function cutPlacementOf(
  device: LayerHost,
  cut: LayerRecord,
  fillWindow: Rectangle,
  relative = cut.cutFill.relative,
): Placement {
  return { ...placementOf(device, cut, getCutWindow(fillWindow, relative)), isNew: !isShaping(cut) };
}

/** The cut layer that a device makes when this layer is first shaped. It shows nothing yet. */
export function newCutPlacement(device: LayerHost, fill: LayerRecord, relative = fill.cutFill.relative): Placement {
  return {
    screen: getScreenOfLayer(device, fill),
    region: fill.layerIdObj.sceneType,
    window: getCutWindow(fill.window, relative),
    type: LayerTypeBit.cut,
    fillId: fill.layerId,
    isNew: true,
  };
}

/** Judges placements, by the rule that the plug-in of the device has too. */
export function assessLayers(device: LayerHost, placements: Placement[]): LayerVerdict[] {
  // The windows of a multiviewer take nothing from the cards of the other screens.
  const screens = device.screenList.filter(({ screenIdObj }) => screenIdObj.type !== ScreenType.MVR);
  const outputs = screens.flatMap((screen) => listRuleOutputs(device, screen));
  const asked = placements.map((placement) => toRuleLayer(device, placement));
  return judgeLayers(listKnown(device), asked, outputs, listCards(device, outputs), false).map(
    ({ state, interfaces }, index) => ({
      layerId: placements[index]?.layerId,
      state: state as AssessCheckResult,
      interfaces: interfaces.filter(Boolean).map((interfaceId) => ({ interfaceId })),
    }),
  );
}

/** Refuses a change after which the cards could not carry these layers. */
export function requireResources(device: LayerHost, layers: readonly LayerRecord[]): void {
  const placements = layers.map((layer) => placementOf(device, layer));
  const states = assessLayers(device, placements).map(({ state }) => state);
  if (states.includes(AssessCheckResult.countOverLimit)) refuse('the maximum layer limit is reached');
  if (states.some((state) => state !== AssessCheckResult.pass)) refuse('the output card lacks resources');
}

/** Tells how many layers lie on each card of a screen, and how many it can carry. */
export function getScreenResources(device: LayerHost, screen: DeviceScreenInfo): ScreenResources {
  const outputs = listRuleOutputs(device, screen);
  const known = listKnown(device);
  const cards = listCards(device, outputs);
  const resources = listRegions(screen).map((sceneType) => ({
    sceneType,
    subcards: cards.map((card) => {
      const use = countUse(known, outputs, card.slotId, screen.screenId, sceneType);
      const { slotId } = card;
      return { slotId, totalCount: countPlaces(use, card), usedCount: use.layers, mainUsedCount: use.mainLayers };
    }),
  }));
  return { screenGuid: screen.guid, screenId: screen.screenId, resources };
}

/** The layers that take resources. A cut layer that shapes nothing takes none. */
const listKnown = (device: LayerHost) =>
  device.layerList
    .filter((layer) => !isCutLayer(layer) || isShaping(layer))
    .map((layer) => toRuleLayer(device, placementOf(device, layer)));

const listCards = ({ maxLayersPerScreen }: LayerHost, outputs: RuleOutput[]) =>
  [...new Set(outputs.map(({ slotId }) => slotId))].map((slotId) =>
    Object.assign(new RuleCard(), { ...CARD_RESOURCES, slotId, layers: maxLayersPerScreen }),
  );

/** The outputs that count for a screen. An LED screen has none, and the main card drives all of it. */
function listRuleOutputs(device: LayerHost, { screenId, screenIdObj, mosaic }: DeviceScreenInfo): RuleOutput[] {
  const at = (place: Rectangle, interfaceId: number, slotId: number) =>
    Object.assign(new RuleOutput(), { screen: screenId, interfaceId, slotId }, place);
  if (screenIdObj.type === ScreenType.LED) return [at(mosaic.window, 0, MAIN_SLOT)];
  return mosaic.outputs.flatMap(({ interfaceId, pos, crop }) => {
    const output = device.interfaceList.find((record) => record.interfaceId === interfaceId);
    const visible = { ...crop, x: pos.x + crop.x, y: pos.y + crop.y };
    return output ? [at(visible, interfaceId, output.interfaceIdObj.slotId)] : [];
  });
}

function toRuleLayer(device: LayerHost, placement: Placement): RuleLayer {
  const { layerId = 0, screen, region, source, isKeyed = false, fillId = 0, isNew } = placement;
  const capacity = (source && findSource(device, source)?.capacity) ?? ConnectorCapacity.SL;
  const { x, y, width, height } = placement.window;
  const kind = getKind(placement);
  const place = { screen: screen.screenId, region, x, y, width, height };
  return Object.assign(new RuleLayer(), { layerId, kind, capacity, isKeyed, fillId, isNew, ...place });
}

/** The types of layers whose pictures do not come through the cards. */
const FREE_TYPES = [LayerTypeBit.bkg, LayerTypeBit.logo, LayerTypeBit.osd];

function getKind({ type, source }: Placement): number {
  if (source?.sourceType === LayerSourceType.liveBKG) return KIND_LIVE_BACKGROUND;
  if (type !== undefined && FREE_TYPES.includes(type)) return KIND_FREE;
  return type === LayerTypeBit.cut ? KIND_CUT : KIND_LAYER;
}

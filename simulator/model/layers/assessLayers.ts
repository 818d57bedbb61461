import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { LayerVerdict } from '../../../web/veskos/api/contract/system/assessments';
import { ConnectorCapacity, LayerTypeBit, type RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { AssessCheckResult, LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord, ScreenResources, SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { countPlaces, countUse, judgeLayers, type RuleCard, type RuleLayer } from '../../plugin/resourceRule';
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
  const asked = placements.map((placement) => toRuleLayer(device, placement));
  return judgeLayers(listKnown(device), asked, listCards(device, screens)).map(({ state, interfaceIds }, index) => ({
    layerId: placements[index]?.layerId,
    state,
    interfaces: interfaceIds.filter(Boolean).map((interfaceId) => ({ interfaceId })),
  }));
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
  const known = listKnown(device);
  const cards = listCards(device, [screen]);
  const resources = listRegions(screen).map((sceneType) => ({
    sceneType,
    subcards: cards.map((card) => {
      const use = countUse(known, card, screen.screenId, sceneType);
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

/** The cards that drive these screens, with their limits. */
function listCards(device: LayerHost, screens: readonly DeviceScreenInfo[]): (RuleCard & { slotId: number })[] {
  const outputs = screens.flatMap((screen) => listOutputs(device, screen));
  return [...new Set(outputs.map(({ slotId }) => slotId))].map((slotId) => ({
    ...CARD_RESOURCES,
    slotId,
    layers: device.maxLayersPerScreen,
    outputs: outputs.filter((output) => output.slotId === slotId),
  }));
}

/** The outputs that count for a screen. An LED screen has none, and the main card drives all of it. */
function listOutputs(device: LayerHost, { screenId, screenIdObj, mosaic }: DeviceScreenInfo) {
  if (screenIdObj.type === ScreenType.LED) {
    return [{ screenId, interfaceId: 0, slotId: MAIN_SLOT, place: mosaic.window }];
  }
  return mosaic.outputs.flatMap(({ interfaceId, pos, crop }) => {
    const output = device.interfaceList.find((record) => record.interfaceId === interfaceId);
    const place = { ...crop, x: pos.x + crop.x, y: pos.y + crop.y };
    return output ? [{ screenId, interfaceId, slotId: output.interfaceIdObj.slotId, place }] : [];
  });
}

function toRuleLayer(device: LayerHost, placement: Placement): RuleLayer {
  const { layerId = 0, screen, region, source, isKeyed = false, fillId = 0, isNew, window } = placement;
  const capacity = (source && findSource(device, source)?.capacity) ?? ConnectorCapacity.SL;
  const kind = getKind(placement);
  return { layerId, screenId: screen.screenId, region, kind, capacity, isKeyed, fillId, isNew, window };
}

/** The types of layers whose pictures do not come through the cards. */
const FREE_TYPES = [LayerTypeBit.bkg, LayerTypeBit.logo, LayerTypeBit.osd];

function getKind({ type, source }: Placement): RuleLayer['kind'] {
  if (source?.sourceType === LayerSourceType.liveBKG) return 'liveBackground';
  if (type !== undefined && FREE_TYPES.includes(type)) return 'free';
  return type === LayerTypeBit.cut ? 'cut' : 'picture';
}

/*
 * Judges whether layers fit the resources of a device, using the plug-in's resource rule. Stored
 * layers, and layers that are only asked about, are first brought into one form, the Placement,
 * and from there into the plain objects of the rule. The rule gets everything the device holds
 * beside what is asked, and its answers become verdicts in the order of the placements. Nothing is
 * written to the device on the way.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { LayerVerdict } from '../../../web/veskos/api/contract/system/assessments';
import { ConnectorCapacity, LayerTypeBit, type RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { AssessCheckResult, LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord, SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import {
  judgeLayers,
  KIND_CUT,
  KIND_FREE,
  KIND_LAYER,
  KIND_LIVE_BACKGROUND,
  RuleCard,
  RuleLayer,
  RuleOutput,
} from '../../plugin/resourceRule';
import { requireOnline } from '../deviceStatus';
import { CARD_RESOURCES } from '../layers/cardResources';
import { getScreenOfLayer, listLayers } from '../layers/findLayers';
import { findSource } from '../layers/layerSources';
import { MAIN_SLOT } from '../nodes/deviceModels';
import { getShares } from '../screens/lookups';
import type { DeviceState, ServiceState } from '../state';

/** Where a layer is to lie, and what it is to show. */
export interface Placement {
  /**
   * Absent for a layer that does not exist yet. The rule then sees 0, and the verdict carries no
   * id.
   */
  layerId?: number;
  screen: DeviceScreenInfo;
  region: RegionFlag;
  window: Rectangle;
  type?: LayerTypeBit;
  source?: SourceReference;
  isKeyed?: boolean;
  fillId?: number;
  /**
   * Marks a layer that comes on top of those the device has. A copy keeps the id of its original,
   * so the id alone cannot tell the two apart.
   */
  isNew: boolean;
}

/**
 * A caller passes a window to ask about a moved layer. If it is undefined, the layer's own window
 * is used, and all else comes from the record.
 */
export const placementOf = (device: DeviceState, layer: LayerRecord, window = layer.window): Placement => ({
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

/** Judges by the rule that the plug-in of the device has too. */
export function assessLayers(device: DeviceState, placements: Placement[]): LayerVerdict[] {
  // The outputs of all screens are taken, not just of those asked about, so the cards derived from
  // them include those that drive other screens.
  const outputs = device.screenList.flatMap((screen) => listRuleOutputs(device, screen));
  const known = device.layerList.map((layer) => toRuleLayer(device, placementOf(device, layer)));
  const asked = placements.map((placement) => toRuleLayer(device, placement));
  // One entry per slot, however many outputs it drives: outputs in slots 1, 1 and 3 give two
  // cards.
  const slotIds = [...new Set(outputs.map(({ slotId }) => slotId))];
  const cards = slotIds.map((slotId) =>
    Object.assign(new RuleCard(), { ...CARD_RESOURCES, slotId, layers: device.maxLayersPerScreen }),
  );
  // Verdicts and placements are matched by position, so the answers must keep the order of the
  // asked layers. Filtering with Boolean drops the interface id 0, which listRuleOutputs gives to
  // an LED screen.
  return judgeLayers(known, asked, outputs, cards, false).map(({ state, interfaces }, index) => ({
    layerId: placements[index]?.layerId,
    state: state as AssessCheckResult,
    interfaces: interfaces.filter(Boolean).map((interfaceId) => ({ interfaceId })),
  }));
}

/** The main card drives all of an LED screen, which has no outputs. */
function listRuleOutputs(device: DeviceState, { screenId, screenIdObj, mosaic }: DeviceScreenInfo): RuleOutput[] {
  const at = (place: Rectangle, interfaceId: number, slotId: number) =>
    Object.assign(new RuleOutput(), { screen: screenId, interfaceId, slotId }, place);
  if (screenIdObj.type === ScreenType.LED) return [at(mosaic.window, 0, MAIN_SLOT)];
  return mosaic.outputs.flatMap(({ interfaceId, pos, crop }) => {
    const output = device.interfaceList.find((record) => record.interfaceId === interfaceId);
    // The crop is measured from the corner of the output, so it is shifted by the output's
    // position: pos.x 1920 and crop.x 100 give x 2020, with the width and height of the crop.
    const visible = { ...crop, x: pos.x + crop.x, y: pos.y + crop.y };
    // An output whose interface the device does not list is left out, as its slot is unknown.
    return output ? [at(visible, interfaceId, output.interfaceIdObj.slotId)] : [];
  });
}

function toRuleLayer(device: DeviceState, placement: Placement): RuleLayer {
  const { layerId = 0, screen, region, source, isKeyed = false, fillId = 0, isNew } = placement;
  // SL stands in when there is no source, when the device cannot find it, or when it states no
  // capacity.
  const capacity = (source && findSource(device, source)?.capacity) ?? ConnectorCapacity.SL;
  const { x, y, width, height } = placement.window;
  const kind = getKind(placement);
  const place = { screen: screen.screenId, region, x, y, width, height };
  return Object.assign(new RuleLayer(), { layerId, kind, capacity, isKeyed, fillId, isNew, ...place });
}

/**
 * The source is looked at before the type: a background layer that shows a live background is not
 * counted as free.
 */
function getKind({ type, source }: Placement): number {
  if (source?.sourceType === LayerSourceType.liveBKG) return KIND_LIVE_BACKGROUND;
  if (type === LayerTypeBit.bkg) return KIND_FREE;
  return type === LayerTypeBit.cut ? KIND_CUT : KIND_LAYER;
}

/** The layers that do not fit, on all devices of the screens. */
export const assessScreens = (state: ServiceState, guids: string[]): LayerVerdict[] =>
  getShares(state, guids).flatMap(({ device, screens }) => {
    // A verdict set on the device replaces the judging, even if it is a pass, and is returned
    // before requireOnline is reached.
    if (device.screenVerdict !== undefined) return [{ state: device.screenVerdict, interfaces: [] }];
    const layers = screens.flatMap(({ screenId }) => listLayers(requireOnline(device), screenId));
    const placements = layers.map((layer) => placementOf(device, layer));
    return assessLayers(device, placements).filter((verdict) => verdict.state !== AssessCheckResult.pass);
  });

// The rule by which simulated devices judge whether their cards can carry a set of layers, as the service has it. Their
// plug-in has the same one in `rule.go`, and a test holds the two together.
import type { Rectangle } from '../../web/common/geometry/shapes';
import { ConnectorCapacity, type RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { AssessCheckResult } from '../../web/veskos/foundation/enums/source';
import { overlaps } from '../model/layers/layerWindows';

export interface RuleLayer {
  /** The id of the layer, or 0 when it is not made yet. */
  layerId: number;
  screenId: number;
  region: RegionFlag;
  /**
   * How the layer takes part: as a picture, as the shape of another layer, or as a live background. A "free" one, such as
   * another background or a logo, takes nothing.
   */
  kind: 'picture' | 'cut' | 'liveBackground' | 'free';
  /** The capacity of the source. A layer with a 4K source is a main layer. */
  capacity: ConnectorCapacity;
  isKeyed: boolean;
  /** On a cut layer, the id of the layer that it shapes. */
  fillId: number;
  /** Whether the layer comes as a new one. It then does not replace the layer that has its id, as when it is a copy. */
  isNew: boolean;
  window: Rectangle;
}

/** What layers take of a card in one region of a screen, or what it can carry there. */
interface CardUse {
  units: number;
  layers: number;
  mainLayers: number;
  cutLayers: number;
}

/** A card with its limits, and the visible parts of its outputs on their screens. */
export interface RuleCard extends CardUse {
  outputs: readonly { screenId: number; interfaceId: number; place: Rectangle }[];
}

const { SL, DL, _4k, invalid } = ConnectorCapacity;
const UNITS: Readonly<Record<ConnectorCapacity, number>> = { [SL]: 1, [DL]: 2, [_4k]: 4, [invalid]: 1 };

const listCovered = ({ screenId, window }: RuleLayer, { outputs }: RuleCard) =>
  outputs.filter((output) => output.screenId === screenId && overlaps(window, output.place));

/** The outputs for which a layer takes units. A live background takes them for all of its screen. */
const listUsed = (layer: RuleLayer, card: RuleCard) =>
  layer.kind === 'liveBackground'
    ? card.outputs.filter(({ screenId }) => screenId === layer.screenId)
    : listCovered(layer, card);

/** How many units a layer takes of a card: its own once, and those of a live background for each output. */
function countUnits(layer: RuleLayer, card: RuleCard): number {
  const used = listUsed(layer, card).length;
  if (layer.kind === 'liveBackground') return used;
  if (layer.kind === 'free' || used === 0) return 0;
  return UNITS[layer.capacity] * (layer.isKeyed ? 2 : 1);
}

export function countUse(layers: readonly RuleLayer[], card: RuleCard, screenId: number, region: RegionFlag): CardUse {
  const use = { units: 0, layers: 0, mainLayers: 0, cutLayers: 0 };
  for (const layer of layers) {
    if (layer.screenId !== screenId || layer.region !== region) continue;
    use.units += countUnits(layer, card);
    if (listCovered(layer, card).length === 0) continue;
    if (layer.kind === 'cut') use.cutLayers++;
    if (layer.kind !== 'picture') continue;
    use.layers++;
    if (layer.capacity === _4k) use.mainLayers++;
  }
  return use;
}

/**
 * How many layers a card can carry as things are. One without a free unit is full, however few layers have taken them.
 */
export const countPlaces = (use: CardUse, limit: CardUse) =>
  Math.max(use.layers, Math.min(limit.layers, use.layers + limit.units - use.units));

function findLack({ kind, capacity }: RuleLayer, use: CardUse, limit: CardUse): AssessCheckResult {
  const lacksUnits = use.units > limit.units;
  if (kind === 'liveBackground') {
    return lacksUnits ? AssessCheckResult.liveBKGNoOutputResourceOver : AssessCheckResult.pass;
  }
  const isMain = kind === 'picture' && capacity === _4k;
  if (isMain && use.mainLayers > limit.mainLayers) return AssessCheckResult.mainOverLimit;
  if (lacksUnits) return AssessCheckResult.resourceOverLimit;
  if (kind === 'picture' && use.layers > limit.layers) return AssessCheckResult.countOverLimit;
  if (kind === 'cut' && use.cutLayers > limit.cutLayers) return AssessCheckResult.cutOverLimit;
  return AssessCheckResult.pass;
}

/** Gives the verdict on a layer, with the outputs that lack resources for it. */
function judgeLayer(layer: RuleLayer, all: readonly RuleLayer[], cards: readonly RuleCard[]) {
  const { kind, capacity, fillId, screenId, region } = layer;
  const isAboveFill =
    kind === 'cut' &&
    all.some((fill) => fill.layerId === fillId && fill.kind === 'picture' && capacity > fill.capacity);
  const lacks = cards
    .filter((card) => countUnits(layer, card) > 0)
    .map((card) => ({ card, state: findLack(layer, countUse(all, card, screenId, region), card) }))
    .filter(({ state }) => state !== AssessCheckResult.pass);
  return {
    state: isAboveFill
      ? AssessCheckResult.cutSourceCapacityGreaterThanFill
      : (lacks[0]?.state ?? AssessCheckResult.pass),
    interfaceIds: lacks.flatMap(({ card }) => listUsed(layer, card).map(({ interfaceId }) => interfaceId)),
  };
}

/**
 * Judges layers as they would be after a change, among all the others. New ones take the free places in their order. One
 * that is there already fails only where a card is over its limits without any new layer.
 */
export function judgeLayers(known: readonly RuleLayer[], asked: readonly RuleLayer[], cards: readonly RuleCard[]) {
  const changed = asked.filter(({ isNew }) => !isNew);
  const all = [...known.filter(({ layerId }) => !changed.some((layer) => layer.layerId === layerId)), ...changed];
  return asked.map((layer) => {
    if (layer.isNew) all.push(layer);
    return judgeLayer(layer, all, cards);
  });
}

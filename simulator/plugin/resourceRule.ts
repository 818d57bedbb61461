// The rule by which simulated devices judge whether their cards can carry a set of layers, as the service has it. Their
// plug-in has the same one in `rule.go`, and a test holds the two together.

/** How a layer takes part: as a picture, as the shape of another layer, or as a live background. */
export const KIND_LAYER: number = 0;
export const KIND_CUT: number = 1;
export const KIND_LIVE_BACKGROUND: number = 2;
/** The kind of other backgrounds and of logos, which take nothing. */
export const KIND_FREE: number = 3;

/** The verdicts, numbered like `AssessCheckResult`. */
const PASS: number = 0;
const UNITS_OVER: number = 1;
const LAYERS_OVER: number = 2;
const MAIN_LAYERS_OVER: number = 3;
const CUT_ABOVE_FILL: number = 4;
const CUT_LAYERS_OVER: number = 5;
const LIVE_BACKGROUND_OVER: number = 7;

/** The capacity of a 4K source. A layer with such a source is a main layer. */
const CAPACITY_4K: number = 2;
const CAPACITY_DUAL_LINK: number = 1;

export class RuleLayer {
  /** The id of the layer, or 0 when it is not made yet. */
  layerId: number = 0;
  screen: number = 0;
  /** Whether the layer is in the preview or in the programme. */
  region: number = 0;
  kind: number = 0;
  /** The capacity of the source. */
  capacity: number = 0;
  isKeyed: boolean = false;
  /** On a cut layer, the id of the layer that it shapes. */
  fillId: number = 0;
  /** Whether the layer comes as a new one. It then does not replace the layer that has its id, as when it is a copy. */
  isNew: boolean = false;
  x: number = 0;
  y: number = 0;
  width: number = 0;
  height: number = 0;
}

/** The visible part of an output on its screen. */
export class RuleOutput {
  screen: number = 0;
  interfaceId: number = 0;
  slotId: number = 0;
  x: number = 0;
  y: number = 0;
  width: number = 0;
  height: number = 0;
}

/** What a card can carry in each region of a screen. */
export class RuleCard {
  slotId: number = 0;
  units: number = 0;
  layers: number = 0;
  mainLayers: number = 0;
  cutLayers: number = 0;
}

export class RuleVerdict {
  layerId: number = 0;
  state: number = 0;
  /** The outputs that lack resources. */
  interfaces: number[] = [];
}

/** Whether a layer lies on an output. Rectangles that only touch do not overlap. */
function covers(layer: RuleLayer, output: RuleOutput): boolean {
  return (
    layer.screen === output.screen &&
    layer.x < output.x + output.width &&
    output.x < layer.x + layer.width &&
    layer.y < output.y + output.height &&
    output.y < layer.y + layer.height
  );
}

function isOnCard(layer: RuleLayer, outputs: RuleOutput[], slotId: number): boolean {
  for (let i = 0; i < outputs.length; i++) {
    const output = outputs[i] as RuleOutput;
    if (output.slotId === slotId && covers(layer, output)) return true;
  }
  return false;
}

/** How many units a layer takes of a card: its own once, and those of a live background for each output. */
function countUnits(layer: RuleLayer, outputs: RuleOutput[], slotId: number): number {
  if (layer.kind === KIND_FREE) return 0;
  if (layer.kind === KIND_LIVE_BACKGROUND) {
    let count: number = 0;
    for (let i = 0; i < outputs.length; i++) {
      const output = outputs[i] as RuleOutput;
      if (output.screen === layer.screen && output.slotId === slotId) count += 1;
    }
    return count;
  }
  if (!isOnCard(layer, outputs, slotId)) return 0;
  let units: number = 1;
  if (layer.capacity === CAPACITY_DUAL_LINK) units = 2;
  if (layer.capacity === CAPACITY_4K) units = 4;
  return layer.isKeyed ? units * 2 : units;
}

/** What the layers of a region take of a card, in the fields that the limits have. */
export function countUse(
  layers: RuleLayer[],
  outputs: RuleOutput[],
  slotId: number,
  screen: number,
  region: number,
): RuleCard {
  const use = new RuleCard();
  use.slotId = slotId;
  for (let i = 0; i < layers.length; i++) {
    const layer = layers[i] as RuleLayer;
    if (layer.screen !== screen || layer.region !== region) continue;
    use.units += countUnits(layer, outputs, slotId);
    if (!isOnCard(layer, outputs, slotId)) continue;
    if (layer.kind === KIND_CUT) use.cutLayers += 1;
    if (layer.kind !== KIND_LAYER) continue;
    use.layers += 1;
    if (layer.capacity === CAPACITY_4K) use.mainLayers += 1;
  }
  return use;
}

/**
 * How many layers a card can carry as things are. One without a free unit is full, however few layers have taken them.
 */
export function countPlaces(use: RuleCard, limit: RuleCard): number {
  return Math.max(use.layers, Math.min(limit.layers, use.layers + limit.units - use.units));
}

function findState(layer: RuleLayer, use: RuleCard, limit: RuleCard): number {
  if (layer.kind === KIND_LIVE_BACKGROUND) return use.units > limit.units ? LIVE_BACKGROUND_OVER : PASS;
  if (layer.kind === KIND_LAYER && layer.capacity === CAPACITY_4K && use.mainLayers > limit.mainLayers) {
    return MAIN_LAYERS_OVER;
  }
  if (use.units > limit.units) return UNITS_OVER;
  if (layer.kind === KIND_LAYER && use.layers > limit.layers) return LAYERS_OVER;
  if (layer.kind === KIND_CUT && use.cutLayers > limit.cutLayers) return CUT_LAYERS_OVER;
  return PASS;
}

function judgeLayer(layer: RuleLayer, all: RuleLayer[], outputs: RuleOutput[], cards: RuleCard[]): RuleVerdict {
  const verdict = new RuleVerdict();
  verdict.layerId = layer.layerId;
  if (layer.kind === KIND_FREE) return verdict;
  if (layer.kind === KIND_CUT) {
    for (let i = 0; i < all.length; i++) {
      const fill = all[i] as RuleLayer;
      if (fill.layerId === layer.fillId && fill.kind === KIND_LAYER && layer.capacity > fill.capacity) {
        verdict.state = CUT_ABOVE_FILL;
      }
    }
  }
  for (let i = 0; i < cards.length; i++) {
    const card = cards[i] as RuleCard;
    if (countUnits(layer, outputs, card.slotId) === 0) continue;
    const state = findState(layer, countUse(all, outputs, card.slotId, layer.screen, layer.region), card);
    if (state === PASS) continue;
    if (verdict.state === PASS) verdict.state = state;
    for (let j = 0; j < outputs.length; j++) {
      const output = outputs[j] as RuleOutput;
      const isConcerned = layer.kind === KIND_LIVE_BACKGROUND || covers(layer, output);
      if (isConcerned && output.screen === layer.screen && output.slotId === card.slotId) {
        verdict.interfaces.push(output.interfaceId);
      }
    }
  }
  return verdict;
}

function isReplaced(layer: RuleLayer, asked: RuleLayer[], replacesRegions: boolean): boolean {
  for (let i = 0; i < asked.length; i++) {
    const other = asked[i] as RuleLayer;
    if (!other.isNew && other.layerId === layer.layerId) return true;
    if (replacesRegions && other.screen === layer.screen && other.region === layer.region) return true;
  }
  return false;
}

/**
 * Judges layers as they would be after a change, among all the others. New ones take the free places in their order. One
 * that is there already fails only where a card is over its limits without any new layer.
 */
export function judgeLayers(
  known: RuleLayer[],
  asked: RuleLayer[],
  outputs: RuleOutput[],
  cards: RuleCard[],
  replacesRegions: boolean,
): RuleVerdict[] {
  const all: RuleLayer[] = [];
  for (let i = 0; i < known.length; i++) {
    const layer = known[i] as RuleLayer;
    if (!isReplaced(layer, asked, replacesRegions)) all.push(layer);
  }
  for (let i = 0; i < asked.length; i++) {
    const layer = asked[i] as RuleLayer;
    if (!layer.isNew) all.push(layer);
  }
  const verdicts: RuleVerdict[] = [];
  for (let i = 0; i < asked.length; i++) {
    const layer = asked[i] as RuleLayer;
    if (layer.isNew) all.push(layer);
    verdicts.push(judgeLayer(layer, all, outputs, cards));
  }
  return verdicts;
}

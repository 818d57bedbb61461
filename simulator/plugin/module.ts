// The plug-in that simulated devices give the console. It translates what the console tells into the form of the rule,
// and the verdicts back. `npm run plugin` compiles it.
import {
  answer,
  argument,
  count,
  field,
  fromTextId,
  item,
  makeList,
  makeRecord,
  push,
  recall,
  register,
  remember,
  setNumber,
  setValue,
  toNumber,
  toTextId,
} from './assess';
// biome-ignore lint/style/useImportType: AssemblyScript has no imports of types.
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
  RuleVerdict,
} from './resourceRule';

/**
 * `start` registers the functions under these numbers, and `call` gets the same numbers back.
 */
const INIT: number = 1;
const ASSESS: number = 2;
const UPDATE: number = 3;
const SLOTS: number = 4;
const CACHES: number = 5;

/** The caches, numbered like `AssessCacheType`. */
const LAYERS: number = 1;
/**
 * These are also the places for `remember`, since `update` passes the number of the cache straight
 * on.
 */
const SCREENS: number = 2;
const INTERFACES: number = 3;
const CROPS: number = 4;
const CANVASES: number = 6;
const CARDS: number = 100;

/** The capacity of a single link. The places of a card are counted for sources of this kind. */
const CAPACITY_SINGLE_LINK: number = 0;

const PGM: number = 2;
const PVW: number = 4;

const LAYER_CUT: number = 128;
const LAYER_BACKGROUND: number = 16;
const LAYER_LOGO: number = 32;
const LAYER_OSD: number = 512;
const SOURCE_INPUT: number = 2;
const SOURCE_CROP: number = 8;
const SOURCE_SPLICE: number = 9;
const SOURCE_INTERNAL: number = 11;
const SOURCE_DISK: number = 13;
const SOURCE_LIVE_BACKGROUND: number = 20;

/**
 * The caches in the form of the rule, kept between calls. `readCaches` builds all three anew, so
 * they are not to be changed elsewhere.
 */
let layers: RuleLayer[] = [];
let outputs: RuleOutput[] = [];
let cards: RuleCard[] = [];

export function start(): void {
  register('initAssessParam', INIT);
  register('assessLayersResource', ASSESS);
  register('updateResourceCache', UPDATE);
  register('getSlotResource', SLOTS);
  register('getCacheParam', CACHES);
}

/**
 * A number that was not registered does nothing and gives no answer. The second argument of
 * `assess` is a flag, where a missing value counts as false.
 */
export function call(id: number): void {
  if (id === INIT) init(argument(0));
  if (id === ASSESS) assess(argument(0), toNumber(argument(1), 0) !== 0);
  if (id === UPDATE) update(argument(0), toNumber(argument(1), 0));
  if (id === SLOTS) tellSlots();
  if (id === CACHES) tellCaches();
}

function numberAt(record: number, name: string): number {
  return toNumber(field(record, name), 0);
}

/**
 * Returns the first match, or 0 if there is none. An entry without the field counts as -1, so a
 * search for id 0 does not hit it.
 */
function findById(list: number, name: string, id: number): number {
  const length = count(list);
  for (let i: number = 0; i < length; i++) {
    const entry = item(list, i);
    if (toNumber(field(entry, name), -1) === id) return entry;
  }
  return 0;
}

function init(payload: number): void {
  remember(LAYERS, field(payload, 'layers'));
  remember(SCREENS, field(payload, 'screens'));
  remember(INTERFACES, field(payload, 'interfaces'));
  remember(CROPS, field(payload, 'cropSources'));
  remember(CANVASES, field(payload, 'canvas'));
  remember(CARDS, field(payload, 'subCardConfigs'));
  // Comes after all six caches are kept, because outputs, cards and capacities are looked up
  // across them.
  readCaches();
  const reply = makeRecord();
  setNumber(reply, 'code', 0);
  answer(reply);
}

/**
 * Rebuilds everything whichever cache has changed, since an output draws on screens, interfaces,
 * canvases and cards together. It gives no answer.
 */
function update(data: number, cache: number): void {
  remember(cache, data);
  readCaches();
}

function readCaches(): void {
  // `readOutputs` only appends, so without emptying both lists an update would count the outputs
  // twice and keep old cards.
  outputs = [];
  cards = [];
  const screens = recall(SCREENS);
  const screenCount = count(screens);
  for (let i: number = 0; i < screenCount; i++) readOutputs(item(screens, i));
  // These layers are the present state, so none of them is marked as new.
  layers = readLayers(recall(LAYERS), false);
}

function readOutputs(screen: number): void {
  const list = field(field(screen, 'mosaic'), 'outputs');
  const length = count(list);
  for (let i: number = 0; i < length; i++) {
    const entry = item(list, i);
    const pos = field(entry, 'pos');
    const crop = field(entry, 'crop');
    const output = new RuleOutput();
    // The guid becomes a number here and in `readLayer`, so layers and outputs can be matched by
    // comparing numbers.
    output.screen = toTextId(field(screen, 'guid'));
    output.interfaceId = numberAt(entry, 'interfaceId');
    // The output covers only its crop, so the offset of the crop is added and the size is taken
    // from it: a `pos.x` of 1920 and a `crop.x` of 100 give 2020.
    output.x = numberAt(pos, 'x') + numberAt(crop, 'x');
    output.y = numberAt(pos, 'y') + numberAt(crop, 'y');
    output.width = numberAt(crop, 'width');
    output.height = numberAt(crop, 'height');

    const known = findById(recall(INTERFACES), 'interfaceId', output.interfaceId);
    // An output can belong to a canvas, which is looked up by the same number as an interface. A
    // canvas that is found goes first, and slot and card model then come from it.
    const canvas = findById(recall(CANVASES), 'canvasId', output.interfaceId);
    if (canvas !== 0) {
      output.slotId = numberAt(field(canvas, 'canvasIDObj'), 'slotId');
      addCard(output.slotId, numberAt(canvas, 'subCardModelId'));
    } else {
      output.slotId = numberAt(field(known, 'interfaceIdObj'), 'slotId');
      addCard(output.slotId, numberAt(field(field(known, 'auxiliaryInfo'), 'connectorInfo'), 'subCardModelId'));
    }
    outputs.push(output);
  }
}

function addCard(slotId: number, modelId: number): void {
  // Several outputs may sit on one card. It is added once per slot, or its places would be counted
  // again for each output.
  for (let i = 0; i < cards.length; i++) if ((cards[i] as RuleCard).slotId === slotId) return;
  const resource = field(findById(recall(CARDS), 'ModelId', modelId), 'Resource');
  // In the summary `DeviceModes` is a list and its first entry is taken, while in the maxima it is
  // the record itself.
  const summary = readLayerMode(item(field(field(resource, 'Summary'), 'DeviceModes'), 0));
  const maxima = readLayerMode(field(field(resource, 'MaxCount'), 'DeviceModes'));
  const card = new RuleCard();
  card.slotId = slotId;
  card.units = numberAt(item(field(item(field(summary, 'Scene'), 0), 'Unit'), 0), 'Count');
  card.mainLayers = numberAt(item(field(field(maxima, 'MainLayerCounts'), 'LayerCount'), 0), 'Count');
  const types = field(field(maxima, 'LayerTypeCounts'), 'LayerTypes');
  const length = count(types);
  for (let i: number = 0; i < length; i++) {
    const entry = item(types, i);
    // The places for cut layers are kept apart; the count of another type goes to `layers`.
    if (numberAt(entry, 'LayerType') === LAYER_CUT) card.cutLayers = numberAt(entry, 'Count');
    else card.layers = numberAt(entry, 'Count');
  }
  cards.push(card);
}

/** Reads the layer mode, which makes no difference: simulated devices have the same resources in all modes. */
function readLayerMode(modes: number): number {
  return item(field(item(field(modes, 'DeviceMode'), 0), 'LayerMode'), 0);
}

function readLayers(list: number, isAsked: boolean): RuleLayer[] {
  const read: RuleLayer[] = [];
  const length = count(list);
  for (let i: number = 0; i < length; i++) read.push(readLayer(item(list, i), isAsked));
  return read;
}

/**
 * Translates one layer for the rule. `isAsked` tells a layer in a question from one in the cache,
 * and only the former can be new.
 */
function readLayer(record: number, isAsked: boolean): RuleLayer {
  const layer = new RuleLayer();
  const place = field(record, 'layerIdObj');
  const window = field(record, 'window');
  const type = numberAt(place, 'type');
  const source = field(field(record, 'source'), 'primary');
  const shown = field(field(record, 'source'), 'general');
  const cutFill = field(record, 'cutFill');
  layer.layerId = numberAt(record, 'layerId');
  layer.screen = toTextId(field(place, 'screenGuid'));
  layer.region = numberAt(place, 'sceneType');
  // Without a `cutFill` record there is no fill. With one that names no `fillId`, the `fillId` of
  // the layer itself is used.
  layer.fillId = cutFill !== 0 ? toNumber(field(cutFill, 'fillId'), numberAt(record, 'fillId')) : 0;
  layer.isKeyed = numberAt(field(record, 'cutout'), 'enable') !== 0;
  layer.x = numberAt(window, 'x');
  layer.y = numberAt(window, 'y');
  layer.width = numberAt(window, 'width');
  layer.height = numberAt(window, 'height');

  layer.kind = KIND_LAYER;
  if (type === LAYER_CUT) layer.kind = KIND_CUT;
  // What is shown goes before the type of the layer: a background layer that shows a live
  // background becomes `KIND_LIVE_BACKGROUND`, not `KIND_FREE`. A cut layer keeps its kind unless
  // it shows one.
  if (numberAt(shown, 'sourceType') === SOURCE_LIVE_BACKGROUND) layer.kind = KIND_LIVE_BACKGROUND;
  else if (type === LAYER_BACKGROUND || type === LAYER_LOGO || type === LAYER_OSD) layer.kind = KIND_FREE;
  // The main source is preferred, so the capacity of a layer does not change when its backup takes
  // over.
  layer.capacity = readCapacity(source !== 0 ? source : shown);
  // Compared with the cached layers, which therefore have to be read before a question is judged.
  layer.isNew = isAsked && !isKnown(layer.layerId);
  return layer;
}

function isKnown(layerId: number): boolean {
  for (let i = 0; i < layers.length; i++) if ((layers[i] as RuleLayer).layerId === layerId) return true;
  return false;
}

function readCapacity(source: number): number {
  const type = numberAt(source, 'sourceType');
  let id = numberAt(source, 'sourceId');
  // A crop has the capacity of the input it is cut from, so its id is exchanged for that of the
  // input: crop 1001 of source 1 is looked up as interface 1. Source types outside this list have
  // capacity 0.
  if (type === SOURCE_CROP) id = numberAt(field(findById(recall(CROPS), 'cropId', id), 'cropIdObj'), 'sourceId');
  else if (type !== SOURCE_INPUT && type !== SOURCE_SPLICE && type !== SOURCE_INTERNAL && type !== SOURCE_DISK)
    return 0;
  const input = findById(recall(INTERFACES), 'interfaceId', id);
  return numberAt(field(field(input, 'auxiliaryInfo'), 'connectorInfo'), 'capacity');
}

function assess(list: number, replacesRegions: boolean): void {
  // The question is judged against the cached layers and does not enter the cache. A later
  // `update` has to bring the accepted layers.
  const verdicts = judgeLayers(layers, readLayers(list, true), outputs, cards, replacesRegions);
  const data = makeList();
  for (let i = 0; i < verdicts.length; i++) push(data, toItem(verdicts[i] as RuleVerdict));
  const reply = makeRecord();
  setNumber(reply, 'code', 0);
  setValue(reply, 'data', data);
  answer(reply);
}

function toItem(verdict: RuleVerdict): number {
  const interfaces = makeList();
  for (let i = 0; i < verdict.interfaces.length; i++) {
    const entry = makeRecord();
    setNumber(entry, 'interfaceId', verdict.interfaces[i] as number);
    push(interfaces, entry);
  }
  const record = makeRecord();
  // A verdict with layer id 0 belongs to no single layer, so the field is left out.
  if (verdict.layerId !== 0) setNumber(record, 'layerId', verdict.layerId);
  setNumber(record, 'state', verdict.state);
  setNumber(record, 'needResource', 1);
  setValue(record, 'interfaces', interfaces);
  return record;
}

/**
 * Tells for each screen how far its cards are used, once for PGM and once for PVW. The figures are
 * counted at the time of the call from the cached layers.
 */
function tellSlots(): void {
  const screens = recall(SCREENS);
  const screenCount = count(screens);
  const told = makeList();
  for (let i: number = 0; i < screenCount; i++) {
    const screen = item(screens, i);
    const id = toTextId(field(screen, 'guid'));
    const regions = makeList();
    push(regions, toRegion(id, PGM));
    push(regions, toRegion(id, PVW));
    const record = makeRecord();
    // Turned back into the text, since the number has a meaning only inside the plug-in.
    setValue(record, 'screenGuid', fromTextId(id));
    setValue(record, 'screenId', field(screen, 'screenId'));
    setValue(record, 'resources', regions);
    push(told, record);
  }
  const device = makeRecord();
  setValue(device, 'resourceLayerInfo', told);
  // The answer is a list of devices, here with a single entry for all screens.
  const list = makeList();
  push(list, device);
  const reply = makeRecord();
  setNumber(reply, 'code', 0);
  setValue(reply, 'data', list);
  answer(reply);
}

function toRegion(screen: number, region: number): number {
  const subcards = makeList();
  for (let i = 0; i < cards.length; i++) {
    const card = cards[i] as RuleCard;
    // A card without an output on this screen is left out, not told with zeros.
    if (!drives(card.slotId, screen)) continue;
    const use = countUse(layers, outputs, card.slotId, screen, region);
    const record = makeRecord();
    setNumber(record, 'slotId', card.slotId);
    // The total depends on the present use as well as on the card, so `countUse` comes first. The
    // total of main layers is a fixed number of the card.
    setNumber(record, 'totalCount', countPlaces(use, card));
    setNumber(record, 'usedCount', use.layers);
    setNumber(record, 'mainTotalCount', card.mainLayers);
    setNumber(record, 'mainUsedCount', use.mainLayers);
    setNumber(record, 'capacityMode', CAPACITY_SINGLE_LINK);
    push(subcards, record);
  }
  const told = makeRecord();
  setNumber(told, 'sceneType', region);
  setValue(told, 'subcards', subcards);
  return told;
}

/**
 * One output of the card on the screen is enough.
 */
function drives(slotId: number, screen: number): boolean {
  for (let i = 0; i < outputs.length; i++) {
    const output = outputs[i] as RuleOutput;
    if (output.slotId === slotId && output.screen === screen) return true;
  }
  return false;
}

function tellCaches(): void {
  const reply = makeRecord();
  // Gives back the layers as they were received, not the form that the rule works with.
  setValue(reply, 'layerCache', recall(LAYERS));
  answer(reply);
}

/*
 * Works out on which keys the objects of a snapshot lie and returns a copy in which each record's
 * index lists its keys. A custom habit is only read. Under the default habit the keys already held
 * are collected first, and then the bare objects are dealt free ones, which are gathered in
 * newKeys. Nothing is bound or noted in the habit here: the caller must do that with newKeys, or
 * the same keys would be dealt again next time.
 */
import { MAX_KEY_POSITION } from '../../api/contract/desk/keyPositions';
import { sortLayersByType } from '../../device/layerRules/sortLayersByType';
import { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type {
  DataChangePayload,
  PanelLayerRecord,
  PanelPresetRecord,
  PanelScreenRecord,
} from '../../foundation/types/businessSnapshot';
import type { NewKey } from './BindingRequests';
import type { KeyLayout } from './KeyLayout';
import { getLayerOriginId } from './layerOriginId';

/**
 * The new keys are those given in this round, not those the habit already had.
 */
export interface Placement {
  snapshot: DataChangePayload;
  newKeys: NewKey[];
}

const FIRST_KEY = 1;

/**
 * No keys become an empty index, and repeated ones are dropped in order: 4, 7, 4 gives 4, 7.
 */
const onKeys = <Item>(record: Item, keys: readonly number[] = []) => ({ ...record, index: [...new Set(keys)] });

/** Places the objects by a custom habit: each lies where the operator has put it, or on no key. */
export function placeByCustomHabit(snapshot: DataChangePayload, layout: KeyLayout): Placement {
  const { screens, layers, inputs, presets } = snapshot;
  return {
    snapshot: {
      ...snapshot,
      screens: screens.map((screen) => onKeys(screen, layout.getScreenKeys(screen.uid))),
      layers: layers.map((layer) => onKeys(layer, layout.getLayerKeys(layer) ?? layout.getDeviceLayerKeys(layer))),
      inputs: inputs.map((input) => onKeys(input, layout.getInputKeys(input))),
      presets: presets.map((preset) => onKeys(preset, layout.getPresetKeys(preset.id))),
    },
    newKeys: [],
  };
}

/**
 * Places the objects by the default habit: screens, layers and presets without a key get the first free one of their
 * area.
 */
export function placeByDefaultHabit(snapshot: DataChangePayload, layout: KeyLayout): Placement {
  // The three placing functions append to this one list. Inputs are never dealt a key.
  const newKeys: NewKey[] = [];
  const layers = placeLayers(snapshot, layout, newKeys);
  const screens = placeScreens(snapshot.screens, layout, newKeys);
  const presets = placePresets(snapshot.presets, layout, newKeys);
  const inputs = snapshot.inputs.map((input) => onKeys(input, layout.getInputKeys(input)));
  return { snapshot: { ...snapshot, screens, layers, inputs, presets }, newKeys };
}

/**
 * With 1 and 3 used it yields 2, 4, 5 and so on, up to and including the last position.
 */
export function* getFreeKeyPositions(used: Iterable<number>): Generator<number, undefined> {
  const taken = new Set(used);
  for (let key = FIRST_KEY; key <= MAX_KEY_POSITION; key++) if (!taken.has(key)) yield key;
}

/** Gives a function that hands out the free keys in rising order, and notes each one. */
function dealKeys(areaType: CommandCategory, used: readonly number[], newKeys: NewKey[]) {
  // One generator serves the whole area, so no key is dealt twice in a round.
  const free = getFreeKeyPositions(used);
  return (id: string | number, originId: string): number[] => {
    const keyPosition = free.next().value;
    // When the keys have run out, the object stays off and nothing is noted.
    if (keyPosition === undefined) return [];
    newKeys.push({ areaType, id: String(id), originId, keyPosition });
    return [keyPosition];
  };
}

function placeScreens(screens: readonly PanelScreenRecord[], layout: KeyLayout, newKeys: NewKey[]) {
  // An empty list counts as placed, so a screen that the habit keeps off is not dealt a key.
  const isPlaced = ({ uid }: PanelScreenRecord) => layout.getScreenKeys(uid) !== undefined;
  const placed = screens.filter(isPlaced).map((screen) => onKeys(screen, layout.getScreenKeys(screen.uid)));
  const used = placed.flatMap(({ index }) => index);
  const deal = dealKeys(CommandCategory.screen, used, newKeys);
  const others = screens.filter((screen) => !isPlaced(screen));
  return [...placed, ...others.map((screen) => onKeys(screen, deal(screen.uid, screen.originId)))];
}

function placePresets(presets: readonly PanelPresetRecord[], layout: KeyLayout, newKeys: NewKey[]) {
  const keys = new Map(presets.map(({ id }) => [id, layout.getPresetKeys(id)]));
  // Bindings of presets that are not in the snapshot block their keys too, but a hidden one only
  // if its preset is here. Ids may be texts, while the map has numbers.
  const used = layout.presetBindings
    .filter(({ hide, businessId }) => !hide || keys.has(Number(businessId)))
    .flatMap(({ positions }) => positions ?? []);
  const deal = dealKeys(CommandCategory.preset, used, newKeys);
  for (const serial of [...keys.keys()].sort((a, b) => a - b)) {
    // A dealt key stays, so while any device is loading the bare presets get none.
    keys.set(serial, keys.get(serial) ?? (layout.loadingSnList.length > 0 ? [] : deal(serial, layout.projectId)));
  }
  return presets.map((preset) => onKeys(preset, keys.get(preset.id)));
}

/** Gives the layers of the region that is being worked on. Only these lie on the layer keys of the default habit. */
function filterActionLayersForActiveScreen(
  layers: readonly PanelLayerRecord[],
  active: PanelScreenRecord | undefined,
): PanelLayerRecord[] {
  // Without an active screen no layer is chosen, and the result is empty.
  const ofRegion = layers
    .filter(({ attachScreenUid, region }) => attachScreenUid === active?.uid && region === Number(active.activeRegion))
    .map((record) => ({ record, serial: record.serial, layerIdObj: record }));
  return sortLayersByType(ofRegion).map(({ record }) => record);
}

function placeLayers(snapshot: DataChangePayload, layout: KeyLayout, newKeys: NewKey[]) {
  const areaType = CommandCategory.layer;
  const active = snapshot.screens.find(({ activeRegion }) => activeRegion !== ActiveRegion.INACTIVATED);
  const layers = filterActionLayersForActiveScreen(snapshot.layers, active);
  // The shown key and the habit's may differ while an operator's choice is fresh. With 5 chosen
  // and 3 in the habit, neither is dealt to another layer.
  const used = layers.flatMap((layer) =>
    [layout.getLayerKeys(layer) ?? [], layout.getHabitLayerKeys(layer) ?? []].flat(),
  );
  const deal = dealKeys(areaType, used, newKeys);
  const isLoading = active?.deviceSn?.some((sn) => layout.loadingSnList.includes(sn));
  // One awaited layer stops the dealing for the whole region, while layers with keys keep them.
  const isAwaiting = isLoading || layers.some((layer) => layout.mayBeAwaited(layer));
  const placed = layers.map((layer) =>
    onKeys(layer, layout.getLayerKeys(layer) ?? (isAwaiting ? [] : deal(layer.id, getLayerOriginId(layer)))),
  );

  // The background returns to the first key when that is free, unless the operator has just put it elsewhere.
  const [head, ...others] = placed;
  const isFirstKeyFree = !used.includes(FIRST_KEY) && !placed.some(({ index }) => index.includes(FIRST_KEY));
  // A choice of the operator counts here however old it is, beyond the window in which it wins
  // over the habit.
  if (head?.type !== LayerTypeBit.bkg || !isFirstKeyFree || isAwaiting || layout.findLayerTemporary(head))
    return placed;
  // If the first key is still free, nothing was dealt above, as dealing would have begun with it.
  // So the background has no other entry in the list.
  newKeys.push({ areaType, id: String(head.id), originId: getLayerOriginId(head), keyPosition: FIRST_KEY });
  return [onKeys(head, [FIRST_KEY]), ...others];
}

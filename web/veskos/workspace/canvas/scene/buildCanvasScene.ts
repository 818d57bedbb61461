/*
 * Turns a snapshot of the editor's state into what the canvas draws, in two stages:
 * `buildViewWindows` lays out the windows, and `buildCanvasScene` then fills those same windows
 * with layers. `toLook` makes the layers and passes each through `withScreenLook`, which calls
 * `toLook` again when the source is a screen. The path of windows grows by one each time, and that
 * ends the recursion. Both stages also take their previous result, so that unchanged records keep
 * their identity.
 */
import type { Size } from '../../../../common/geometry/shapes';
import { keepIfEqual } from '../../../../common/isEqual';
import { isLayerDrawn } from '../../../device/layerRules/drawnLayers';
import { filterLayersById, getScreenLayers, isBackgroundLayer } from '../../../device/layerRules/layerLookup';
import { findShare, isOnAll, isOnAny } from '../../../device/screenRules/commonState';
import { findScreenByGuid } from '../../../device/screenRules/screenLookup';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import type { EditorLayer } from '../../../layers/editorTypes';
import { findCutLayer } from '../../../layers/lookups/layerPicture';
import { findSourceScreen } from '../../../layers/lookups/shownSources';
import { readScreenLayers } from '../../../layers/screenLayers';
import type { LookChange } from '../../../scenes/switching/transitions';
import { getScreenViewOptions } from '../../../screens/canvas/getScreenViewOptions';
import type { CanvasInput } from './canvasInput';
import {
  type CanvasLayer,
  type CanvasLayers,
  type CanvasScene,
  isSameWindow,
  type ViewWindow,
  type WindowKey,
} from './canvasScene';
import { getScreenBounds, layoutScreens } from './layoutScreens';
import { toCanvasLayer } from './toCanvasLayer';
import { toViewWindow } from './toViewWindow';

/** How deep screens within screens are drawn. They multiply the layers, and deeper ones would be too small to see. */
const MAX_NESTED_SCREENS = 2;

/**
 * Items are matched by their place, not by guid. A window added at the front shifts the others, so
 * each is compared with a different one and comes out as new.
 */
const keepEach = <Item>(old: readonly Item[], next: readonly Item[]) =>
  keepIfEqual<readonly Item[]>(
    old,
    next.map((item, at) => keepIfEqual(old[at], item)),
  );

export function buildViewWindows(input: CanvasInput, view: Size, old: readonly ViewWindow[]): readonly ViewWindow[] {
  const screens = input.drawnGuids.flatMap((guid) => findScreenByGuid(guid, input.screenListModel) ?? []);
  const optionsByGuid = getScreenViewOptions([...input.viewScreenList, ...input.drawnGuids]);
  // A screen with a preview has two places here, PVW and PGM, which share the options of its guid.
  const windows = layoutScreens(screens, input.sizes, view).flatMap((place) => {
    const options = optionsByGuid.get(place.screen.guid);
    return options ? toViewWindow(place, options, input) : [];
  });
  return keepEach(old, windows);
}

export function buildCanvasScene(windows: readonly ViewWindow[], input: CanvasInput, old: CanvasScene): CanvasScene {
  const scene = windows.map((window) => {
    const { incoming, travels } = findTransition(window, input) ?? {};
    // During a transition these are the outgoing records, so `layers` holds the old look and
    // `incoming` the one that goes over it.
    const records = listRecords(window, input);
    const layers = toLook(records, [window], input);
    const offBackgrounds = records.filter(isOffBackground).map((record) => toCanvasLayer(record));
    // While a look comes in, nothing counts as selected. An incoming look without layers is an
    // empty array, which is truthy and does the same.
    return {
      window,
      layers,
      offBackgrounds,
      incoming: incoming && toLook(incoming, [window], input),
      travels,
      selected: incoming ? [] : filterLayersById(input.selectedLayerIdData, [...offBackgrounds, ...layers]),
      selectedTextIds: incoming ? [] : input.selectedComponentIds,
    };
  });
  return keepEach(old, scene);
}

const findTransition = ({ guid, sceneType }: WindowKey, { transitions }: CanvasInput): LookChange | undefined =>
  sceneType === RegionFlag.PGM ? transitions[guid] : transitions[guid]?.preview;

/**
 * Screens inside layers get their records here too. During a transition they show the outgoing
 * look alone, as nothing nested asks for `incoming`.
 */
const listRecords = (key: WindowKey, input: CanvasInput) =>
  findTransition(key, input)?.outgoing ?? getScreenLayers(key.guid, readScreenLayers(key.guid), [key.sceneType]);

const isOffBackground = (record: EditorLayer) => record.enable === OnOff.off && isBackgroundLayer(record);

/**
 * Builds the look of a screen. `path` names the windows that it is drawn inside; the last one is that of the records.
 */
function toLook(records: readonly EditorLayer[], path: readonly WindowKey[], input: CanvasInput): CanvasLayers {
  const screen = findScreenByGuid(path.at(-1)?.guid, input.screenListModel);
  const isThreeD = ({ sn }: EditorLayer) => Boolean(screen && findShare(screen, sn)?.threeD?.threeDEnable);
  // The cut layer is looked up among all records, before the filter. The sort works on the new
  // array from `map`, so the records keep their order.
  return records
    .filter(isLayerDrawn)
    .map((record) =>
      withScreenLook(toCanvasLayer(record, findCutLayer(record, records), isThreeD(record)), path, input),
    )
    .sort((a, b) => a.order - b.order);
}

/** Fills in what the screens show that a layer has as its sources. */
export function withScreenLook(layer: CanvasLayer, path: readonly WindowKey[], input: CanvasInput): CanvasLayer {
  const { content } = layer;
  if (content.kind === 'live' && content.look?.layers.some((part) => part.content.kind === 'screen')) {
    const { look } = content;
    const layers = look.layers.map((part) => withScreenLook(part, path, input));
    return { ...layer, content: { ...content, look: { ...look, layers } } };
  }
  // In a top window the path has length 1, and a screen source is filled in. Inside that it has
  // length 2, and is filled in again. At 3 it is over the limit, and the layer stays without a
  // look.
  if (content.kind !== 'screen' || path.length > MAX_NESTED_SCREENS) return layer;
  const screen = findSourceScreen({ sn: layer.sn, sourceId: content.screenId }, input.screenListModel);
  if (!screen) return layer;
  const key = { guid: screen.guid, sceneType: content.sceneType };
  const isProgramme = key.sceneType === RegionFlag.PGM;
  // `ftb` must be on throughout the screen to make it black, while a single `freeze` is enough for
  // frozen.
  const isBlack = isProgramme && isOnAll(screen, ({ ftb }) => ftb.enable);
  const isFrozen = isProgramme && isOnAny(screen, ({ freeze }) => freeze);
  const umd = layer.umd && (isBlack || isFrozen) ? { ...layer.umd, isBlack, isFrozen } : layer.umd;
  // A black screen needs no look, and one already on the path would repeat without end. The scene
  // type counts as well: a PGM window may show the PVW of its own screen.
  if (isBlack || path.some((outer) => isSameWindow(outer, key))) return umd === layer.umd ? layer : { ...layer, umd };
  const look = { bounds: getScreenBounds(screen), layers: toLook(listRecords(key, input), [...path, key], input) };
  return { ...layer, umd, content: { ...content, look } };
}

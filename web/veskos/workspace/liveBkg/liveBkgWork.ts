// What the canvas shows and does while a live background is edited: one screen with the sources on its outputs.

import type { Size } from '../../../common/geometry/shapes';
import { keepIfEqual } from '../../../common/isEqual';
import { followGestures } from '../../../kit/gestures/followGestures';
import { ownedBy } from '../../api/stores/owners';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import { isKeyTaken } from '../../foundation/ui/useShortcuts';
import { stopAll } from '../../foundation/utils/stopAll';
import { useLiveBkgEditStore, withChosenSources } from '../../layers/liveBkg/liveBkgEditStore';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { withScreenLook } from '../canvas/scene/buildCanvasScene';
import { type CanvasInput, readCanvasInput, watchLayerInput, watchWindowInput } from '../canvas/scene/canvasInput';
import type { CanvasScene, ViewWindow } from '../canvas/scene/canvasScene';
import { layoutScreens } from '../canvas/scene/layoutScreens';
import { toLiveBkgLayers } from '../canvas/scene/liveBkgLook';
import { toViewWindow } from '../canvas/scene/toViewWindow';
import type { CanvasWork } from '../canvas/startLayerCanvas';
import type { CanvasView, PlacedScene } from '../canvas/view/CanvasView';
import { findLayerAt } from '../canvas/view/hitTest';

/** The keys of the sources that are selected in the editor. */
export const selectedLiveBkgKeysAtom = ownedBy(
  'project',
  createAtom<readonly number[]>('selected-live-bkg-sources', []),
);

const NO_OPTIONS: ViewWindow['options'] = {
  showScreenName: true,
  showActiveBorder: false,
  showPGMPVMTag: false,
  showFullscreenButton: false,
  showPGMEdit: false,
  showLayerCapture: false,
  dragLayerEnabled: false,
};

/** The states of a window that mean nothing here, as nobody sees this picture yet. */
const OFF_AIR = {
  isActive: false,
  isFrozen: false,
  isBlack: false,
  isPgmEdit: false,
  isProgrammeOpen: false,
  isLocked: false,
  resources: [],
  programmeAudio: undefined,
};

function buildScene(input: CanvasInput, view: Size): CanvasScene {
  const { currentEditItem: item } = useLiveBkgEditStore.getState();
  const screen = findEditorScreen(item?.screenGuid);
  const place =
    screen && layoutScreens([screen], new Map(), view).find(({ sceneType }) => sceneType === RegionFlag.PGM);
  if (!item || !place) return [];
  const alone = { ...place, hasPreview: false, row: 0, column: 0, frame: { ...place.frame, x: 0, y: 0 } };
  const window = { ...toViewWindow(alone, NO_OPTIONS, input), ...OFF_AIR };
  const layers = toLiveBkgLayers(withChosenSources(item), screen).map((layer) =>
    withScreenLook(layer, [window], input),
  );
  const selectedKeys = selectedLiveBkgKeysAtom.get();
  return [
    {
      window,
      layers,
      offBackgrounds: [],
      incoming: undefined,
      travels: undefined,
      selectedTextIds: [],
      selected: layers.filter(({ layerId }) => selectedKeys.includes(layerId)),
    },
  ];
}

const followLiveBkgScene: CanvasWork['followScene'] = (onChange) => {
  let known: { scene: CanvasScene; windows: readonly ViewWindow[] } = { scene: [], windows: [] };
  let lastView: Size | undefined;
  let isStale = true;
  function note(): void {
    isStale = true;
    onChange();
  }

  const stop = stopAll(
    watchWindowInput(note),
    watchLayerInput(note),
    useLiveBkgEditStore.subscribe(note),
    selectedLiveBkgKeysAtom.subscribe(note),
    () => selectedLiveBkgKeysAtom.set([]),
  );

  function read(view: Size) {
    if (isStale || view !== lastView) {
      const scene = keepIfEqual(known.scene, buildScene(readCanvasInput(), view));
      if (scene !== known.scene)
        known = {
          scene,
          windows: keepIfEqual(
            known.windows,
            scene.map(({ window }) => window),
          ),
        };
      isStale = false;
      lastView = view;
    }
    return known;
  }

  return { read, stop };
};

/**
 * Follows the pointer. A press selects the source that lies there. The sources stay on their outputs, so nothing can be
 * dragged.
 */
const followPointer = (element: HTMLElement, view: CanvasView) =>
  followGestures<PlacedScene>(
    element,
    () => ({
      listItems: () => view.read(),
      getRect: ({ mapping }) => mapping.to,
      toContentPoint: (point) => point,
      pan: (by) => view.pan(by),
      zoom: (factor, about) => view.zoom(factor, about),
      maxNotches: 1,
      press({ point, findItem }) {
        const scene = findItem();
        const source = scene && findLayerAt(scene, point);
        selectedLiveBkgKeysAtom.set(source ? [source.layerId] : []);
        return undefined;
      },
    }),
    element.parentElement ?? element,
  );

/** Follows the keys. Page up and down go through the sources. */
function followKeys(element: HTMLElement, view: CanvasView): () => void {
  function onKeyDown(event: KeyboardEvent): void {
    const step = { PageUp: 1, PageDown: -1 }[event.key];
    if (!step || isKeyTaken(event)) return;
    event.preventDefault();
    const keys = view.read().flatMap(({ layers }) => layers.map(({ layerId }) => layerId));
    const at = keys.indexOf(selectedLiveBkgKeysAtom.get()[0] ?? -1);
    const next = keys.at(at < 0 ? Math.min(step, 0) : (at + step) % keys.length);
    if (next !== undefined) selectedLiveBkgKeysAtom.set([next]);
  }
  element.addEventListener('keydown', onKeyDown);
  return () => element.removeEventListener('keydown', onKeyDown);
}

export const LIVE_BKG_WORK: CanvasWork = {
  readPageName: () => 'LiveBKG页面',
  followScene: followLiveBkgScene,
  followPointer,
  followKeys,
};

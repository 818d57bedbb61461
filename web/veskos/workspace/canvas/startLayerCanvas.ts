import type { Rectangle } from '../../../common/geometry/shapes';
import { ZOOM_STEP } from '../../../common/geometry/viewport';
import { keepIfEqual } from '../../../common/isEqual';
import { toElementPoint } from '../../../kit/gestures/toElementPoint';
import { themeChoice } from '../../../kit/theme/tokens';
import { getPageMode, PageMode } from '../../foundation/config/routes';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { currentRouteAtom } from '../../foundation/stores/currentRoute';
import { pageLanguageAtom } from '../../foundation/stores/pageLanguageAtom';
import { stopAll } from '../../foundation/utils/stopAll';
import { setLivePicturesCalm } from '../../inputs/live/followVideoFrames';
import { useEditorStore } from '../../layers/layerEditorStore';
import { getTransitionProgress, transitionsAtom } from '../../scenes/switching/transitions';
import { resetScreenView, saveScreenSizeMap } from '../../screens/canvas/screenSizeMap';
import {
  type CanvasEditorHost,
  canvasHostAtom,
  canvasScaleAtom,
  cutInHandAtom,
  dropPreviewAtom,
  isDraggingLayersAtom,
  isGridShownAtom,
} from './canvasHost';
import { createPalette } from './drawing/createPalette';
import { keepRenderer } from './drawing/keepRenderer';
import { watchPixelRatio } from './drawing/watchPixelRatio';
import { watchSourcePictures } from './drawing/watchSourcePictures';
import { isSelectionResizable } from './gestures/editWindows';
import { followKeys } from './gestures/followKeys';
import { followPointer } from './gestures/followPointer';
import { findInterestRect, getInterestFrame } from './gestures/interestRect';
import { paintCanvas } from './paint/paintCanvas';
import type { ViewWindow } from './scene/canvasScene';
import { followCanvasScene } from './scene/followCanvasScene';
import { followOsdTicks } from './scene/osdTicks';
import { setFullscreenScreen } from './scene/screenPaging';
import { CanvasView, type PlacedScene } from './view/CanvasView';
import { findDropTarget } from './view/hitTest';

/** The side of a grid cell, in device pixels. */
const GRID_CELL = 120;
const MIN_GRID_STEP_PX = 8;

export interface PlacedWindow {
  window: ViewWindow;
  /** The rectangle in the pixels of the view. */
  rect: Rectangle;
}

/** What a canvas shows, and what the pointer and the keys do on it. */
export interface CanvasWork {
  /** Gives the name that the log has for the page, once the canvas begins. */
  readPageName(): string;
  followScene: typeof followCanvasScene;
  followPointer(element: HTMLElement, view: CanvasView): () => void;
  followKeys(element: HTMLElement, view: CanvasView): () => void;
}

const LAYER_WORK: CanvasWork = {
  readPageName: () => (getPageMode(currentRouteAtom.get()) === PageMode.mvr ? 'MVR页面' : '编辑页面'),
  followScene: followCanvasScene,
  followPointer,
  followKeys,
};

export type RunningCanvas = ReturnType<typeof startLayerCanvas>;

/**
 * Draws the screens into the element and follows what the operator does on it. Without `work`, layers are drawn and
 * edited.
 */
export function startLayerCanvas(element: HTMLElement, work = LAYER_WORK) {
  const windowsAtom = createAtom<readonly PlacedWindow[]>('canvas-windows', []);
  const unavailableAtom = createAtom('canvas-unavailable', false);
  let frame: number | undefined;
  let isStopped = false;
  let palette = createPalette();
  const pageName = work.readPageName();
  const view = new CanvasView(requestFrame, work.followScene);
  const renderer = keepRenderer(element, {
    create: async (...of) => (await import('./drawing/createCanvasRenderer')).createCanvasRenderer(...of),
    requestFrame,
    onUnavailable: unavailableAtom.set,
  });

  function requestFrame(): void {
    if (!isStopped) frame ??= requestAnimationFrame(drawFrame);
  }

  function drawFrame(): void {
    frame = undefined;
    const scenes = view.read();
    const windows = scenes.map(({ window, mapping }) => ({ window, rect: mapping.to }));
    windowsAtom.set(keepIfEqual(windowsAtom.get(), windows));
    canvasScaleAtom.set(view.viewport.scale);
    showGrid(element, view.viewport.scale);
    if (view.size.width === 0 || view.size.height === 0) return;
    const painting = {
      scenes,
      visibleArea: { x: 0, y: 0, ...view.size },
      marks: view.marks,
      dropPreview: dropPreviewAtom.get(),
      getProgress: advanceTransition,
      canResize: isSelectionResizable,
      findInterestFrame(scene: PlacedScene) {
        const interest = findInterestRect(scene);
        return interest && getInterestFrame(scene, interest);
      },
    };
    renderer.get()?.draw(paintCanvas(painting, palette), view.size);
  }

  /** Gives how far a transition has come. Only a running one asks for frames by itself. */
  function advanceTransition(guid: string): number {
    const transition = transitionsAtom.get()[guid];
    const progress = transition ? getTransitionProgress(transition, performance.now()) : 1;
    if (transition?.timing.kind === 'timed' && progress < 1) requestFrame();
    return progress;
  }

  function renewPalette(): void {
    palette = createPalette();
    requestFrame();
  }

  /**
   * Finds the pictures anew, but keeps the labels that are drawn: pictures come from every device, and while a project
   * is loaded by the hundred.
   */
  function renewPictures(): void {
    palette = { ...palette };
    requestFrame();
  }

  const observer = new ResizeObserver(() => view.resize({ width: element.clientWidth, height: element.clientHeight }));
  observer.observe(element);
  canvasHostAtom.set(createHost(element, view));

  const stop = stopAll(
    () => {
      isStopped = true;
      if (frame !== undefined) cancelAnimationFrame(frame);
      observer.disconnect();
      canvasHostAtom.set(undefined);
      setLivePicturesCalm(false);
    },
    renderer.stop,
    () => logger.info(`${pageName}webgl实例销毁`),
    view.stop,
    work.followPointer(element, view),
    work.followKeys(element, view),
    followOsdTicks(),
    dropPreviewAtom.subscribe(requestFrame),
    cutInHandAtom.subscribe(requestFrame),
    isGridShownAtom.subscribe(requestFrame),
    isDraggingLayersAtom.subscribe(setLivePicturesCalm),
    // Any change of the store may show in the handles of a layer. A frame in which nothing differs is not drawn.
    useEditorStore.subscribe(requestFrame),
    ...[themeChoice, pageLanguageAtom].map((each) => each.subscribe(renewPalette)),
    watchSourcePictures(renewPictures),
    watchPixelRatio(renewPalette),
  );
  return { view, windowsAtom, unavailableAtom, stop };
}

/**
 * Shows the grid behind the screens. Its cells grow with them. Very close lines would only be a grey area, so there are
 * none.
 */
function showGrid({ style }: HTMLElement, scale: number): void {
  const stepPx = scale * GRID_CELL;
  const step = !isGridShownAtom.get() || stepPx < MIN_GRID_STEP_PX ? '' : `${stepPx.toFixed(2)}px`;
  if (style.getPropertyValue('--grid-step') !== step) style.setProperty('--grid-step', step);
}

const createHost = (element: HTMLElement, view: CanvasView): CanvasEditorHost => ({
  focus: () => element.focus({ preventScroll: true }),
  handleCanvasZoom: (direction) => view.zoom(direction === 'zoomIn' ? ZOOM_STEP : 1 / ZOOM_STEP),
  handleCanvasResponsive: (fitsSelection) => (fitsSelection ? view.fitSelection() : view.fitAll()),
  handleResetView() {
    resetScreenView();
    saveScreenSizeMap();
    setFullscreenScreen(undefined);
    view.fitAll();
  },
  findDropTarget: ({ x, y }) => findDropTarget(view, toElementPoint(element, { clientX: x, clientY: y })),
  readScene: () => view.read(),
});

import { useMemo, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { STEP_REST_MS, useHand } from '../../../../kit/form/useHand';
import type { FormLayer } from '../../../../veskos/device/geometry/positionFields';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { BorderSide } from '../../../attributes/border/layerBorder';
import { limitLockedSide, type PlaceAttribute, type PlaceKey } from '../../../attributes/place/layerPlace';
import type { PageMessageId } from '../../../messages/lookup';
import { borderSetting, windowSetting } from '../switcher/layerSettings';
import { findLookObstacle, findMoveObstacle, findResizeObstacle } from '../switcher/obstacles';
import { useChosenScreen, useSelectedLayers } from '../switcher/selection';
import { useSwitcherStore } from '../switcher/switcherStore';
import { hasBorder, readBorderWidth, setBorderWidth } from './layerBorders';
import { getShownRatio, isRatioLocked, placeAt, readPlace, toFormLayers, toFormScreen } from './layerPlaces';

/** A number of the selected layers that a field or fader can move. */
export type LayerFunction = PlaceKey | BorderSide;

export interface FunctionState extends PlaceAttribute {
  /** Why the number cannot be changed now. */
  obstacle: PageMessageId | undefined;
  /** The range of a fader. It keeps layers on their screen, also those that may leave it. */
  reach: { min: number; max: number };
}

const isBorderSide = (key: LayerFunction): key is BorderSide => key === 'hWidth' || key === 'vWidth';

const hasBorderOn = ({ border }: LayerRecord) => Boolean(border.enable);

/** Gives the numbers of the selected layers, and the functions that change them. Nothing if no layer is selected. */
export function useLayerFunctions() {
  const layers = useSelectedLayers();
  const chosen = useChosenScreen();
  const screen = useMemo(() => chosen && toFormScreen(chosen), [chosen]);
  const description = useSwitcherStore((state) => state.description);
  // Only the shape of a source matters here. Its signal may come and go all the time.
  const ratios = useSwitcherStore(
    useShallow((state) => (screen ? layers.map((layer) => getShownRatio(layer, screen, state)) : [])),
  );
  const windowHand = useHand(windowSetting, layers);
  const borderHand = useHand(borderSetting, layers);
  /** The layers as they were when this gesture began. */
  const before = useRef<{ layers: FormLayer[]; of: unknown; movedAtMs: number }>(undefined);
  const [first, ...others] = layers;
  if (!first || !screen) return undefined;

  const findObstacle = (find: (layer: LayerRecord) => PageMessageId | undefined) => layers.map(find).find(Boolean);
  const [move, resize, look] = [findMoveObstacle, findResizeObstacle, findLookObstacle].map(findObstacle);
  const bordered = layers.every((layer) => hasBorder(description, layer)) ? layers.filter(hasBorderOn) : [];
  const formLayers = toFormLayers(layers, screen);
  const place = readPlace(formLayers, screen);
  const onScreen = readPlace(
    formLayers.map((layer) => ({ ...layer, mayLeaveScreen: false })),
    screen,
  );
  const isLocked = layers.every(isRatioLocked);
  const ratio = ratios[0] ?? 0;
  const toPlaceState = (key: PlaceKey, obstacle: PageMessageId | undefined): FunctionState => {
    const { min, max } = { ...onScreen[key], ...(isLocked && limitLockedSide(key, onScreen, ratio)) };
    return { ...place[key], obstacle, reach: { min, max } };
  };
  const border = look ?? (bordered.length > 0 ? undefined : 'mini-border-off');
  const toWidthState = (side: BorderSide): FunctionState => {
    const width = readBorderWidth(bordered.length > 0 ? bordered : layers, side, screen, description);
    return { ...width, obstacle: border, reach: width };
  };
  const states: Record<LayerFunction, FunctionState> = {
    x: toPlaceState('x', move),
    y: toPlaceState('y', move),
    width: toPlaceState('width', resize),
    height: toPlaceState('height', resize),
    hWidth: toWidthState('hWidth'),
    vWidth: toWidthState('vWidth'),
  };

  /** Reads the newest state of the layers. Others may be selected already when a typed value comes. */
  function readNewest(): FormLayer[] {
    const lists = useSwitcherStore.getState();
    const newest = layers.flatMap(({ layerId }) => lists.layers.find((layer) => layer.layerId === layerId) ?? []);
    return screen ? toFormLayers(newest, screen, lists) : [];
  }

  function movePlace(key: PlaceKey, value: number): boolean {
    if (!screen) return false;
    const nowMs = Date.now();
    const { current } = before;
    const isGoingOn = current && current.of === windowHand && nowMs - current.movedAtMs < STEP_REST_MS;
    const held = isGoingOn ? current.layers : readNewest();
    before.current = { layers: held, of: windowHand, movedAtMs: nowMs };
    return windowHand.move(placeAt(held, screen, key, value));
  }

  return {
    layers: [first, ...others] as const,
    screen,
    states,
    ratio,
    isLocked,
    /** Sets a number, in the units that are shown. Gives false when it cannot be changed. */
    move(key: LayerFunction, value: number): boolean {
      if (states[key].obstacle) return false;
      if (!isBorderSide(key)) return movePlace(key, value);
      const setWidth = setBorderWidth(key, value, screen);
      return borderHand.move((old) => (old.enable ? setWidth(old) : old));
    },
    /** Ends the gesture. After single steps, as of a fader, it stays open for a while. */
    release(afterSteps = false): void {
      if (!afterSteps) before.current = undefined;
      windowHand.release(afterSteps);
      borderHand.release(afterSteps);
    },
  };
}

export type LayerFunctions = NonNullable<ReturnType<typeof useLayerFunctions>>;

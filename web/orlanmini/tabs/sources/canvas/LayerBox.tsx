import { type KeyboardEvent, type MouseEvent, useRef, useState } from 'react';
import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import { keepIfEqual } from '../../../../common/isEqual';
import { KitIcon } from '../../../../kit/controls/iconFont';
import type { Hand } from '../../../../kit/form/useHand';
import { readArrowStep } from '../../../../kit/gestures/arrowSteps';
import { VideoPlayServiceRegistry } from '../../../../kit/video/VideoPlayServiceRegistry';
import { isLayerRoamSupported } from '../../../../veskos/device/capabilities/layerFeatures';
import { toEdgeRatios } from '../../../../veskos/device/geometry/layerStyles';
import { LayerCopyType } from '../../../../veskos/foundation/enums/layer';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
import { getBorderShape } from '../../../../veskos/foundation/tables/borderShapes';
import type { LayerBorder, LayerRecord } from '../../../../veskos/foundation/types/layer';
import { type DragData, DragRnd } from '../../../canvas/box/DragRnd';
import type { DragLineHooks } from '../../../canvas/guides/DragLine';
import { type PageMessageId, useFormatMessage } from '../../../messages/lookup';
import { EchoWindow } from '../../../preview/EchoWindow';
import { findLockedPixelRatio } from '../attributes/layerPlaces';
import { getEchoState } from '../switcher/followEchoChoices';
import { findMoveObstacle, findResizeObstacle } from '../switcher/obstacles';
import { addsToSelection, selectLayers, toggleLayer } from '../switcher/selection';
import { useSwitcherStore } from '../switcher/switcherStore';
import { type BoxLook, describeBox } from './describeBox';
import { limitMove } from './limitMove';
import { takesSources } from './showSource';

interface LayerBoxProps extends DragLineHooks {
  layer: LayerRecord;
  /** The part of the canvas that the screen fills, in the coordinates of the layers. */
  screen: Rectangle;
  scale: number;
  obstacle: PageMessageId | undefined;
  isSelected: boolean;
  /** Whether other layers move along. The box then does not attract them. */
  isOneOfSeveral: boolean;
  /** Whether a source is held over the box. */
  isTarget: boolean;
  /** The selected layers that can be moved, as they are now. */
  movable: readonly LayerRecord[];
  /** The operator's hand, which moves all of these. It knows them only as they were when they were selected. */
  hand: Omit<Hand<LayerRecord, Rectangle>, 'things'>;
}

/** A layer on the canvas, with the live picture of its source. It is moved and resized in the preview at once. */
export function LayerBox(props: LayerBoxProps) {
  const { layer, screen, scale, obstacle, isSelected, isOneOfSeveral, isTarget, movable, hand, ...hooks } = props;
  const { layerId, window, general, source, layerIdObj, border, mask } = layer;
  const formatMessage = useFormatMessage();
  const sn = useSwitcherStore(({ device }) => device?.sn ?? '');
  const isVirtual = useSwitcherStore((state) => state.isVirtual);
  const description = useSwitcherStore((state) => state.description);
  const lockedRatio = useSwitcherStore((state) => findLockedPixelRatio(layer, state));
  const look = useRef<BoxLook>(undefined);
  const { colour, echo } = useSwitcherStore((state) => {
    look.current = keepIfEqual(look.current, describeBox(layer, state));
    return look.current;
  });
  const echoState = useSwitcherStore(({ device, origins, echoChoices }) => {
    const origin = origins.find((one) => one.device.sn === echo?.originSn);
    return getEchoState(origin?.device ?? device, echoChoices);
  });
  const place = { x: window.x - screen.x, y: window.y - screen.y };
  /** The windows of all layers that move along, as they were at the first step. */
  const before = useRef<ReadonlyMap<number, Rectangle>>(undefined);
  /** Where the box was when it was pressed. Until the hand drags it, others may move it on. */
  const pressedAt = useRef<Point>(place);
  const wasJustSelected = useRef(false);
  const [gesture, setGesture] = useState(0);

  const moveObstacle = obstacle ?? findMoveObstacle(layer);
  const toPlaced = (one: LayerRecord) => ({
    window: one.window,
    mayLeaveScreen: isLayerRoamSupported(description, one.layerIdObj.type),
  });
  const limits = limitMove(window, (isSelected ? movable : [layer]).map(toPlaced), screen);

  /** Ends the gesture when a step was refused, or the layers are gone. */
  const stopUnless = (isMoved: boolean) => isMoved || setGesture(gesture + 1);

  function press(event: PointerEvent, { x, y }: DragData): void {
    before.current = undefined;
    pressedAt.current = { x, y };
    wasJustSelected.current = !isSelected;
    if (isSelected) return;
    if (addsToSelection(event)) toggleLayer(layerId);
    else selectLayers([layerId]);
  }

  function click(event: MouseEvent): void {
    if (!wasJustSelected.current) {
      if (addsToSelection(event)) toggleLayer(layerId);
      else selectLayers([layerId]);
    }
    wasJustSelected.current = false;
  }

  function drag(to: Point): void {
    if (!before.current && to.x === pressedAt.current.x && to.y === pressedAt.current.y) return;
    // The move may be made again after the gesture has ended, and has to give the same then.
    const starts = before.current ?? new Map(movable.map((one) => [one.layerId, one.window]));
    before.current = starts;
    const from = starts.get(layerId) ?? window;
    const by = { x: to.x + screen.x - from.x, y: to.y + screen.y - from.y };
    stopUnless(
      hand.move((now, one) => {
        const old = starts.get(one.layerId) ?? now;
        return { ...now, x: old.x + by.x, y: old.y + by.y };
      }),
    );
  }

  function drop(_: PointerEvent, to: DragData): void {
    drag(to);
    before.current = undefined;
    hand.release();
  }

  const resize = ({ x, y, width, height }: Rectangle) =>
    stopUnless(hand.move(() => ({ x: x + screen.x, y: y + screen.y, width, height })));

  function pressKey(event: KeyboardEvent) {
    const step = readArrowStep(event);
    const isChoice = event.key === 'Enter' || event.key === ' ';
    if (!step && !isChoice) return undefined;
    event.preventDefault();
    // The arrow key stops here, since it must not move what is selected elsewhere.
    if (isChoice || !isSelected) {
      // With an arrow, Shift stands for a larger step.
      if (isChoice && addsToSelection(event)) toggleLayer(layerId);
      else selectLayers([layerId]);
      return undefined;
    }
    if (!step || moveObstacle) return undefined;
    const clacX = Math.min(Math.max(place.x + step.x, limits.minx), limits.maxx);
    const clacY = Math.min(Math.max(place.y + step.y, limits.miny), limits.maxy);
    const by = { x: clacX - place.x, y: clacY - place.y };
    if (!hand.move((now) => ({ ...now, x: now.x + by.x, y: now.y + by.y }))) return undefined;
    hand.release(true);
    return { clacX, clacY };
  }

  const name = `${general.name} · ${source.general.sourceName || formatMessage({ id: 'mini-canvas-no-source' })}`;
  const isFixed = moveObstacle !== undefined;
  const isMasked = mask.enable === OnOff.on;
  const covered = toCoveredEdges(mask);
  return (
    <DragRnd
      key={gesture}
      {...hooks}
      scale={scale}
      isSelected={isSelected}
      className={`layer-box ${isOneOfSeveral ? 'drag-line-disabled' : ''} ${isTarget ? 'is-target' : ''} ${isMasked ? 'is-masked' : ''}`}
      idx={!obstacle && takesSources(layer) ? layerId : undefined}
      position={place}
      size={window}
      limitValue={limits}
      bounds={toPlaced(layer).mayLeaveScreen ? undefined : 'parent'}
      lockAspectRatio={lockedRatio}
      isLocked={isFixed}
      isFixedSize={isOneOfSeveral || findResizeObstacle(layer) !== undefined}
      isShowThreshold
      label={name}
      title={moveObstacle ? `${name}\n${formatMessage({ id: moveObstacle })}` : name}
      onDragStart={press}
      onDrag={(_, data) => drag(data)}
      onDragStop={drop}
      onResize={(_event, _direction, _element, box) => resize(box)}
      onResizeStop={() => hand.release()}
      onCancel={hand.cancel}
      onClick={click}
      onKeyDown={pressKey}
    >
      <div
        className="picture"
        aria-hidden
        style={{
          background: colour,
          ...toFlip(general.flipType),
          clipPath: isMasked ? `inset(${covered.join(' ')})` : undefined,
        }}
      >
        {echo && (
          <EchoWindow
            {...echo}
            echoState={echoState}
            canvasId={`layer-box-${layerIdObj.sceneType}-${layerId}`}
            videoInstance={VideoPlayServiceRegistry.getInstance(echo.originSn ?? sn)}
            isVirtualDevice={isVirtual && echo.originSn === undefined}
            uiScale={scale}
          />
        )}
      </div>
      {border.enable === OnOff.on && <Border {...border} covered={covered} />}
      <span className="name">
        {isFixed && <KitIcon type="icon-suoding" />}
        {general.name}
      </span>
    </DragRnd>
  );
}

/** Mirrors the picture of a flipped layer, by a property of the style sheet. Texts in its place stay readable. */
const toFlip = (type: LayerCopyType) => ({
  '--flip': `${type & LayerCopyType.horizontal ? -1 : 1} ${type & LayerCopyType.vertical ? -1 : 1}`,
});

/** Gives how much the mask covers at the top, right, bottom and left, as lengths for the style. */
function toCoveredEdges(mask: LayerRecord['mask']): string[] {
  const { enable, topRatio, rightRatio, bottomRatio, leftRatio } = toEdgeRatios(mask);
  return [topRatio, rightRatio, bottomRatio, leftRatio].map((ratio) => `${enable === OnOff.on ? 100 * ratio : 0}%`);
}

/** The border, which runs around what the mask leaves of the layer. */
function Border({ type, color, size: { hWidth, vWidth }, covered }: LayerBorder & { covered: readonly string[] }) {
  const { R, G, B } = color;
  const { outside, isSoft } = getBorderShape(type);
  return (
    <span
      className="border"
      data-soft={isSoft}
      style={{
        inset: covered.map((edge, at) => `calc(${edge} - ${(at % 2 === 0 ? vWidth : hWidth) * outside}px)`).join(' '),
        borderWidth: `${vWidth}px ${hWidth}px`,
        borderColor: `rgb(${R} ${G} ${B})`,
      }}
    />
  );
}

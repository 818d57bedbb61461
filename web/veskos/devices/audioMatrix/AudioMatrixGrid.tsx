import { Maximize2, Minimize2 } from 'lucide-react';
import { type KeyboardEvent, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Point } from '../../../common/geometry/shapes';
import { useCoarsePointer } from '../../../kit/config/providers/useCoarsePointer';
import { ARROW_STEPS } from '../../../kit/gestures/arrowSteps';
import { followGestures } from '../../../kit/gestures/followGestures';
import { toElementPoint } from '../../../kit/gestures/toElementPoint';
import { colon } from '../../foundation/messages/colon';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { GridView } from './GridView';
import {
  findSpot,
  findSwitched,
  type GridCursor,
  type GridScene,
  type GridSpot,
  isSwitch,
  measureGrid,
  moveCursor,
  type SwitchName,
  toSpot,
} from './gridScene';
import { AudioMatrixAxis, type AudioMatrixCell } from './matrixChannels';
import { nameLine } from './paintGrid';

interface AudioMatrixGridProps {
  scene: GridScene;
  onCollapse(isCollapsed: boolean): void;
  onToggle(row: AudioMatrixCell, column: AudioMatrixCell): void;
  onSwitch(channels: readonly AudioMatrixCell[], name: SwitchName, isOn: boolean): void;
}

const STEPS: typeof ARROW_STEPS = {
  ...ARROW_STEPS,
  PageUp: { x: 0, y: -8 },
  PageDown: { x: 0, y: 8 },
};
const START: GridCursor = { row: 0, column: 0 };
/** The factor by which two fingers have to move apart, or together, for the other view. */
const ZOOM_THRESHOLD = 1.2;

const SWITCH_NAMES = { isMute: 'audio-matrix-mute', testAudioEnable: 'audio-matrix-test-tone' } as const;

/**
 * The crosspoints of the audio matrix. The wheel scrolls, and zooms with Ctrl; a drag pans; the arrow keys go about.
 */
export function AudioMatrixGrid({ scene, onCollapse, onToggle, onSwitch }: AudioMatrixGridProps) {
  const formatMessage = useFormatMessage();
  const surface = useRef<HTMLDivElement>(null);
  const [view, setView] = useState<GridView>();
  const [isUnavailable, setUnavailable] = useState(false);
  /** The crosspoint to which the arrow keys have led. */
  const [cursor, setCursor] = useState<GridCursor>();
  const isCoarse = useCoarsePointer();
  const { isCollapsed } = scene;
  const measures = useMemo(() => measureGrid(isCoarse, scene), [isCoarse, scene]);
  const corner = {
    width: measures.headers[AudioMatrixAxis.row].depthPx,
    height: measures.headers[AudioMatrixAxis.col].depthPx,
  };

  function describe(spot: GridSpot | undefined): string {
    if (!spot) return '';
    if (isSwitch(spot)) {
      const { name = '', isOn = false } = findSwitched(scene, spot) ?? {};
      const state = formatMessage({ id: isOn ? 'audio-matrix-on' : 'audio-matrix-off' });
      return `${name}${colon()}${formatMessage({ id: SWITCH_NAMES[spot.name] })}, ${state}`;
    }
    const [row, column] = [scene.rows[spot.row], scene.columns[spot.column]];
    const isConnected = scene.points.some((point) => point.row === spot.row && point.column === spot.column);
    const sign = isConnected ? '→' : '↛';
    return row && column ? `${nameLine(row)} ${sign} ${nameLine(column)}` : '';
  }

  function act(spot: GridSpot | undefined): void {
    if (!spot) return;
    if (isSwitch(spot)) {
      const switched = findSwitched(scene, spot);
      if (switched) onSwitch(switched.channels, spot.name, !switched.isOn);
      return;
    }
    const [row, column] = [scene.rows[spot.row], scene.columns[spot.column]];
    if (row?.channel && column?.channel) onToggle(row.channel, column.channel);
    else if (row && column) {
      // A click on a collapsed crosspoint opens it, since one click must not connect many channels at once.
      view?.showCursor(spot, cursor !== undefined);
      onCollapse(false);
    }
  }

  const zoomed = useRef(1);
  const toSurface = useEffectEvent((on: GridView) => ({
    listItems: () => [],
    getRect: () => ({ x: 0, y: 0, width: 0, height: 0 }),
    toContentPoint: (point: Point) => point,
    scrollsByWheel: true,
    pan: on.pan,
    zoom(factor: number): void {
      zoomed.current *= factor;
      if (zoomed.current < ZOOM_THRESHOLD && zoomed.current > 1 / ZOOM_THRESHOLD) return;
      onCollapse(zoomed.current < 1);
      zoomed.current = 1;
    },
    press({ point, event }: { point: Point; event: PointerEvent }) {
      const spot = findSpot(scene, measures, on.scroll, point);
      let last = event;
      const follow = (next: PointerEvent) => {
        on.pan({ x: next.clientX - last.clientX, y: next.clientY - last.clientY });
        last = next;
      };
      return { onMove: follow, onDrop: follow, onCancel: () => follow(event), onClick: () => act(spot) };
    },
  }));
  const hover = useEffectEvent((on: GridView, event: PointerEvent) => {
    if (event.buttons !== 0 || !surface.current) return;
    const spot = findSpot(scene, measures, on.scroll, toElementPoint(surface.current, event));
    on.showCursor(spot && !isSwitch(spot) ? spot : undefined, false);
    surface.current.style.cursor = spot ? 'pointer' : '';
  });

  useEffect(() => {
    const element = surface.current;
    if (!element) return;
    const started = new GridView(element);
    setView(started);
    const onMove = (event: PointerEvent) => hover(started, event);
    const onLeave = () => started.showCursor(undefined, false);
    element.addEventListener('pointermove', onMove);
    element.addEventListener('pointerleave', onLeave);
    const stopGestures = followGestures<never>(element, () => toSurface(started));
    const stopWatching = started.unavailableAtom.subscribe(setUnavailable);
    return () => {
      element.removeEventListener('pointermove', onMove);
      element.removeEventListener('pointerleave', onLeave);
      stopGestures();
      stopWatching();
      started.stop();
    };
  }, []);

  useLayoutEffect(() => {
    if (!view) return;
    const isOpened = view.scene.isCollapsed && !scene.isCollapsed;
    view.show(scene, measures);
    setCursor((own) => own && view.cursor);
    if (isOpened && view.cursor) view.centre(view.cursor);
  }, [view, scene, measures]);

  function onKeyDown(event: KeyboardEvent): void {
    const step = STEPS[event.key];
    if (!view || event.ctrlKey || event.altKey || event.metaKey || (!step && event.key !== 'Enter')) return;
    event.preventDefault();
    // The arrow keys go on from where the pointer is.
    const from = cursor ?? view.cursor;
    if (!step) {
      // A key that is held must not connect and disconnect in turn.
      if (!event.repeat) act(from && toSpot(from, measures));
      return;
    }
    const next = from ? moveCursor(scene, measures, from, step) : START;
    setCursor(next);
    view.showCursor(next, true);
    view.reveal(next);
  }

  const zoomLabel = formatMessage({ id: isCollapsed ? 'audio-matrix-expand' : 'audio-matrix-collapse' });
  return (
    <div className="audio-matrix-grid">
      <div
        ref={surface}
        className="surface"
        role="application"
        aria-label={formatMessage({ id: 'audio-matrix-grid' })}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys lead from crosspoint to crosspoint.
        tabIndex={0}
        onKeyDown={onKeyDown}
        onBlur={() => {
          setCursor(undefined);
          view?.showCursor(undefined, false);
        }}
      />
      <div className="corner" style={corner}>
        <IconButton
          icon={isCollapsed ? Maximize2 : Minimize2}
          data-command="zoom"
          label={zoomLabel}
          aria-pressed={isCollapsed}
          onClick={() => onCollapse(!isCollapsed)}
        />
        <span className="quiet">{zoomLabel}</span>
      </div>
      <p className="told" role="status">
        {cursor && describe(toSpot(cursor, measures))}
      </p>
      {isUnavailable && (
        <p className="unavailable" role="alert">
          {formatMessage({ id: 'audio-matrix-no-webgl' })}
        </p>
      )}
    </div>
  );
}

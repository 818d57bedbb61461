import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import type { Point } from '../../../../common/geometry/shapes';
import { toContentPoint } from '../../../../common/geometry/viewport';
import { followGestures, type Press } from '../../../../kit/gestures/followGestures';
import { toElementPoint } from '../../../../kit/gestures/toElementPoint';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { WallLook } from './paintWall';
import { type WallControl, type WallMark, type WallPicture, WallView } from './WallView';
import type { WallCabinet, WallScene } from './wallScene';
import './wallDiagram.css';

/** What the pointer has met on the wall. */
export interface WallHit {
  /** The place in the pixels of the screen. */
  point: Point;
  cabinet?: WallCabinet;
  /** Whether Shift or Ctrl was held, so that this is added to the selection. */
  isAdding: boolean;
}

export interface WallPress extends Press<WallCabinet>, WallHit {
  view: WallView;
}

interface WallDiagramProps {
  scene: WallScene;
  /** What of the wall is drawn. It has to stay the same object while nothing in it changes. */
  look: WallLook;
  marks?: readonly WallMark[];
  pictures?: readonly WallPicture[];
  label: string;
  /** Is called for a click. Without a cabinet it was on empty ground. */
  onPick?(hit: WallHit): void;
  /** Is called for a rubber band. Without this function there is none. */
  onBand?(cabinets: WallCabinet[], isAdding: boolean): void;
  /** Takes a press for itself, such as for a drag. Otherwise the press becomes a click or a band. */
  press?(press: WallPress): DragHandlers | undefined;
  onHover?(hit: WallHit): void;
  onKeyDown?(event: React.KeyboardEvent<HTMLElement>): void;
  onMenu?(hit: WallHit): void;
  control?: Ref<WallControl>;
}

const NO_MARKS: readonly WallMark[] = [];
const NO_PICTURES: readonly WallPicture[] = [];

/**
 * The diagram of an LED wall: its cabinets with their cables. The wheel zooms; the space bar or the middle button make
 * a drag pan.
 */
export function WallDiagram(props: WallDiagramProps) {
  const { scene, look, marks = NO_MARKS, pictures = NO_PICTURES, label, control } = props;
  const formatMessage = useFormatMessage();
  const surface = useRef<HTMLDivElement>(null);
  const [view, setView] = useState<WallView>();
  const [isUnavailable, setUnavailable] = useState(false);

  const toHit = ({ point, event }: { point: Point; event: MouseEvent | React.MouseEvent }): WallHit => ({
    point,
    cabinet: scene.index.findAt(point),
    isAdding: event.shiftKey || event.ctrlKey || event.metaKey,
  });

  const press = useEffectEvent((on: WallView, event: Press<WallCabinet>): DragHandlers | undefined => {
    const hit = toHit(event);
    const own = props.press?.({ ...event, ...hit, view: on });
    if (own) return own;
    const onClick = () => props.onPick?.(hit);
    if (!props.onBand) return { onClick };
    return event.trackBand({
      onClick,
      onMove: ({ rect }) => on.showBand(rect),
      onCancel: () => on.showBand(undefined),
      onDrop({ rect }) {
        on.showBand(undefined);
        props.onBand?.(scene.index.search(rect), hit.isAdding);
      },
    });
  });
  const hasMenu = useEffectEvent(() => props.onMenu !== undefined);
  const hover = useEffectEvent((place: { point: Point; event: PointerEvent }) => props.onHover?.(toHit(place)));

  useEffect(() => {
    if (!surface.current) return;
    const started = new WallView(surface.current);
    setView(started);
    const stopGestures = followGestures<WallCabinet>(surface.current, () => ({
      listItems: () => started.scene.cabinets,
      getRect: (cabinet) => cabinet,
      toContentPoint: (point) => toContentPoint(started.viewport, point),
      pan: started.pan,
      zoom: started.zoom,
      maxNotches: 1,
      press: (event) => press(started, event),
      hasMenu: () => hasMenu(),
      getCursor(place) {
        hover(place);
        return '';
      },
    }));
    const stopWatching = started.unavailableAtom.subscribe(setUnavailable);
    return () => {
      stopGestures();
      stopWatching();
      started.stop();
    };
  }, []);

  useLayoutEffect(() => view?.show(scene, look), [view, scene, look]);
  useLayoutEffect(() => view?.showMarks(marks, pictures), [view, marks, pictures]);
  useImperativeHandle(control, () => view as WallControl, [view]);

  function openMenu(event: React.MouseEvent<HTMLElement>): void {
    event.preventDefault();
    if (!props.onMenu || !view) return;
    const point = toContentPoint(view.viewport, toElementPoint(event.currentTarget, event));
    props.onMenu(toHit({ point, event }));
  }

  return (
    <div className="wall-diagram">
      <div
        ref={surface}
        className="surface"
        role="application"
        data-work-canvas
        aria-label={label}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its keys work on the selected cabinets.
        tabIndex={0}
        onKeyDown={props.onKeyDown}
        onContextMenu={openMenu}
      />
      {isUnavailable && (
        <p className="unavailable" role="alert">
          {formatMessage({ id: 'canvas-no-webgl' })}
        </p>
      )}
    </div>
  );
}

import {
  type CSSProperties,
  type KeyboardEvent,
  memo,
  type PointerEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { clamp } from '../../../common/clamp';
import { DropTarget } from '../../../kit/controls/smallControls';
import { useLiveState } from '../../../kit/controls/useLiveState';
import { useTrailingCall } from '../../../kit/controls/useTrailingCall';
import { followRest } from '../../../kit/gestures/followRest';
import type { ControlKind } from '../../../veskos/foundation/enums/desk';
import { logger } from '../../../veskos/foundation/logging/logger';
import { DeskDragKind, DeskUseType } from '../../model/enums';
import { type FaderColor, FaderTrackGraphic } from './FaderTrackGraphic';
import { FaderValueMarker } from './FaderValueMarker';
import { FaderHistory, isStillMet, picksUp } from './faderMotion';
import './virtualFader.css';

/** A fader on the desk, and the function that it moves. */
export interface FaderPlace {
  /** The key of the function, which is empty when nothing is bound. */
  unique: string;
  type: ControlKind;
  /** The number of the fader. The desk counts its faders on from its four knobs. */
  index: number;
}

export interface FaderMovement extends FaderPlace {
  /** The place of the knob, from 0 to 4096. */
  value: number;
  /** Whether the knob has reached the bound value. Before that, the value would jump to where the knob is. */
  isPickedUp: boolean;
}

interface VirtualFaderProps<Source> extends FaderPlace {
  useType: DeskUseType;
  /** The name of the fader, for those who cannot see it. */
  label: string;
  /** Whether values are reported while the knob moves. */
  isSend?: boolean;
  onSliderChange?(movement: FaderMovement): void;
  /** Where the knob stands while it has not picked up the value, in per cent. */
  percentage?: number;
  /** The value of the bound function, in per cent. */
  value?: number;
  isDisabled?: boolean;
  isShowOrder?: boolean;
  isSelected?: boolean;
  hasBindEvent?: boolean;
  canBind?(source: Source, target: FaderPlace): boolean;
  onDrop?(source: Source, target: FaderPlace): void;
  setDragBoxStyle?(style: { borderColor: string }): void;
  onSelect?(place: FaderPlace): void;
  color?: FaderColor;
}

const KNOB_PX = 32;
const TRACK_PX = 168;
const TRAVEL_PX = TRACK_PX - KNOB_PX;
/** How many units of the marker's drawing are a pixel of the page. */
const MARKER_UNITS_PER_PX = 100 / 36;
const HOVER_REST_MS = 50;
const FIRST_FADER = 3;

const KEY_STEPS: Readonly<Record<string, number>> = {
  ArrowUp: 1,
  ArrowRight: 1,
  ArrowDown: -1,
  ArrowLeft: -1,
  PageUp: 10,
  PageDown: -10,
  Home: -100,
  End: 100,
};

const SIZES = { '--fader-track': `${TRACK_PX}px`, '--fader-knob': `${KNOB_PX}px` } as CSSProperties;

/**
 * A fader on the screen. The operator moves it, or lays a function on it. It moves this function only once its knob has
 * come to the function's value, which a marker shows until then.
 */
function Fader<Source>(props: VirtualFaderProps<Source>) {
  const { unique, type, index, useType, label, percentage, value = 0, color = 'grey' } = props;
  const { isDisabled = false, isSelected = false, hasBindEvent = false, onSelect } = props;
  const place: FaderPlace = { unique, type, index };
  const isOperating = useType === DeskUseType.useModel;
  /** Where the knob is, and the function whose value it has taken over. */
  const [{ at, holds }, knob] = useLiveState<{ at: number; holds?: string }>({ at: 0 });
  const hasPickedUp = isOperating && unique !== '' && holds === unique;
  const [isHovered, setHovered] = useState(false);
  const hover = useTrailingCall(HOVER_REST_MS);
  const [isInHand, setInHand] = useState(false);
  const grip = useRef<{
    pointerId: number;
    heightPx: number;
    at: number;
    history: FaderHistory;
    rest: ReturnType<typeof followRest>;
  }>(undefined);

  useEffect(() => {
    // Only a knob that is neither held nor bound follows the desk.
    if (percentage === undefined || grip.current || knob.get().holds) return;
    knob.set({ at: clamp(percentage / 100, 0, 1) });
  }, [percentage, knob]);

  // When the value was changed elsewhere, the knob has to pick it up anew. So it has when the value did not follow it to
  // where it was let go.
  useEffect(() => {
    const { at, holds } = knob.get();
    if (holds && !isStillMet(at, value, isInHand)) knob.set({ at });
  }, [value, isInHand, knob]);

  const move = useEffectEvent((to: number, history: FaderHistory) => {
    const before = knob.get();
    const next = clamp(to, 0, 1);
    // What was picked up is read anew, because several movements can come before the next drawing.
    const isPickedUp = isOperating && unique !== '' && (before.holds === unique || picksUp(before.at, next, value));
    knob.set({ at: next, holds: isPickedUp ? unique : undefined });
    const handed = history.follow(to);
    if (!props.isSend || handed === undefined) return;
    props.onSliderChange?.({ ...place, value: handed, isPickedUp });
    logger.info('推杆操作中...', '操作百分比', handed);
  });

  function take(event: PointerEvent<HTMLDivElement>): void {
    event.stopPropagation();
    if (event.button !== 0 || grip.current) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    const { at } = knob.get();
    const history = new FaderHistory(at);
    const rest = followRest(event);
    grip.current = { pointerId: event.pointerId, heightPx: measureHeight(event), at, history, rest };
    setInHand(true);
  }

  function follow(event: PointerEvent): void {
    const { current } = grip;
    if (current?.pointerId !== event.pointerId) return;
    event.stopPropagation();
    const state = current.rest(event);
    if (state === 'leaving') current.heightPx = measureHeight(event);
    if (state !== 'moving') return;
    const to = current.at + (measureHeight(event) - current.heightPx) / TRAVEL_PX;
    // A press without a movement reports nothing.
    if (to !== knob.get().at) move(to, current.history);
  }

  function moveByKey(event: KeyboardEvent): void {
    const step = KEY_STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    const { at } = knob.get();
    move((Math.round(at * 100) + step) / 100, new FaderHistory(at));
  }

  const litPart = hasPickedUp ? at : 0;
  return (
    <DropTarget<Source, FaderPlace>
      type={DeskDragKind.Func}
      target={place}
      canDrop={props.canBind}
      onDrop={props.onDrop}
      onHover={(isOver) => hover.schedule(() => setHovered(isOver))}
      setDragBoxStyle={props.setDragBoxStyle}
    >
      <FaderFrame
        data-selected={isSelected}
        data-look={isOperating || hasBindEvent ? 'bound' : 'free'}
        data-hovered={!isOperating && isHovered}
        data-function={unique}
      >
        {onSelect && (
          <button
            type="button"
            className="choose"
            aria-label={label}
            aria-pressed={isSelected}
            onClick={() => onSelect(place)}
          />
        )}
        <span className="ruler" />
        <div className="track">
          <FaderTrackGraphic color={!isOperating && hasBindEvent ? color : 'grey'} />
          <div className="lit" style={{ height: `${litPart * TRAVEL_PX}px` }}>
            <FaderTrackGraphic color={color} />
          </div>
          <div
            className="knob"
            role="slider"
            tabIndex={isDisabled ? -1 : 0}
            aria-label={label}
            aria-orientation="vertical"
            aria-valuemin={0}
            aria-valuemax={100}
            aria-valuenow={Math.round(at * 100)}
            aria-disabled={isDisabled}
            inert={isDisabled}
            style={{ bottom: `${at * TRAVEL_PX}px` }}
            onPointerDown={take}
            onPointerMove={follow}
            onLostPointerCapture={({ pointerId }) => {
              if (grip.current?.pointerId !== pointerId) return;
              grip.current = undefined;
              setInHand(false);
            }}
            onKeyDown={moveByKey}
          />
          {isOperating && value > 0 && !hasPickedUp && (
            <FaderValueMarker className="marker" value={value} height={TRAVEL_PX * MARKER_UNITS_PER_PX} />
          )}
        </div>
        {props.isShowOrder && <b>{index - FIRST_FADER}</b>}
      </FaderFrame>
    </DropTarget>
  );
}

export const VirtualFader = memo(Fader) as typeof Fader;

/** Measures how high the pointer is over the foot of the track, wherever the page has been scrolled to. */
const measureHeight = ({ currentTarget, clientY }: PointerEvent) =>
  (currentTarget.parentElement?.getBoundingClientRect().bottom ?? 0) - clientY;

/** The element on which a function can be dropped. */
const FaderFrame = ({ ref, ...props }: { ref?: Ref<Element | null> } & React.ComponentProps<'div'>) => (
  <div {...props} ref={ref as Ref<HTMLDivElement>} className="virtual-fader" style={SIZES} />
);

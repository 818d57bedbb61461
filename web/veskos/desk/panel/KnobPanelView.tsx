import { type KeyboardEvent, type PointerEvent, useRef } from 'react';
import { followRest } from '../../../kit/gestures/followRest';
import { ControlKind, type KnobPushRodIndex } from '../../foundation/enums/desk';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ControlPlace } from './ControlPlace';
import { type ControlPanelProps, listPanelControls } from './controlPanel';
import './controlPanel.css';

/** How often a knob clicks on its way round. */
const TICKS_PER_TURN = 24;
const FULL_TURN = 2 * Math.PI;

export enum KnobDirection {
  left = 0,
  right = 1,
}

export interface KnobMovement {
  index: KnobPushRodIndex;
  direction: KnobDirection;
  /** The number of clicks since the last movement. */
  tick: number;
}

/** The four knobs of the desk. They turn without an end, and tell only how far they were turned. */
export function KnobPanelView(props: ControlPanelProps & { onKnokUpdate(movement: KnobMovement): void }) {
  const { isShowOrder, useType, choice, isSend, onKnokUpdate } = props;
  const formatMessage = useFormatMessage();
  return (
    <div className="control-panel knobs">
      {listPanelControls(ControlKind.knob, props).map((control) => {
        const { index, number, color } = control;
        const label = formatMessage({ id: 'desk-knob' }, { number });
        return (
          <ControlPlace key={index} control={control} label={label} isShowOrder={isShowOrder} choice={choice}>
            {(name) => (
              <Knob
                name={name}
                color={color}
                isFixed={useType === DeskUseType.configModel}
                onTurn={(ticks) => {
                  const direction = ticks < 0 ? KnobDirection.left : KnobDirection.right;
                  if (isSend) onKnokUpdate({ index, direction, tick: Math.abs(ticks) });
                }}
              />
            )}
          </ControlPlace>
        );
      })}
    </div>
  );
}

interface KnobProps {
  name: string;
  color: string | undefined;
  isFixed: boolean;
  /** Is called with the number of clicks, which is negative to the left. */
  onTurn(ticks: number): void;
}

function Knob({ name, color, isFixed, onTurn }: KnobProps) {
  const dialRef = useRef<HTMLDivElement>(null);
  const drag = useRef<{
    pointerId: number;
    angle: number;
    /** The part of a tick that is still to be turned. */
    part: number;
    rest: ReturnType<typeof followRest>;
  }>(undefined);
  /** The angle of the knob. It is turned by its style alone, so nothing is drawn anew. */
  const turned = useRef(0);

  function turn(ticks: number): void {
    if (ticks === 0) return;
    turned.current += ticks;
    dialRef.current?.style.setProperty('--turn', `${turned.current / TICKS_PER_TURN}turn`);
    onTurn(ticks);
  }

  function readAngle({ clientX, clientY, currentTarget }: PointerEvent): number {
    const { left, top, width, height } = currentTarget.getBoundingClientRect();
    return Math.atan2(clientY - top - height / 2, clientX - left - width / 2);
  }

  function follow(event: PointerEvent): void {
    const { current } = drag;
    if (current?.pointerId !== event.pointerId) return;
    const angle = readAngle(event);
    const state = current.rest(event);
    if (state === 'leaving') current.angle = angle;
    if (state !== 'moving') return;
    // The pointer is taken to have gone the shorter way round.
    const step = ((angle - current.angle + FULL_TURN * 1.5) % FULL_TURN) - FULL_TURN / 2;
    const way = current.part + (step * TICKS_PER_TURN) / FULL_TURN;
    drag.current = { ...current, angle, part: way - Math.trunc(way) };
    turn(Math.trunc(way));
  }

  function turnByKey(event: KeyboardEvent): void {
    const ticks = { ArrowUp: 1, ArrowRight: 1, ArrowDown: -1, ArrowLeft: -1, PageUp: 10, PageDown: -10 }[event.key];
    if (!ticks) return;
    event.preventDefault();
    turn(ticks);
  }

  return (
    <div
      ref={dialRef}
      className="dial"
      role="spinbutton"
      tabIndex={0}
      aria-label={name}
      aria-disabled={isFixed}
      inert={isFixed}
      style={{ '--control-light': color } as React.CSSProperties}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        event.currentTarget.setPointerCapture(event.pointerId);
        drag.current ??= { pointerId: event.pointerId, angle: readAngle(event), part: 0, rest: followRest(event) };
      }}
      onPointerMove={follow}
      onLostPointerCapture={({ pointerId }) => {
        if (drag.current?.pointerId === pointerId) drag.current = undefined;
      }}
      onWheel={({ deltaY }) => turn(-Math.sign(deltaY))}
      onKeyDown={turnByKey}
    />
  );
}

import { type CSSProperties, type KeyboardEvent, type PointerEvent, useEffect, useRef } from 'react';
import { clamp } from '../../../common/clamp';
import { trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { LeverDirection } from '../../foundation/enums/deskConfig';
import { changeInBatch } from '../../foundation/stores/changeBatch';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findTBarMoveObstacle } from '../../scenes/switching/switchObstacles';
import { TBAR_END, tbarDirectionAtom } from '../../scenes/switching/tbarTravel';
import { useSwitchingFact } from '../../scenes/switching/useSwitchingFact';
import { followGrip } from './followGrip';
import { screenBarActions } from './screenBarActions';

/** How far each key moves the T-bar upwards, in per cent. None goes the whole way at once. */
const KEY_STEPS: Readonly<Record<string, number | undefined>> = {
  ArrowUp: 5,
  ArrowDown: -5,
  PageUp: 25,
  PageDown: -25,
};

/** The T-bar. Only its handle can be taken: a press on the track would make the programme jump. */
export function TBar() {
  const formatMessage = useFormatMessage();
  const percent = useEditorStore((editor) => editor.tbarPercent);
  const isUpwards = useAtomValue(tbarDirectionAtom) === LeverDirection.up;
  const obstacle = useSwitchingFact(findTBarMoveObstacle);
  const trackRef = useRef<HTMLDivElement>(null);
  const cancelDragRef = useRef(() => {});
  useEffect(() => () => cancelDragRef.current(), []);

  const raise = (start: number, risePercent: number) =>
    clamp(Math.round(start + (isUpwards ? risePercent : -risePercent)), 0, TBAR_END);

  /** Follows a hand on the handle. A drag that is cancelled leaves the handle where it is. */
  function grab(press: PointerEvent): void {
    if (press.button !== 0 || !trackRef.current) return;
    const { height: travelPx } = trackRef.current.getBoundingClientRect();
    const start = useEditorStore.getState().tbarPercent;
    let from = start;
    const follow = followGrip(press);
    cancelDragRef.current = trackPointerDrag(press, {
      onMove(hand) {
        const to = raise(start, (follow(hand) / travelPx) * TBAR_END);
        const outcome = changeInBatch(() => screenBarActions.onScreenTBar({ from, to }));
        from = to;
        // At the end the drag is over. The next take needs a new grip, so a hand that swings back starts none.
        if (outcome !== 'moved' || to === TBAR_END) cancelDragRef.current();
      },
      onDrop: screenBarActions.onTBarStatus,
      onCancel: screenBarActions.onTBarStatus,
    });
  }

  function step(event: KeyboardEvent): void {
    const risePercent = KEY_STEPS[event.key];
    if (!risePercent) return;
    event.preventDefault();
    const from = useEditorStore.getState().tbarPercent;
    screenBarActions.onScreenTBar({ from, to: raise(from, risePercent) });
  }

  return (
    <div
      className="t-bar"
      data-direction={isUpwards ? 'up' : 'down'}
      title={obstacle ?? formatMessage({ id: 'switching-tbar-tip' })}
      style={{ '--travel': `${percent}%` } as CSSProperties}
    >
      <div ref={trackRef} className="track">
        <div
          className="handle"
          role="slider"
          tabIndex={0}
          aria-label={formatMessage({ id: 'ect-lever-type-0' })}
          aria-orientation="vertical"
          aria-valuemin={0}
          aria-valuemax={TBAR_END}
          aria-valuenow={percent}
          aria-disabled={obstacle !== undefined}
          onPointerDown={grab}
          // The handle takes no focus from a drag, or it would take the arrow keys that are meant for a layer.
          onMouseDown={(event) => event.preventDefault()}
          onKeyDown={step}
        >
          {percent > 0 ? `${Math.round(percent)}%` : <span aria-hidden>{isUpwards ? '▲' : '▼'}</span>}
        </div>
      </div>
    </div>
  );
}

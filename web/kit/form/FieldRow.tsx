import { Tooltip } from 'antd';
import { type KeyboardEvent, memo, type PointerEvent, useEffect, useRef } from 'react';
import { useKitMessage } from '../config/useKitMessage';
import { type BindingMark, FaderKnobBadge } from '../controls/faderKnobBadge';
import { KitIcon } from '../controls/iconFont';
import { colon } from '../locale/colon';
import { FieldControl } from './FieldControl';
import { useDrawing } from './useDrawing';
import type { Row } from './useSection';
import './form.css';

/** The kinds of fields with a reset. The others show all their choices anyway. */
const RESETTABLE: readonly Row['state']['kind'][] = ['number', 'colour'];

const STEP_KEYS = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'PageUp', 'PageDown', 'Home', 'End'];

/** One row of a section: its label, its control, and why it cannot be changed. */
export const FieldRow = memo(function FieldRow({ state, actions, badge }: Row & { badge?: BindingMark }) {
  const message = useKitMessage();
  const [drawing, drawAnew] = useDrawing();
  const isStepping = useRef(false);
  const stopListening = useRef<() => void>(undefined);
  useEffect(() => () => stopListening.current?.(), []);

  /** Follows a press until its end, since Escape takes back what the press has changed. */
  function followPress({ target }: PointerEvent): void {
    // Outside a slider, the press is on a button that makes steps.
    isStepping.current = !(target instanceof Element && target.closest('.ant-slider'));
    stopListening.current?.();
    const ending = new AbortController();
    const options = { signal: ending.signal, capture: true };
    stopListening.current = () => ending.abort();
    window.addEventListener('pointerup', stopListening.current, options);
    window.addEventListener('pointercancel', stopListening.current, options);
    window.addEventListener(
      'keydown',
      (event) => {
        if (event.key !== 'Escape') return;
        ending.abort();
        event.stopPropagation();
        actions.cancel();
        drawAnew();
      },
      options,
    );
  }

  const { labelId, obstacle, kind } = state;
  const label = message(labelId);
  const reset = state.default === undefined ? undefined : () => void actions.reset();
  // A slider has its label, its badge and its reset inside.
  const isSlider = kind === 'slider';
  return (
    <Tooltip title={obstacle && message(obstacle)} placement="topLeft">
      <div
        className="fenn-field-row"
        data-kind={kind}
        data-field={state.unique}
        onPointerDownCapture={followPress}
        onWheelCapture={() => {
          isStepping.current = true;
        }}
        onKeyDownCapture={({ key }: KeyboardEvent) => {
          isStepping.current = STEP_KEYS.includes(key);
        }}
      >
        {!isSlider && (
          <span className="fenn-field-label" title={label}>
            {badge && <FaderKnobBadge {...badge} />}
            {label}
            {/* The other controls say by themselves that the values differ. */}
            {kind === 'colour' && state.mixed && ` (${message('input-number-mix-text')})`}
          </span>
        )}
        {RESETTABLE.includes(kind) && reset && (
          <button
            type="button"
            className="fenn-section-tool"
            aria-label={`${message('common-action-reset')}${colon()}${label}`}
            title={message('common-action-reset')}
            disabled={obstacle !== undefined}
            onClick={reset}
          >
            <KitIcon type="icon-icon_zhongzhi" />
          </button>
        )}
        <FieldControl
          // What was typed, opened or held for one thing is not for the next, which a key of the desk may select meanwhile.
          key={`${drawing} ${state.id}`}
          state={state}
          label={label}
          badge={badge}
          onMove={(value) => actions.move(value) || drawAnew()}
          onRelease={() => actions.release(isStepping.current)}
          onSet={async (value) => (await actions.set(value)) || drawAnew()}
          onReset={reset}
          onFlaw={actions.flag}
        />
      </div>
    </Tooltip>
  );
});

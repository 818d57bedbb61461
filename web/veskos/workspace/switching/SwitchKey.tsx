import type { KeyboardEvent, MouseEvent } from 'react';
import { MixedSwitchState } from '../../foundation/enums/editor';
import type { MessageId } from '../../foundation/messages/lookup';
import { changeInBatch } from '../../foundation/stores/changeBatch';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { returnToCanvas } from '../canvas/canvasHost';

interface SwitchKeyProps {
  name: 'freeze' | 'black' | 'swap' | 'match' | 'preview' | 'takeScreen' | 'cut' | 'take';
  label: MessageId;
  tip: MessageId;
  /** The light of a key that stays on. Other keys have none. */
  light?: MixedSwitchState;
  obstacle: string | undefined;
  /** Carries out the key. It looks for obstacles again, and tells the operator of them. */
  onPress(): unknown;
}

const PRESSED = {
  [MixedSwitchState.unopen]: false,
  [MixedSwitchState.opened]: true,
  [MixedSwitchState.mix]: 'mixed',
} as const;

/**
 * Keeps the space bar from pressing a key that has the focus, because it pans the canvas. Enter presses the key, but
 * only once while it is held.
 */
const ignoreSpace = (event: KeyboardEvent) => event.key === ' ' && event.preventDefault();
const ignoreRepeat = (event: KeyboardEvent) => event.key === 'Enter' && event.repeat && event.preventDefault();

/** Whether the operator is answering or typing in a dialog, which a key of the show does not interrupt. */
const isInDialog = () => Boolean(document.activeElement?.closest('[role=dialog]'));

/**
 * A key of the switching block. It can be pressed while it is disabled, and the operator is then told why: a finger
 * sees no tooltip.
 */
export function SwitchKey({ name, label, tip, light, obstacle, onPress }: SwitchKeyProps) {
  const formatMessage = useFormatMessage();
  const text = formatMessage({ id: label });

  function press(event: MouseEvent<HTMLElement>): void {
    // The second click of a double click is ignored, because it would undo the first, on air. A hand that goes on
    // clicking means it.
    if (event.detail !== 2) changeInBatch(onPress);
    // With the focus still here, an Enter that is meant for something else would press the key again.
    if (!isInDialog()) returnToCanvas(event);
  }

  return (
    <button
      type="button"
      className="switch-key"
      data-key={name}
      aria-label={text}
      aria-pressed={light === undefined ? undefined : PRESSED[light]}
      aria-disabled={obstacle !== undefined}
      title={obstacle ?? formatMessage({ id: light === MixedSwitchState.mix ? 'switching-mixed' : tip })}
      onMouseDown={(event) => isInDialog() && event.preventDefault()}
      onClick={press}
      onKeyDown={ignoreRepeat}
      onKeyUp={ignoreSpace}
    >
      {text}
    </button>
  );
}

import type { KeyboardEvent, MouseEvent } from 'react';
import { MixedSwitchState } from '../../foundation/enums/editor';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

interface SwitchKeyProps {
  name: 'freeze' | 'black' | 'swap' | 'match' | 'preview' | 'takeScreen' | 'cut' | 'take';
  label: MessageId;
  tip: MessageId;
  /** Only a key that stays on has one. */
  light?: MixedSwitchState;
  obstacle: string | undefined;
  /** It asks again whether it may, and tells the operator why not. */
  onPress(): unknown;
}

const PRESSED = {
  [MixedSwitchState.unopen]: false,
  [MixedSwitchState.opened]: true,
  [MixedSwitchState.mix]: 'mixed',
} as const;

/** The space bar pans the canvas, so it never presses a key that has the focus. Enter does, once. */
const ignoreSpace = (event: KeyboardEvent) => event.key === ' ' && event.preventDefault();
const ignoreRepeat = (event: KeyboardEvent) => event.key === 'Enter' && event.repeat && event.preventDefault();

/** It can be pressed while it is disabled, and the operator is then told why: a finger sees no tooltip. */
export function SwitchKey({ name, label, tip, light, obstacle, onPress }: SwitchKeyProps) {
  const formatMessage = useFormatMessage();
  const text = formatMessage({ id: label });

  function press({ detail, currentTarget }: MouseEvent<HTMLElement>): void {
    // After a click, an Enter that is meant for something else must not find the focus here.
    if (detail > 0) currentTarget.blur();
    // The second click of a double click would undo the first, on air. A hand that goes on clicking means it.
    if (detail !== 2) onPress();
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
      onClick={press}
      onKeyDown={ignoreRepeat}
      onKeyUp={ignoreSpace}
    >
      {text}
    </button>
  );
}

import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { BindingMark } from './bindingMarks';
import './faderKnobBadge.css';

const KNOB = 1;

/** Shows which of the desk's knobs or faders moves the value beside it, and is lit while that one moves. */
export function FaderKnobBadge({
  type,
  index,
  isActive,
}: Pick<BindingMark, 'type' | 'index'> & { isActive?: boolean }) {
  const number = (index + 1) as 1 | 2 | 3 | 4;
  return (
    <span className={joinClasses('fenn-binding-badge', isActive && 'active')}>
      <KitIcon type={type === KNOB ? `icon-xuanniu_0${number}bangding` : `icon-a-${number}`} />
    </span>
  );
}

import { useKitMessage } from '../../config/useKitMessage';
import { commitTyping } from '../commitTyping';
import { KitIcon, type KitIconName } from '../iconFont';
import { PressDirection } from './stepNumber';
import { type PressActions, usePressAndHold } from './usePressAndHold';

interface StepButtonProps extends PressActions {
  direction: PressDirection;
  icon: KitIconName;
  isBlocked: boolean;
}

/** A button for steps. It never takes the focus, since the field has the arrow keys, and Space must not step again. */
export function StepButton({ direction, icon, isBlocked, onStep, onStepped }: StepButtonProps) {
  const message = useKitMessage();
  const startPress = usePressAndHold({ onStep, onStepped });

  return (
    <button
      type="button"
      className="fenn-number-step"
      tabIndex={-1}
      aria-label={message(direction === PressDirection.zoomIn ? 'control.increase' : 'control.decrease')}
      aria-disabled={isBlocked}
      onPointerDown={(event) => {
        if (isBlocked) return;
        commitTyping();
        startPress(event);
      }}
      onMouseDown={(event) => {
        event.preventDefault();
        event.stopPropagation();
      }}
      onContextMenu={(event) => event.preventDefault()}
      onClick={(event) => {
        // Without a press before it, the click comes from a screen reader.
        const value = event.detail === 0 ? onStep(false) : undefined;
        if (value !== undefined) onStepped(value);
      }}
    >
      <KitIcon type={icon} />
    </button>
  );
}

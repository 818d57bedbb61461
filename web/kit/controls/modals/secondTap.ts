import { type MouseEvent, useRef } from 'react';

/** How long a dialog has to be there before a finger can have meant one of its buttons. */
const SETTLE_MS = 500;

const isOfFinger = ({ nativeEvent }: MouseEvent) => (nativeEvent as PointerEvent).pointerType === 'touch';

/**
 * Makes the properties by which a dialog that opens now takes no second tap: that was meant for what lay there before, and
 * would answer a question that nobody has read.
 */
export function ignoreSecondTap(openedAtMs = performance.now()) {
  return {
    onClickCapture(click: MouseEvent) {
      const isSecond = click.detail > 1 || isOfFinger(click);
      if (isSecond && performance.now() - openedAtMs < SETTLE_MS) click.stopPropagation();
    },
  };
}

/** Gives the same for a dialog that a view opens and closes. */
export function useSecondTapIgnored(isOpen: boolean | undefined) {
  const opening = useRef({ isOpen, guard: ignoreSecondTap() });
  if (opening.current.isOpen !== isOpen) opening.current = { isOpen, guard: ignoreSecondTap() };
  return opening.current.guard;
}

export interface KeyPressHandlers {
  onDown(key: number): void;
  onUp(key: number): void;
  /** Whether a finger may scroll the keys. It then presses one only as it lifts, since it may have come to scroll. */
  areScrolled?: boolean;
}

/**
 * Tells when a key of the panel goes down and when it comes up again, for any number of fingers at once and for the
 * keyboard. The desk counts how long a key is held, so every press gets its end: when the pointer leaves the key, when
 * the focus does, and when the page closes. The keys are buttons with their number in `data-key`. Gives the function
 * that ends it, and every press with it.
 */
export function followKeyPresses(panel: HTMLElement, handlers: KeyPressHandlers): () => void {
  const { onDown, onUp, areScrolled = false } = handlers;
  /** The key under each finger, and under each key of the keyboard. */
  const holds = new Map<number | string, number>();

  function hold(by: number | string, target: EventTarget | null): boolean {
    const key = findKey(target);
    if (key === undefined || holds.has(by)) return key !== undefined;
    const isDown = [...holds.values()].includes(key);
    holds.set(by, key);
    if (!isDown) onDown(key);
    return true;
  }

  function release(by: number | string): void {
    const key = holds.get(by);
    holds.delete(by);
    if (key !== undefined && ![...holds.values()].includes(key)) onUp(key);
  }

  const releaseAll = (doesHold: (by: number | string) => boolean = () => true) => {
    for (const by of [...holds.keys()].filter(doesHold)) release(by);
  };
  const releaseKeyboard = () => releaseAll((by) => typeof by === 'string');

  const ending = new AbortController();
  const { signal } = ending;
  panel.addEventListener('pointerdown', press, { signal });
  panel.addEventListener('pointerout', leave, { signal });
  panel.addEventListener('click', tap, { signal });
  panel.addEventListener('keydown', pressByKeyboard, { signal });
  panel.addEventListener('focusout', releaseKeyboard, { signal });
  // A long touch would otherwise open a menu, which ends the touch.
  panel.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  for (const end of ['pointerup', 'pointercancel'] as const) {
    window.addEventListener(end, ({ pointerId }) => release(pointerId), { signal, capture: true });
  }
  window.addEventListener('keyup', ({ code }) => release(code), { signal, capture: true });
  window.addEventListener('blur', releaseKeyboard, { signal });
  window.addEventListener('pagehide', () => releaseAll(), { signal });

  const mayScroll = ({ pointerType }: MouseEvent & { pointerType?: string }) => areScrolled && pointerType === 'touch';

  function tap(event: MouseEvent): void {
    if (!mayScroll(event)) return;
    hold('tap', event.target);
    release('tap');
  }

  function press(event: PointerEvent): void {
    const { button, pointerId, target } = event;
    if (button !== 0 || mayScroll(event)) return;
    // The finger is released from the element where it came down. Otherwise it would never be said to leave that.
    if (target instanceof Element && target.hasPointerCapture?.(pointerId)) target.releasePointerCapture(pointerId);
    hold(pointerId, target);
  }

  function leave({ pointerId, relatedTarget }: PointerEvent): void {
    if (holds.has(pointerId) && findKey(relatedTarget) !== holds.get(pointerId)) release(pointerId);
  }

  function pressByKeyboard(event: KeyboardEvent): void {
    const isPress = event.key === ' ' || event.key === 'Enter';
    // Without this a click would follow. A repeat is no second press.
    if (isPress && (event.repeat || hold(event.code, event.target))) event.preventDefault();
  }

  return () => {
    ending.abort();
    releaseAll();
  };
}

function findKey(target: EventTarget | null): number | undefined {
  const button = target instanceof Element ? target.closest<HTMLElement>('[data-key]:not([aria-disabled=true])') : null;
  return button ? Number(button.dataset.key) : undefined;
}

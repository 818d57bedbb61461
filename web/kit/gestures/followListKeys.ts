/** The elements that count as lists. One that is built otherwise joins in by the last of these marks. */
const LISTS = 'ul:not([role]), ol:not([role]), nav, [role=toolbar], [data-virtuoso-scroller], [data-one-tab-stop]';
const CONTROLS = 'a[href], button, input, textarea, select, [tabindex]';
/** The elements in which arrows have a meaning of their own. The Tab key leads out of these one by one. */
const OWNS_ITS_KEYS =
  'input:not([type=checkbox]), textarea, select, [contenteditable], [role=slider], [role=tablist], [role=menu]';
/** By how much the controls of one row may be set off against each other. */
const SLACK_PX = 4;

/**
 * Gives every list on the page its keys: the Tab key enters a list once and leaves it with the next press, and the
 * arrows go about inside. It watches the whole document, so a new list needs nothing of its own, and one that is drawn
 * only in part can change under the focus. A list that uses an arrow itself keeps it. Gives the function that ends it.
 */
export function followListKeys(): () => void {
  /** The control at which each list was left. */
  const stops = new WeakMap<Element, Control>();
  /** Whether the next focus comes from a press of the Tab key. */
  let isTabbing = false;

  function onKeyDown(event: KeyboardEvent): void {
    const { target, key, defaultPrevented, ctrlKey, altKey, metaKey, shiftKey } = event;
    if (defaultPrevented || ctrlKey || altKey || metaKey || !isControl(target)) return;
    const list = target.closest(OWNS_ITS_KEYS) ? undefined : findList(target);
    const controls = list ? listControls(list) : [];
    if (key === 'Tab') {
      if (list) {
        // The focus first goes to the edge of the list. From there the browser itself finds what comes after it.
        controls.at(shiftKey ? 0 : -1)?.focus({ preventScroll: true });
        stops.set(list, target);
      }
      isTabbing = true;
      setTimeout(() => {
        isTabbing = false;
      });
      return;
    }
    const next = shiftKey ? undefined : findNext(controls, target, key);
    if (!next) return;
    next.focus();
    event.preventDefault();
  }

  function onFocusIn({ target, relatedTarget }: FocusEvent): void {
    const isByTab = isTabbing;
    isTabbing = false;
    const list = isControl(target) && findList(target);
    if (!list) return;
    const isEntering = isByTab && !(relatedTarget instanceof Node && list.contains(relatedTarget));
    const stop = isEntering ? findStop(list, stops.get(list)) : target;
    stops.set(list, stop ?? target);
    if (stop !== target) stop?.focus();
  }

  const ending = new AbortController();
  document.addEventListener('keydown', onKeyDown, { signal: ending.signal });
  document.addEventListener('focusin', onFocusIn, { signal: ending.signal });
  return () => ending.abort();
}

/** A control. Parts of a drawing can be buttons too. */
type Control = HTMLElement | SVGElement;

const isControl = (target: unknown): target is Control => target instanceof HTMLElement || target instanceof SVGElement;

/** Finds the outermost list around an element, because a list within a list is part of its row. */
function findList(element: Element): Element | undefined {
  const list = element.closest(LISTS) ?? undefined;
  return list && ((list.parentElement && findList(list.parentElement)) ?? list);
}

const listControls = (list: Element) =>
  [...list.querySelectorAll<Control>(CONTROLS)].filter(
    (control) => control.tabIndex >= 0 && !control.matches(':disabled') && control.checkVisibility(),
  );

function findStop(list: Element, last: Control | undefined): Control | undefined {
  const controls = listControls(list);
  if (last && controls.includes(last)) return last;
  const isChosen = (control: Control) => control.matches('[aria-current]:not([aria-current=false])');
  return controls.find(isChosen) ?? controls[0];
}

/** Finds the next control. Left and right go through all in turn, up and down to the nearest one of the next row. */
function findNext(controls: readonly Control[], from: Control, key: string): Control | undefined {
  const place = controls.indexOf(from);
  if (key === 'ArrowLeft') return controls[place - 1];
  if (key === 'ArrowRight') return controls[place + 1];
  if (key === 'Home') return controls[0];
  if (key === 'End') return controls.at(-1);
  if (key !== 'ArrowUp' && key !== 'ArrowDown') return undefined;

  const start = from.getBoundingClientRect();
  const distanceTo = (control: Control) => {
    const { left, width, top, bottom } = control.getBoundingClientRect();
    const down = key === 'ArrowDown' ? top - start.bottom : start.top - bottom;
    const across = Math.abs(left + width / 2 - (start.left + start.width / 2));
    return down < -SLACK_PX ? Number.POSITIVE_INFINITY : 2 * down + across;
  };
  const [nearest] = controls
    .map((control) => ({ control, distance: distanceTo(control) }))
    .filter(({ distance }) => distance < Number.POSITIVE_INFINITY)
    .sort((a, b) => a.distance - b.distance);
  return nearest?.control;
}

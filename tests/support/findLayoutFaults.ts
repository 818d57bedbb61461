export interface LayoutFindings {
  faults: string[];
  /** All that the operator can read, tooltips and spoken labels included. */
  texts: string[];
}

/**
 * Finds what a program can see of a bad layout, in the part of the page that `scope` selects. It runs inside the page,
 * so it uses nothing from outside its body. What can be scrolled to is no fault.
 */
export function findLayoutFaults(scope: string): LayoutFindings {
  const CONTROLS = 'button, a[href], input, textarea, [role=menuitem], [role=slider]';
  const SLACK_PX = 1.5;
  const TOUCH_AREA_PX = 44;
  const AXES = [
    { from: 'left', to: 'right', overflow: 'overflowX' },
    { from: 'top', to: 'bottom', overflow: 'overflowY' },
  ] as const;
  type Box = Record<'left' | 'right' | 'top' | 'bottom', number>;

  const root = document.querySelector(scope);
  if (!root) return { faults: [`missing: ${scope}`], texts: [] };
  const faults: string[] = [];
  const texts: string[] = [];
  const windowBox = { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
  const isShown = (element: Element) => element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const juts = (box: Box, frame: Box, { from, to }: (typeof AXES)[number]) =>
    box[from] < frame[from] - SLACK_PX || box[to] > frame[to] + SLACK_PX;

  function labelOf(control: Element): string {
    const label = control.textContent || (control as HTMLInputElement | HTMLButtonElement).labels?.[0]?.textContent;
    const named = document.getElementById(control.getAttribute('aria-labelledby') ?? '')?.textContent;
    return (control.getAttribute('aria-label') || named || label || control.getAttribute('title') || '').trim();
  }

  /** Follows a box outwards through all elements that clip it. */
  function trace({ left, right, top, bottom }: Box, holder: Element | null, mayEndInEllipsis = false) {
    const box = { left, right, top, bottom };
    for (let element = holder; element && element !== document.body; element = element.parentElement) {
      const style = getComputedStyle(element);
      const frame = element.getBoundingClientRect();
      if (style.display === 'inline' || style.display === 'contents') continue;
      for (const axis of AXES) {
        if (style[axis.overflow] === 'visible' || !juts(box, frame, axis)) continue;
        const scrolls = ['auto', 'scroll'].includes(style[axis.overflow]);
        const hasEllipsis =
          axis.to === 'right' && style.textOverflow === 'ellipsis' && !/flex|grid/.test(style.display);
        if (scrolls) return 'scrolled';
        if (!(mayEndInEllipsis && hasEllipsis)) return 'cut';
        box.right = frame.right;
      }
      if (element.matches('button') && mayEndInEllipsis && AXES.some((axis) => juts(box, frame, axis))) return 'cut';
      if (style.position === 'fixed') break;
    }
    return AXES.some((axis) => juts(box, windowBox, axis)) ? 'cut' : 'whole';
  }

  /** Whether a finger would miss a control, which is tried to both sides of its middle in steps of two pixels. */
  function isTooSmallToTouch(area: Element): boolean {
    const { x, y, width, height } = area.getBoundingClientRect();
    const reach = (across: number, down: number) => {
      let stepPx = 0;
      while (
        stepPx < TOUCH_AREA_PX &&
        area.contains(document.elementFromPoint(x + width / 2 + across * stepPx, y + height / 2 + down * stepPx))
      ) {
        stepPx += 2;
      }
      return stepPx;
    };
    return Math.min(reach(-1, 0) + reach(1, 0), reach(0, -1) + reach(0, 1)) < TOUCH_AREA_PX;
  }

  const { scrollWidth, scrollHeight } = document.documentElement;
  if (scrollWidth > innerWidth || scrollHeight > innerHeight) faults.push('the page overflows');

  // Under a finger each panel is scrolled to its end, and back.
  const isTouched = matchMedia('(pointer: coarse)').matches;
  const scrolled = isTouched
    ? [...root.querySelectorAll('*')].map((one) => [one, one.scrollLeft, one.scrollTop] as const)
    : [];

  for (const control of root.querySelectorAll(CONTROLS)) {
    let box = control.getBoundingClientRect();
    // A tick box and a chooser are drawn by the element around their invisible field.
    const drawn = control.matches('input') ? control.parentElement : control;
    if (!drawn || !isShown(drawn) || box.width === 0) continue;
    const label = labelOf(control);
    // A key on a desk may be blank. What is laid out there is chosen by a frame around the key. A colour speaks for itself.
    const isBare =
      control.matches('button:empty:not(.desk-key, .choose, [style*=background])') &&
      getComputedStyle(control).backgroundImage === 'none';
    if (!label || isBare) faults.push(`no label: ${control.outerHTML.slice(0, 120)}`);
    if (control.matches('.fenn-number-container input') && control.scrollWidth > control.clientWidth + SLACK_PX) {
      faults.push(`number cut off: ${label}`);
    }
    let state = trace(box, control.parentElement);
    if (isTouched && state === 'scrolled') {
      control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
      box = control.getBoundingClientRect();
      state = trace(box, control.parentElement);
    }
    if (state === 'cut') faults.push(`control cut off: ${label}`);
    if (state !== 'whole' || getComputedStyle(control).pointerEvents === 'none' || control.closest('[inert]')) continue;
    const onTop = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
    // A list scrolls beneath its sticky heading.
    const isSticky = (element: Element | null): boolean =>
      element !== null && (getComputedStyle(element).position === 'sticky' || isSticky(element.parentElement));
    if (!drawn.contains(onTop) && !isSticky(onTop)) faults.push(`control covered: ${label}`);
    // A field can be pressed anywhere within its frame.
    const area = control.closest('label, .ant-select, .ant-input-affix-wrapper, .fenn-number-container') ?? control;
    const isWhole = trace(area.getBoundingClientRect(), area.parentElement) === 'whole';
    if (!isTouched || !isWhole || !isTooSmallToTouch(area)) continue;
    // At the edge of its panel a control has less room than where a finger would bring it.
    control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
    if (isTooSmallToTouch(area)) faults.push(`too small to touch: ${label}`);
  }

  for (const [element, left, top] of scrolled) {
    if (element.scrollLeft !== left || element.scrollTop !== top) element.scrollTo({ left, top, behavior: 'instant' });
  }

  const range = document.createRange();
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const text = node.textContent?.trim();
    if (!text || !node.parentElement || !isShown(node.parentElement)) continue;
    // Some texts, such as a document, have been written in one language only.
    const isForeign = node.parentElement.closest('body [lang]') !== null;
    if (!isForeign) texts.push(text);
    range.selectNodeContents(node);
    // A mark such as PGM is a warning, and too short to be shortened.
    const mayEndInEllipsis = !node.parentElement.matches('mark');
    if (trace(range.getBoundingClientRect(), node.parentElement, mayEndInEllipsis) === 'cut') {
      faults.push(`text cut off: ${text}`);
    }
  }

  for (const element of root.querySelectorAll('h1, h2, h3, dt, legend')) {
    if (isShown(element) && !element.textContent.trim()) faults.push(`no label: ${element.outerHTML.slice(0, 120)}`);
  }
  for (const name of ['aria-label', 'title', 'placeholder']) {
    for (const element of root.querySelectorAll(`[${name}]`)) texts.push(element.getAttribute(name) ?? '');
  }
  return { faults, texts };
}

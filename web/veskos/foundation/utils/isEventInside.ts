/** Whether an event has happened inside an element with this class selector, such as ".panel". */
export function isEventInside({ target }: Pick<Event, 'target'>, selector: string): boolean {
  if (!(target instanceof Element)) return false;
  return target.closest(selector) !== null || target.getAttribute('class') === selector.replaceAll('.', '');
}

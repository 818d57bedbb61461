/**
 * Drops empty and false entries, so `condition && 'name'` leaves no gap.
 */
export const joinClasses = (...classNames: (string | false | null | undefined)[]) =>
  classNames.filter(Boolean).join(' ');

import { Children, type ReactNode } from 'react';

/** Draws a line between neighbouring sections. Missing sections are left out. */
export const joinWithDividers = (sections: readonly ReactNode[]): ReactNode[] =>
  Children.toArray(sections)
    .flatMap((section, place) => [dividerAt(place), section])
    .slice(1);

const dividerAt = (place: number) => <div key={`divider-${place}`} className="divider-line-class" />;

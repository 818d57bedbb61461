import { type RefObject, useEffect, useState } from 'react';

/** Elements within this distance count as visible, so that they are up to date when they are scrolled into view. */
const MARGIN = '200px';

/** Tells whether an element is visible or nearly so. */
export function useInView(element: RefObject<Element | null>): boolean {
  const [isInView, setInView] = useState(true);
  useEffect(() => {
    const options = { scrollMargin: MARGIN };
    const observer = new IntersectionObserver((entries) => setInView(entries.at(-1)?.isIntersecting ?? true), options);
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, [element]);
  return isInView;
}

import { type RefObject, useEffect, useState } from 'react';

/** So far outside an element counts as in view, so that it is up to date when it is scrolled there. */
const MARGIN = '200px';

/** Says whether the operator can see an element, or nearly so. */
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

import { type FunctionComponent, memo } from 'react';

/** Draws the panel again only when the JSON text of its properties changes. A new callback alone does not count. */
export const memoByJson = <Props extends object>(Panel: FunctionComponent<Props>) =>
  memo(Panel, (before, after) => JSON.stringify(before) === JSON.stringify(after));

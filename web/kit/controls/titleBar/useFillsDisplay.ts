import { useSyncExternalStore } from 'react';

const fillsDisplay = () => outerWidth >= screen.availWidth && outerHeight >= screen.availHeight;

function watchSize(onChange: () => void): () => void {
  addEventListener('resize', onChange);
  return () => removeEventListener('resize', onChange);
}

/** Whether the window is maximized, or as large as if it were. */
export const useFillsDisplay = () => useSyncExternalStore(watchSize, fillsDisplay);

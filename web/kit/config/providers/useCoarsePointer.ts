import { useSyncExternalStore } from 'react';

const COARSE = '(pointer: coarse)';

function watch(onChange: () => void): () => void {
  const query = matchMedia(COARSE);
  query.addEventListener('change', onChange);
  return () => query.removeEventListener('change', onChange);
}

/** Whether the page is worked with a finger. It changes when a mouse is plugged in. */
export const useCoarsePointer = () => useSyncExternalStore(watch, () => matchMedia(COARSE).matches);

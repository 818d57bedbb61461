import { useReducer } from 'react';

/** Gives the key of a control that keeps its own value while it moves. Drawn anew, it shows the true value again. */
export const useDrawing = (): [key: number, drawAnew: () => void] => useReducer((count: number) => count + 1, 0);

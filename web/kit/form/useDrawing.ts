import { useReducer } from 'react';

/** The key of a control that keeps its own value while it moves. Drawn anew, it shows the true one again. */
export const useDrawing = (): [key: number, drawAnew: () => void] => useReducer((count: number) => count + 1, 0);

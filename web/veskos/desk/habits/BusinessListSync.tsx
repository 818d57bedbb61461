import { useEffect } from 'react';
import { followBusinessLists } from './followBusinessLists';

/** Draws nothing, and keeps the project's objects and their keys current while a habit is edited. */
export function BusinessListSync() {
  useEffect(followBusinessLists, []);
  return null;
}

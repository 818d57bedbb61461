import { lazy, Suspense, useEffect } from 'react';
import { isDeskWindow } from '../keyboard/switchSources';
import { followBusinessLists } from './followBusinessLists';

/** The desk's window knows no devices. It gets its lists from the main page, and never fetches this code. */
const ProjectListFeed = lazy(async () => ({
  default: (await import('../feeders/ProjectListFeed')).ProjectListFeed,
}));

/** Keeps the project's objects and their keys current while a habit is edited. */
export function BusinessListSync() {
  useEffect(followBusinessLists, []);
  return <Suspense>{!isDeskWindow() && <ProjectListFeed />}</Suspense>;
}

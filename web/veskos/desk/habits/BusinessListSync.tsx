import { lazy, Suspense, useEffect } from 'react';
import { isDeskWindow } from '../keyboard/switchSources';
import { followBusinessLists } from './followBusinessLists';

/**
 * The feed of lists from the devices. The desk's window knows no devices and gets its lists from the main page, so it
 * never loads this code.
 */
const ProjectListFeed = lazy(async () => ({
  default: (await import('../feeders/ProjectListFeed')).ProjectListFeed,
}));

/** Keeps the project's objects and their keys current while a habit is edited. */
export function BusinessListSync() {
  useEffect(followBusinessLists, []);
  return <Suspense>{!isDeskWindow() && <ProjectListFeed />}</Suspense>;
}

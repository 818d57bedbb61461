/*
 * Opens three pages and goes back three times, with `showRoute` in the router's place, so that
 * each Back shortens the trail until home is the fallback.
 */
import { expect, test, vi } from 'vitest';
import { currentRouteAtom, mainLayoutBack, showRoute } from './currentRoute';

test('Back leads from page to page to where the operator came from, and then home', () => {
  const navigate = vi.fn(showRoute);
  const goBack = () => {
    mainLayoutBack(navigate);
    return currentRouteAtom.get();
  };
  for (const path of ['/editor', '/external-setting', '/device-setting']) showRoute(path);
  expect([goBack(), goBack(), goBack()]).toEqual(['/external-setting', '/editor', '/device']);
});

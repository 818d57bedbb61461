import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import { getHomeRoute } from '../../../foundation/config/routes';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { isPageLacking, type NavItemConfig } from './navigation';
import { usePageFacts } from './usePageFacts';

/** The gate before a page. It leads home when the project or the runtime does not have the page. */
export function PageGate({ item, children }: { item: NavItemConfig; children: ReactNode }) {
  const isLacking = isPageLacking(item, usePageFacts(), ConfigManage.getCfg()?.runtime);
  return isLacking ? <Navigate to={getHomeRoute()} replace /> : children;
}

import { type ReactNode, useLayoutEffect, useMemo } from 'react';
import { Navigate, Route, Routes, useLocation } from 'react-router';
import { DiskDialogHost } from '../../../api/files/DiskDialogHost';
import { GlobalLoading } from '../../../api/loading/GlobalLoading';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { ViewGuard } from '../../../foundation/ui/ViewGuard';
import {
  logFor,
  ProductionLogContext,
  productionConsoleLogNoDeviceState,
  productionConsoleLogState,
} from '../runner/productionLog';
import { LoginView } from './LoginView';
import { operatorAtom } from './operator';
import { ProductionHeader } from './ProductionHeader';
import { LOGIN_ROUTE } from './ProductionRoute';
import { getFirstRoute, listPages } from './productionPages';
import { RunGuard } from './RunGuard';
import '../../../foundation/ui/sharedLook.css';
import './production.css';

/** The test tool: its login, then the header above one of its pages. */
export function ProductionFrame() {
  const operator = useAtomValue(operatorAtom);
  const { pathname } = useLocation();
  const route = pathname.slice(1);
  useLayoutEffect(() => logFor({ route }), [route]);
  return (
    <LogProvider route={route}>
      <div className="production-frame">
        <ProductionHeader />
        <main>
          <Routes>
            <Route path={LOGIN_ROUTE} element={<LoginView />} />
            {operator &&
              listPages().map((page) => (
                <Route
                  key={page.route}
                  path={page.route}
                  element={
                    <ViewGuard key={page.route}>
                      <page.Content />
                    </ViewGuard>
                  }
                />
              ))}
            <Route path="*" element={<Navigate to={`/${operator ? getFirstRoute() : LOGIN_ROUTE}`} replace />} />
          </Routes>
        </main>
        <RunGuard />
        <DiskDialogHost />
        <GlobalLoading />
      </div>
    </LogProvider>
  );
}

/** While nothing is under test, each page has a log of its own. */
function LogProvider({ route, children }: { route: string; children: ReactNode }) {
  const log = useAtomValue(productionConsoleLogState);
  const ofPage = useAtomValue(productionConsoleLogNoDeviceState)[route];
  const value = useMemo(
    () => ({
      productionLog: log.length > 0 ? log : ofPage,
      setProductionLog(next = []) {
        productionConsoleLogState.set(next);
        productionConsoleLogNoDeviceState.set({ ...productionConsoleLogNoDeviceState.get(), [route]: [] });
      },
    }),
    [log, ofPage, route],
  );
  return <ProductionLogContext value={value}>{children}</ProductionLogContext>;
}

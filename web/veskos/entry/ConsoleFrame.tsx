import { useLayoutEffect } from 'react';
import { Navigate, Route, Routes, useLocation } from 'react-router';
import { diskRequestAtom } from '../api/files/chooseFiles';
import { GlobalLoading } from '../api/loading/GlobalLoading';
import { KeyStateMediaListener } from '../desk/media/KeyStateMediaListener';
import { openDialogAtom } from '../devices/home/dialogs/openDialog';
import { HardenNotice } from '../devices/home/frame/HardenNotice';
import { NormalScreen } from '../devices/home/frame/NormalScreen';
import { PageGate } from '../devices/home/frame/PageGate';
import { SideNavigation } from '../devices/home/frame/SideNavigation';
import { DeviceNotices } from '../devices/home/notices/DeviceNotices';
import { getHomeRoute } from '../foundation/config/routes';
import { showRoute } from '../foundation/stores/currentRoute';
import { useAtomValue } from '../foundation/stores/useAtomValue';
import { ViewGuard } from '../foundation/ui/ViewGuard';
import { DeleteQuestion } from '../workspace/switching/DeleteQuestion';
import { CompanionPlace } from './CompanionPlace';
import { MENU_PAGES } from './menuPages';
import { NAV_ITEMS } from './navItems';
import { dialogOnDemand } from './onDemand';
import { TopBar } from './topBar/TopBar';
import '../foundation/ui/sharedLook.css';
import './page.css';

const DialogHost = dialogOnDemand(async () => (await import('../devices/home/dialogs/DialogHost')).DialogHost);
const DiskDialogHost = dialogOnDemand(async () => (await import('../api/files/DiskDialogHost')).DiskDialogHost);

export function ConsoleFrame() {
  const { pathname } = useLocation();
  // The desk hears of the new page before it shows, so that no key is judged by the page before it.
  useLayoutEffect(() => showRoute(pathname), [pathname]);

  return (
    <div className="console-frame">
      <TopBar />
      <div className="below-bar">
        <SideNavigation items={NAV_ITEMS} />
        <Routes>
          {NAV_ITEMS.map((item) => {
            const { key, Content, Panel } = item;
            if (!Content) return null;
            return (
              <Route
                key={key}
                path={`${key}/*`}
                element={
                  <PageGate item={item}>
                    {Panel && (
                      <ViewGuard key={key}>
                        <Panel />
                      </ViewGuard>
                    )}
                    <main>
                      <ViewGuard key={key}>
                        <NormalScreen>
                          <Content />
                        </NormalScreen>
                      </ViewGuard>
                    </main>
                  </PageGate>
                }
              />
            );
          })}
          {MENU_PAGES.map(({ route, Content }) => (
            <Route
              key={route}
              path={`${route}/*`}
              element={
                <main>
                  <ViewGuard key={route}>
                    <Content />
                  </ViewGuard>
                </main>
              }
            />
          ))}
          <Route path="*" element={<Navigate to={getHomeRoute()} replace />} />
        </Routes>
        <CompanionPlace />
      </div>
      <HardenNotice />
      <ViewGuard isHidden>
        <DeleteQuestion isElsewhere />
      </ViewGuard>
      <ViewGuard isHidden>
        <DeviceNotices />
        <KeyStateMediaListener />
      </ViewGuard>
      <DialogPlace />
      <GlobalLoading />
    </div>
  );
}

/** The dialogs that any part of the page may ask for. */
function DialogPlace() {
  const hasDialog = Boolean(useAtomValue(openDialogAtom));
  const asksForFiles = Boolean(useAtomValue(diskRequestAtom));
  return (
    <>
      {hasDialog && <DialogHost />}
      {asksForFiles && <DiskDialogHost />}
    </>
  );
}

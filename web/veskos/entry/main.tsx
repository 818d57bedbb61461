import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { SharedConfigProvider } from '../../kit/config/providers';
import { DeviceOverview } from '../devices/home/DeviceOverview';
import { followDevices } from '../devices/home/followDevices';
import { PageLanguageProvider } from '../foundation/ui/PageLanguage';
import { ToastHost } from '../foundation/ui/ToastHost';
import { preparePage } from './preparePage';
import { TopBar } from './TopBar';
import './page.css';

preparePage();
const devices = followDevices();

// The window comes forward when there is something to see in it.
const stopWaiting = devices.subscribe(() => {
  stopWaiting();
  void window.desktopBridge?.hideSplash();
});

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <SharedConfigProvider>
      <PageLanguageProvider>
        <ToastHost />
        <TopBar />
        <DeviceOverview devices={devices} />
      </PageLanguageProvider>
    </SharedConfigProvider>
  </StrictMode>,
);

import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { DeviceOverview } from '../devices/home/DeviceOverview';
import { followDevices } from '../devices/home/followDevices';
import icon from './icon.svg';
import './page.css';

const bridge = window.desktopBridge;
const devices = followDevices();

// The window comes forward when there is something to see in it.
const stopWaiting = devices.subscribe(() => {
  stopWaiting();
  void bridge?.hideSplash();
});

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <header className="top-bar">
      <img src={icon} alt="" width={24} height={24} />
      <strong>Vesko</strong>
      <span>{bridge?.config.version}</span>
    </header>
    <DeviceOverview devices={devices} />
  </StrictMode>,
);

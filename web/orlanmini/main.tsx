import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import type { ShellMessage } from '../../core/back/bridgeProtocol';
import { TitleBar } from '../kit/controls/titleBar';
import { consoleLook, PageRoot } from './locale/PageRoot';
import './page.css';

const APPEARANCE: (typeof ShellMessage)['appearance'] = 'orlanmini-appearance';

const bridge = window.desktopBridge;
const actions = bridge && {
  minimize: () => bridge.orlanminiMinimizeWindow(),
  maximize: () => bridge.orlanminiMaximizeWindow(),
  restore: () => bridge.orlanminiWindowRestore(),
  close: () => bridge.orlanminiCloseWindow(),
};

bridge?.msg(APPEARANCE, (content) =>
  consoleLook.setState((content as { data: { theme: unknown; locale: string } }).data),
);

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <PageRoot>
      <div className="small-device-page">
        <TitleBar title="Orlan Mini" actions={actions} />
      </div>
    </PageRoot>
  </StrictMode>,
);

import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import type { ShellMessage } from '../../core/back/bridgeProtocol';
import { startLink } from './link/startLink';
import { consoleLook, PageRoot } from './locale/PageRoot';
import { SmallDevicePage } from './page/SmallDevicePage';

const APPEARANCE: (typeof ShellMessage)['appearance'] = 'orlanmini-appearance';

window.desktopBridge?.msg(APPEARANCE, (content) =>
  consoleLook.setState((content as { data: { theme: unknown; locale: string } }).data),
);

startLink();
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <PageRoot>
      <SmallDevicePage />
    </PageRoot>
  </StrictMode>,
);

import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { setLogStore } from '../common/logging/outputs';
import { BrowserLogPersistence } from '../common/logging/persistence/BrowserLogPersistence';
import { followConsoleLook } from './link/followConsoleLook';
import { startLink } from './link/startLink';
import { PageRoot } from './locale/PageRoot';
import { SmallDevicePage } from './page/SmallDevicePage';

setLogStore(BrowserLogPersistence);
followConsoleLook();
startLink();
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <PageRoot>
      <SmallDevicePage />
    </PageRoot>
  </StrictMode>,
);

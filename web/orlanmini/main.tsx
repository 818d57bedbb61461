import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { followConsoleLook } from './link/followConsoleLook';
import { startLink } from './link/startLink';
import { PageRoot } from './locale/PageRoot';
import { SmallDevicePage } from './page/SmallDevicePage';

followConsoleLook();
startLink();
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <PageRoot>
      <SmallDevicePage />
    </PageRoot>
  </StrictMode>,
);

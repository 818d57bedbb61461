import { ConfigManage, cfg, withPageServerAddresses } from '../../veskos/foundation/config/runtimeConfig';
import { logger } from '../../veskos/foundation/logging/logger';
import { loadPageSource } from '../client/pageSource';
import { useMiniPageStore } from '../stores/miniPageStore';
import { readDevices } from './deviceLists';
import { openServiceLink } from './serviceLink';

/** Joins the page to the device service, for as long as it lives. */
export function startLink(): void {
  ConfigManage.getInstance().setConfig(withPageServerAddresses(cfg));
  loadPageSource().catch((error) => logger.warn('the console page told no source id', error));
  openServiceLink(async (isOpen) => {
    if (isOpen) await readDevices();
    useMiniPageStore.setState({ connection: isOpen ? 'connected' : 'lost' });
  });
}

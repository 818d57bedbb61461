import { noteLostLevers } from '../../veskos/device/levers/heldLevers';
import { ConfigManage, cfg, withPageServerAddresses } from '../../veskos/foundation/config/runtimeConfig';
import { logger } from '../../veskos/foundation/logging/logger';
import { loadPageSource } from '../client/pageSource';
import { useMiniPageStore } from '../stores/miniPageStore';
import { loadPcUuid } from './loadPcUuid';
import { followService, subscribeMiniDeviceList } from './smallDesks';

/** Connects the page to the console and to the device service, for as long as it lives. */
export function startLink(): void {
  ConfigManage.getInstance().setConfig(withPageServerAddresses(cfg));
  void joinConsole();
  noteLostLevers();
  subscribeMiniDeviceList();
  followService();
}

/** Learns from the console which computer this is, and under which mark this page sends its requests. */
export async function joinConsole(): Promise<void> {
  useMiniPageStore.setState({ console: 'asked' });
  try {
    await Promise.all([loadPageSource(), loadPcUuid()]);
    useMiniPageStore.setState({ console: 'there' });
  } catch (error) {
    logger.error('the console does not answer', error);
    useMiniPageStore.setState({ console: 'silent' });
  }
}

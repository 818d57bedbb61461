import { Retry } from '../../veskos/device/core/Retry';
import { ConfigManage, cfg, withPageServerAddresses } from '../../veskos/foundation/config/runtimeConfig';
import { logger } from '../../veskos/foundation/logging/logger';
import { loadPageSource } from '../client/pageSource';
import { useMiniPageStore } from '../stores/miniPageStore';
import { loadPcUuid } from './loadPcUuid';
import { openServiceLink } from './serviceLink';
import { readDevices, subscribeMiniDeviceList } from './smallDesks';

/** Joins the page to the console and to the device service, for as long as it lives. */
export function startLink(): void {
  ConfigManage.getInstance().setConfig(withPageServerAddresses(cfg));
  void joinConsole();
  subscribeMiniDeviceList();
  followService();
}

/** Learns from the console who this page is and on which computer. */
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

/** Reads everything anew on each connection, because all reports are lost while there is none. */
function followService(): void {
  const retry = new Retry();
  async function catchUp(): Promise<void> {
    if (!(await readDevices())) return retry.later(catchUp);
    useMiniPageStore.setState({ service: 'connected' });
  }
  openServiceLink((isOpen) => {
    retry.reset();
    if (isOpen) void catchUp();
    else useMiniPageStore.setState({ service: 'lost' });
  });
}

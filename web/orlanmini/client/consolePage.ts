import { cfg } from '../../veskos/foundation/config/runtimeConfig';

/**
 * What this page asks of the console's own page, which holds the identity of the computer and the tokens of the devices.
 * Each question fails where there is no console page, and when it does not answer.
 */
function getBridge() {
  const bridge = window.desktopBridge;
  if (!cfg.isDesktopShell || !bridge) throw new Error('there is no console page');
  return bridge;
}

export const askSourceId = async () => String((await getBridge().orlanminiGetSourceId()) ?? '');

export const askDeviceToken = async (sn: string) => String((await getBridge().orlanminiGetLocalTokenBySn(sn)) ?? '');

// Asks the console's own page, which holds the identity of the computer and the tokens of the devices. A question fails
// where there is no console, and when it does not answer.

function getBridge() {
  const bridge = window.desktopBridge;
  if (!bridge) throw new Error('this page was not opened by the console');
  return bridge;
}

export const askSourceId = async () => String((await getBridge().orlanminiGetSourceId()) ?? '');

/** Asks for a device's token. The console logs in where needed, and again when it hears that a token was refused. */
export const askDeviceToken = async (sn: string, refused?: string) =>
  String((await getBridge().orlanminiGetLocalTokenBySn(sn, refused)) ?? '');

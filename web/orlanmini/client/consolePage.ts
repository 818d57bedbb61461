// What this page asks of the console's own page, which holds the identity of the computer and the tokens of the devices.
// A question fails where there is no console, and when it does not answer.

function getBridge() {
  const bridge = window.desktopBridge;
  if (!bridge) throw new Error('this page was not opened by the console');
  return bridge;
}

export const askSourceId = async () => String((await getBridge().orlanminiGetSourceId()) ?? '');

/** The console logs in to the device where that is needed, and again when it is told that a token was refused. */
export const askDeviceToken = async (sn: string, refused?: string) =>
  String((await getBridge().orlanminiGetLocalTokenBySn(sn, refused)) ?? '');

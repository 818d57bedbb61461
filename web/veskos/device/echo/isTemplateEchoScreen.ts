import { readDeviceScreenList, readDeviceXml } from '../../foundation/stores/readDeviceSections';

/** Whether a device shows a screen in its preview stream as a picture that is laid out by a template. */
export function isTemplateEchoScreen(sn: string, screenId: number | string): boolean {
  const screen = readDeviceScreenList(sn).find((one) => one.screenId === Number(screenId));
  const echo = screen && readDeviceXml(sn)?.screen(screen.screenIdObj.type)?.child('Features.EchoVideo');
  return Boolean(echo?.supports() && echo.text('Mode') === 'template');
}

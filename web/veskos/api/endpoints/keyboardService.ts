// The requests of the service that draws the hardware console's on-screen keyboard.
import { isRecord } from '../../../common/isRecord';
import { keyboardServiceClient } from '../client/httpClients';

export interface KeyboardConfig {
  DisplayMode: KeyboardDisplayMode;
  Language: 'us';
  Theme: 'black';
  CanChangeIMELanguage: boolean;
}

export enum KeyboardDisplayMode {
  /** The keyboard comes when a field of text gets the focus. */
  autoDisplay = 0,
}

export interface KeyboardReply {
  /** 0 when the request was carried out. */
  ErrorCode: number;
}

/** The number for a service that does not run, or answers something else. */
const NO_ANSWER = -1;

/** Most computers have no such service, so its silence is an answer like any other. */
async function post(path: string, body: object): Promise<KeyboardReply> {
  const reply = await keyboardServiceClient.request({ method: 'POST', path, body }).catch(() => undefined);
  return isRecord(reply) && typeof reply.ErrorCode === 'number'
    ? (reply as unknown as KeyboardReply)
    : { ErrorCode: NO_ANSWER };
}

export const setKeyboardConfig = (body: { Config: KeyboardConfig }) => post('config', body);
/** The upper left corner of the keyboard, in pixels of the console's screen. */
export const setKeyboardPosition = (body: { X: number; Y: number }) => post('position', body);
export const setKeyboardDisplayMode = (body: { IsTestMode: boolean }) => post('display-mode', body);

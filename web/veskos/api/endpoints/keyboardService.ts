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
  /** The keyboard comes when a text field gets the focus. */
  autoDisplay = 0,
}

export interface KeyboardReply {
  /** The result, which is 0 when the request was carried out. */
  ErrorCode: number;
}

/** The result when the service does not run, or answers something else. */
const NO_ANSWER = -1;

/** Sends a request. Silence is an answer like any other, because most computers have no such service. */
async function post(path: string, body: object): Promise<KeyboardReply> {
  const reply = await keyboardServiceClient.request({ method: 'POST', path, body }).catch(() => undefined);
  return isRecord(reply) && typeof reply.ErrorCode === 'number'
    ? (reply as unknown as KeyboardReply)
    : { ErrorCode: NO_ANSWER };
}

export const setKeyboardConfig = (body: { Config: KeyboardConfig }) => post('config', body);
/** Moves the keyboard. X and Y are its upper left corner, in pixels of the console's screen. */
export const setKeyboardPosition = (body: { X: number; Y: number }) => post('position', body);
export const setKeyboardDisplayMode = (body: { IsTestMode: boolean }) => post('display-mode', body);

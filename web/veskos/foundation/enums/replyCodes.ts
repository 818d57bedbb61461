/** The codes of a reply that the console acts on. Every code but `success` is a refusal, listed or not. */
export enum ReplyCode {
  success = 0,
  addressInUse = 111,
  /** The server or the network has failed. The client makes this reply itself. */
  failure = 500,
  /** The request was cancelled. The client makes this reply itself. */
  cancelled = 600,
  /** A parameter is wrong. With its own message it also means that the address is occupied. */
  badParameter = 8210,
  /** The device is busy with another operation, which the message names. */
  busy = 8257,
  backupAgainstCutFill = 8297,
  galleryLoading = 8305,
  sourceAgainstCutFill = 8310,
  LIVE_BKG_RESOURCE = 8311,
  COLOR_SPACE_SETTING = 8312,
}

/** The refusals of camera requests. */
export enum PtzReplyCode {
  /** A camera with this address already exists. */
  IP = 109,
  /** A camera with this name already exists. */
  NAME = 110,
  createError = 114,
  /** The camera does not answer. */
  failOnvif = 118,
}

/** The code that the desktop shell answers when a dialog was cancelled. */
export const DIALOG_CANCELLED = 101;

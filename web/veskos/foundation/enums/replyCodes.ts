/** The codes of a reply that the console acts on. Every code but `success` is a refusal, listed or not. */
export enum ReplyCode {
  success = 0,
  addressInUse = 111,
  /** Made by the client when the server or the network fails. */
  failure = 500,
  /** Made by the client when the request was cancelled. */
  cancelled = 600,
  /** With its own message also: the address is occupied. */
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
  /** A camera with this address exists. */
  IP = 109,
  /** A camera with this name exists. */
  NAME = 110,
  createError = 114,
  /** The camera does not answer. */
  failOnvif = 118,
}

/** What a cancelled dialog of the shell answers. */
export const DIALOG_CANCELLED = 101;

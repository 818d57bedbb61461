/** The codes in most answers to pages. Each names the usual meaning; the exact one is up to the request. */
export enum ShellCode {
  saveCancelled = -1,
  success = 0,
  cleanUpFailed = 1,
  targetChosen = 100,
  cancelled = 101,
  unreadable = 102,
  invalidContent = 103,
  badArgument = 104,
  invalidFile = 105,
  noWindowOrNameTaken = 106,
  dialogFailedOrNoSpace = 107,
  incompleteFile = 108,
  wrongDigest = 109,
  wrongModel = 110,
  checkFailedOrNoProgram = 112,
  wrongExtension = 113,
  tooLarge = 114,
  unknownError = 199,
}

export interface ShellResult<Data = unknown> {
  code: ShellCode;
  message?: string;
  /** What was asked for. It is empty when there is nothing to hand over. */
  data: Partial<Data>;
}

export const cancelledResult = () => ({ code: ShellCode.cancelled as const, message: '用户取消选择!', data: {} });

export enum ParseErrorType {
  INSUFFICIENT_DATA = 'INSUFFICIENT_DATA',
  INVALID_FRAME_DELIMITER = 'INVALID_FRAME_DELIMITER',
  UNSUPPORTED_FRAME_TYPE = 'UNSUPPORTED_FRAME_TYPE',
  CHECKSUM_FAILED = 'CHECKSUM_FAILED',
  UNSUPPORTED_REQUEST_BODY_TYPE = 'UNSUPPORTED_REQUEST_BODY_TYPE',
  JSON_PARSE_FAILED = 'JSON_PARSE_FAILED',
  UNKNOWN_ERROR = 'UNKNOWN_ERROR',
}

export class ParseError extends Error {
  override readonly name = 'ParseError';
  declare readonly offset?: number;
  declare readonly expectedLength?: number;
  declare readonly actualLength?: number;

  constructor(
    readonly type: ParseErrorType,
    message: string,
    place: Pick<ParseError, 'offset' | 'expectedLength' | 'actualLength'> = {},
  ) {
    super(message);
    Object.assign(this, place);
  }
}

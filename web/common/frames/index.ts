export * from './buildFrame';
export * from './crc16';
export * from './deviceReport';
export type { FrameHead, ParsedUniformFrame, RequestHead, TlvData, UniformProtocolFrame } from './frameFormat';
export { PROTOCOL_CONSTANTS, VERSION } from './frameFormat';
export * from './ParseError';
export { DEFAULT_PARSE_OPTIONS, parseUniformProtocol, quickParse, type UniformParseOptions } from './parseFrame';
export * from './UniformProtocolParser';

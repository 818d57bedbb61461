import { type DeviceReport, ParseError, ParseErrorType, readDeviceReport } from '../../../common/frames/index';

/** Hands on the report of one message. A message that cannot be read is logged, and the next is handled as usual. */
export function handleDeviceFrameMessage(
  message: ArrayBuffer,
  handOn: (report: DeviceReport) => void,
  log: (line: string) => void,
): void {
  try {
    const report = readDeviceReport(message);
    const { packetIndex, totalPacketNum, seqId } = report.header.requestHead;
    if (totalPacketNum > 1) log(`收到分包数据：${packetIndex + 1}/${totalPacketNum}，SeqID：${seqId}`);
    handOn(report);
  } catch (error) {
    const detail = `${JSON.stringify(error)}，时间: ${new Date().toLocaleString()}`;
    log(error instanceof ParseError ? describeParseError(error) : `WS 解包失败 ${detail}`);
    log(`WS 处理异常 ${detail}`);
  }
}

function describeParseError({ type, message }: ParseError): string {
  if (type === ParseErrorType.CHECKSUM_FAILED) return `校验和失败: ${message}`;
  return type === ParseErrorType.INSUFFICIENT_DATA ? `数据长度不足: ${message}` : `协议解析失败: ${type} - ${message}`;
}

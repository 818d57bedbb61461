import { AdditionInfoSign } from '../../foundation/enums/businessSnapshot';
import type { AdditionInfo } from '../../foundation/types/businessSnapshot';
import type { PageReport } from '../../foundation/types/pageReport';

/** Gives the device whose sources the desk shows, as a report of a change names it. */
export function getReportDevice({ protocolData }: PageReport<{ additionInfos?: readonly AdditionInfo[] }>) {
  const infos = protocolData?.additionInfos;
  const read = (sign: AdditionInfoSign) => infos?.find(({ infoSign }) => infoSign === sign)?.content ?? '';
  return infos && { ip: read(AdditionInfoSign.devicieIp), name: read(AdditionInfoSign.deviceName) };
}

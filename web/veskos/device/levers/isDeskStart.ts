import { isRecord } from '../../../common/isRecord';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import type { PageReport } from '../../foundation/types/pageReport';

/** Whether a desk says by this report of a key that it has started. It has forgotten then what its controls are bound to. */
export const isDeskStart = ({ protocolData }: PageReport): boolean =>
  isRecord(protocolData) && protocolData.command === Number(DataChangeCommandTag.miniConsoleReady);

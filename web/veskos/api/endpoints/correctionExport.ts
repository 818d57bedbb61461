import type { Rectangle } from '../../../common/geometry/shapes';
import { CorrectionExportScope, CorrectionObjectType } from '../../foundation/enums/cabinets';
import { businessLogger } from '../../foundation/logging/logger';
import type { ServiceReply } from '../client/serviceReply';

/** What the operator has chosen in the correction panel. */
export interface CorrectionExportChoice {
  scope: CorrectionExportScope;
  screenGuid: string;
  area?: Rectangle;
  /** The ids of the chosen cabinets or modules. `scope` says which of the two they are. */
  selectedIds: number[];
}

export interface CorrectionExportRequest {
  /** The path of the request, with the service's prefix. The shell puts only the host in front. */
  exportUrl: string;
  params: { screenId: string; area?: Rectangle } | { idList: number[]; objType: CorrectionObjectType };
}

/** The shell's answer when an export did not happen. It answers 0 when one did. */
const FAILED = 103;

export function buildCorrectionExportRequest(choice: CorrectionExportChoice): CorrectionExportRequest {
  const { scope, screenGuid, area, selectedIds } = choice;
  if (scope === CorrectionExportScope.Full) {
    return { exportUrl: '/vesko/v1/vexhub/correction/screen/coefficient', params: { screenId: screenGuid, area } };
  }
  const { Cabinet, Modules } = CorrectionObjectType;
  return {
    exportUrl: '/vesko/v1/vexhub/correction/cabinet/coefficient/export',
    params: { idList: selectedIds, objType: scope === CorrectionExportScope.CoefficientCabinet ? Cabinet : Modules },
  };
}

/** Has the service write the export to the chosen path. Like a request to the service, the call never rejects. */
export async function sendCorrectionExport(
  { exportUrl, params }: CorrectionExportRequest,
  path: string,
): Promise<ServiceReply> {
  const { desktopBridge } = globalThis as Pick<Window, 'desktopBridge'>;
  try {
    const request = { exportUrl, params: { ...params, path } };
    if (desktopBridge) return (await desktopBridge.exportCorrectionRequest(request)) as ServiceReply;
    businessLogger.error('A correction export needs the desktop shell');
  } catch (error) {
    businessLogger.error('The shell failed to export the correction', error);
  }
  return { code: FAILED, message: '校正系数导出失败', data: {} };
}

import type { Rectangle } from '../../../common/geometry/shapes';
import { CorrectionExportScope, CorrectionObjectType } from '../../foundation/enums/cabinets';
import { businessLogger } from '../../foundation/logging/logger';
import type { Failure, ServiceReply } from '../client/serviceReply';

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

export interface SaveDialogOptions {
  filters: { name: string; extensions: string[] }[];
  buttonLabel: string;
  fileName: string;
}

/** The shell's answers when an export did not happen. It answers 0 when one did. */
export enum CorrectionExportCode {
  cancelled = 101,
  failed = 103,
}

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

/** Asks the operator where to save the export. The `data` of the reply is the chosen path. */
export const chooseCorrectionExportFile = (options: SaveDialogOptions) =>
  askShell<string>((shell) => shell.exportCorrectionSelectFile(options));

/** Has the service write the export to the chosen path. */
export const sendCorrectionExport = ({ exportUrl, params }: CorrectionExportRequest, path: string) =>
  askShell((shell) => shell.exportCorrectionRequest({ exportUrl, params: { ...params, path } }));

/** Calls a function of the desktop shell. Like a request to the service, the call never rejects. */
async function askShell<Data = unknown>(
  ask: (shell: NonNullable<Window['desktopBridge']>) => Promise<unknown>,
): Promise<ServiceReply<Data>> {
  const { desktopBridge } = globalThis as Pick<Window, 'desktopBridge'>;
  try {
    if (desktopBridge) return (await ask(desktopBridge)) as ServiceReply<Data>;
    businessLogger.error('A correction export needs the desktop shell');
  } catch (error) {
    businessLogger.error('The shell failed to export the correction', error);
  }
  return failedExport();
}

const failedExport = (): Failure => ({ code: CorrectionExportCode.failed, message: '校正系数导出失败', data: {} });

import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../../kit/toast/toast';
import { CorrectionExportCode } from '../../../api/endpoints/correctionExport';
import { getDeviceToken } from '../../../device/core/accessToken';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { CorrectionTarget } from './correctionTargets';
import { forgetCoefficients } from './readCoefficients';

const EXTENSION = 'json';

/** Carries the average coefficients of a cabinet to another one in a file. */
export function FixAdjustFiles({ cabinets }: { cabinets: readonly CorrectionTarget['cabinet'][] }) {
  const formatMessage = useFormatMessage();
  const [cabinet] = cabinets;
  const isOne = cabinet !== undefined && cabinets.length === 1;
  const filters = [{ name: '', extensions: [EXTENSION] }];

  async function reach(sn: string) {
    const device = readDeviceBaseInfo(sn);
    return device && { connectUrl: device.connectUrl, token: await getDeviceToken(device) };
  }

  async function run(ask: (access: { connectUrl: string; token: string }) => Promise<{ code: number }> | undefined) {
    const access = cabinet && (await reach(cabinet.sn));
    const answer = access && (await ask(access)?.catch(() => undefined));
    if (answer?.code === CorrectionExportCode.cancelled) return;
    if (answer?.code === 0) toast.success(formatMessage({ id: 'common-action-save-success' }));
    else toast.error(formatMessage({ id: 'operation-failed-tip' }));
  }

  const exportFile = () =>
    run((access) =>
      window.desktopBridge?.CTLFixAdjustExport({
        filters,
        buttonLabel: formatMessage({ id: 'BCP-cabinet-export' }),
        fileName: `cabinet-${cabinet?.cabinetID}.${EXTENSION}`,
        exportData: {
          ...access,
          ...{ cabinetId: cabinet?.cabinetID ?? 0, x: 0, y: 0 },
          ...{ width: cabinet?.width ?? 0, height: cabinet?.height ?? 0 },
        },
      }),
    );

  async function importFile(): Promise<void> {
    await run((access) =>
      window.desktopBridge?.CTLFixAdjustImport({
        filters,
        buttonLabel: formatMessage({ id: 'BCP-cabinet-import' }),
        importData: { ...access, params: { cabinetId: cabinet?.cabinetID } },
      }),
    );
    forgetCoefficients();
  }

  const obstacle = isOne ? undefined : formatMessage({ id: 'wall-correction-one-cabinet' });
  return (
    <div className="buttons">
      <KitButton data-command="import" disabled={!isOne} title={obstacle} onClick={importFile}>
        {formatMessage({ id: 'led-fix-import-btn' })}
      </KitButton>
      <KitButton data-command="export" disabled={!isOne} title={obstacle} onClick={exportFile}>
        {formatMessage({ id: 'led-fix-export-btn' })}
      </KitButton>
    </div>
  );
}

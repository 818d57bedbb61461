import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../../kit/toast/toast';
import { chooseTarget } from '../../../api/files/chooseFiles';
import { BROKEN_OFF, isUnclear } from '../../../api/files/shellUpload';
import { getDeviceToken } from '../../../device/core/accessToken';
import { CorrectionCoefficientType } from '../../../foundation/enums/cabinets';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { MAX_CABINET_FILE_BYTES, MAX_CABINET_FILE_MB } from '../../../screens/led/cabinetFileLimit';
import { COEFFICIENT_EXTENSION, chooseCoefficients } from './chooseCoefficients';
import { noteUnsaved, UPLOADED } from './correctionActions';
import type { CorrectionTarget } from './correctionTargets';
import { forgetCoefficients } from './readCoefficients';

/** What the shell answers for a file that is larger than it may be. */
const TOO_LARGE = 102;

interface FixAdjustFilesProps {
  guid: string;
  cabinets: readonly CorrectionTarget['cabinet'][];
  /** Why nothing can be changed now. */
  obstacle: string | undefined;
}

/** The buttons that carry the average coefficients of a cabinet to another one in a file. */
export function FixAdjustFiles({ guid, cabinets, obstacle }: FixAdjustFilesProps) {
  const formatMessage = useFormatMessage();
  const [isBusy, setBusy] = useState(false);
  const [cabinet] = cabinets;
  const isOne = cabinet !== undefined && cabinets.length === 1;
  const snList = cabinets.map(({ sn }) => sn);

  async function reach(sn: string) {
    const device = readDeviceBaseInfo(sn);
    return device && { connectUrl: device.connectUrl, token: await getDeviceToken(device) };
  }

  /** Carries a file, one at a time. Says why it did not work. */
  async function run(
    ask: (access: {
      connectUrl: string;
      token: string;
    }) => Promise<{ code: number; error?: { message: string } }> | undefined,
    onDone: () => void,
    describeUnclear = () => formatMessage({ id: 'operation-failed-tip' }),
  ): Promise<string | undefined> {
    setBusy(true);
    const access = cabinet && (await reach(cabinet.sn));
    const answer = access && (await ask(access)?.catch((error: Error) => ({ code: BROKEN_OFF, error })));
    setBusy(false);
    // A refusal of the service has a code of its own, which may be the same number.
    if (answer?.code === TOO_LARGE && !('importData' in answer)) {
      return formatMessage({ id: 'cabinet-upload-file-size-tip' }, { size: MAX_CABINET_FILE_MB });
    }
    if (isUnclear(answer?.code, answer?.error?.message)) return describeUnclear();
    if (answer?.code !== 0) return formatMessage({ id: 'operation-failed-tip' });
    onDone();
    return undefined;
  }

  const exportTo = (filePath: string) =>
    run(
      (access) =>
        window.desktopBridge?.CTLFixAdjustExport({
          filePath,
          exportData: {
            ...access,
            cabinetId: cabinet?.cabinetID ?? 0,
            x: 0,
            y: 0,
            width: cabinet?.width ?? 0,
            height: cabinet?.height ?? 0,
          },
        }),
      () => toast.success(formatMessage({ id: 'led-coefficient-export-success-tips' })),
    );

  async function importFrom(filePath?: string): Promise<string | undefined> {
    const note = () => noteUnsaved(guid, CorrectionCoefficientType.LightCoefficient, cabinets);
    const failure = await run(
      (access) =>
        window.desktopBridge?.CTLFixAdjustImport({
          filePath,
          maxBytes: MAX_CABINET_FILE_BYTES,
          buttonLabel: formatMessage({ id: 'BCP-cabinet-import' }),
          importData: { ...access, params: { cabinetId: cabinet?.cabinetID } },
        }),
      () => {
        note();
        toast.success(UPLOADED.map((id) => formatMessage({ id })).join(' '));
      },
      () => {
        // The coefficients may be on the wall all the same, where they would be lost at power-off.
        note();
        return formatMessage({ id: 'change-in-doubt' });
      },
    );
    forgetCoefficients();
    return failure;
  }

  const exportFile = () =>
    chooseTarget(
      {
        titleId: 'led-fix-export-btn',
        snList,
        name: `cabinet-${cabinet?.cabinetID}`,
        extension: COEFFICIENT_EXTENSION,
      },
      exportTo,
    );

  const importFile = () => chooseCoefficients(guid, snList, importFrom);

  const notOne = isOne ? undefined : formatMessage({ id: 'wall-correction-one-cabinet' });
  return (
    <div className="buttons">
      <KitButton
        data-command="import"
        disabled={!isOne || isBusy || obstacle !== undefined}
        title={obstacle ?? notOne}
        onClick={importFile}
      >
        {formatMessage({ id: 'led-fix-import-btn' })}
      </KitButton>
      <KitButton data-command="export" disabled={!isOne || isBusy} title={notOne} onClick={exportFile}>
        {formatMessage({ id: 'led-fix-export-btn' })}
      </KitButton>
    </div>
  );
}

import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { CustomSwitch, SelectWithSuffix, StateMark } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal, nameRefusal, tellRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, toFailure } from '../../../api/client/serviceReply';
import { buildCorrectionExportRequest, sendCorrectionExport } from '../../../api/endpoints/correctionExport';
import { chooseTarget } from '../../../api/files/chooseFiles';
import { getLowGraySwitchState } from '../../../api/stores/lowGraySwitch';
import { lasting } from '../../../api/stores/terms';
import { deviceManager } from '../../../device/core/DeviceManager';
import { CorrectionCoefficientType, CorrectionExportScope } from '../../../foundation/enums/cabinets';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { MAX_CABINET_FILE_BYTES, MAX_CABINET_FILE_MB } from '../../../screens/led/cabinetFileLimit';
import { isEmptyPlace } from '../diagram/wallScene';
import type { CorrectionSectionProps } from './AdjustSection';
import { COEFFICIENT_EXTENSION, chooseCoefficients } from './chooseCoefficients';
import {
  hasUnsaved,
  type Refusal,
  setCorrectionSwitch,
  solidify,
  UPLOADED,
  uploadCoefficients,
  useCorrection,
} from './correctionActions';
import type { CorrectionTarget } from './correctionTargets';
import { useCorrectionSwitch } from './useCorrectionSwitch';

const { FullGrayCoefficient, LowGrayCoefficient, LightCoefficient } = CorrectionCoefficientType;

const TYPES = [
  [LightCoefficient, 'led-coefficient-upload-coefficient-type1'],
  [FullGrayCoefficient, 'led-coefficient-upload-coefficient-type2'],
  [LowGrayCoefficient, 'led-coefficient-upload-coefficient-type3'],
] as const;
const EXPORT_NAME = 'coefficients';
const EXPORTED = 'led-coefficient-export-success-tips';

interface CoefficientSectionProps extends CorrectionSectionProps {
  /** Whether the whole screen is meant, as nothing was picked. What was picked and has gone leaves no targets either. */
  isWhole: boolean;
}

/** The section that switches the correction, and carries its coefficients between files, cabinets and their memory. */
export function CoefficientSection({ guid, scene, targets, isWhole, obstacle }: CoefficientSectionProps) {
  const formatMessage = useFormatMessage();
  const { shown, failure, refresh } = useCorrectionSwitch(guid);
  const [type, setType] = useState<CorrectionCoefficientType>(LightCoefficient);
  const [isBusy, setBusy] = useState(false);
  const isUnsaved = useCorrection((state) => hasUnsaved(state, guid, type));

  const picked = [...new Map(targets.map(({ cabinet }) => [cabinet.key, cabinet])).values()];
  const all = scene.cabinets.filter((one): one is CorrectionTarget['cabinet'] => !isEmptyPlace(one));
  const cabinets = isWhole ? all : picked;
  const snList = [...new Set(all.map(({ sn }) => sn))];
  const moduleIds = targets.flatMap(({ moduleID }) => moduleID ?? []);
  const lowGray = getLowGraySwitchState(cabinets.flatMap(({ record }) => record ?? []));

  async function change(isOn: boolean, mode: CorrectionCoefficientType): Promise<void> {
    const refusal = await setCorrectionSwitch(isOn, mode, guid);
    if (refusal) tellRefusal('', refusal);
    // Without an answer, or on some of the devices, it may have been switched all the same.
    await refresh();
    await Promise.all(snList.map((sn) => deviceManager.reloadSections(sn, [DeviceStoreKey.cabinetList], 'background')));
  }

  /** Says why an action did not work. After the end of its project that concerns nobody any more. */
  async function run(
    action: () => Promise<Refusal | string | undefined>,
    ...doneIds: readonly MessageId[]
  ): Promise<string | undefined> {
    setBusy(true);
    const isOpen = lasting();
    try {
      const outcome = await action();
      if (!isOpen()) return undefined;
      if (outcome) return typeof outcome === 'string' ? outcome : nameRefusal(outcome.sn ?? '', outcome);
      toast.success(doneIds.map((id) => formatMessage({ id })).join(' '));
      return undefined;
    } finally {
      setBusy(false);
    }
  }

  async function save(): Promise<void> {
    const reason = await run(() => solidify(guid, [type], cabinets, moduleIds), 'common-action-save-success');
    if (reason) toast.error(reason);
  }

  async function uploadFrom(filePath?: string): Promise<Refusal | string | undefined> {
    const answer = await window.desktopBridge?.uploadCorrectionCoefficient({ filePath });
    const { filePaths: [path = ''] = [], fileSizes: [size = 0] = [] } = answer?.data ?? {};
    if (!path.toLowerCase().endsWith(`.${COEFFICIENT_EXTENSION}`) || size === 0) {
      return formatMessage({ id: 'cabinet-upload-file-formatter-error' });
    }
    if (size > MAX_CABINET_FILE_BYTES) {
      return formatMessage({ id: 'cabinet-upload-file-size-tip' }, { size: MAX_CABINET_FILE_MB });
    }
    return uploadCoefficients(guid, { coefficientType: type, path }, cabinets);
  }

  async function exportTo(path: string): Promise<Failure | undefined> {
    const { Full, CoefficientCabinet, modules } = CorrectionExportScope;
    const request = buildCorrectionExportRequest({
      scope: moduleIds.length > 0 ? modules : picked.length > 0 ? CoefficientCabinet : Full,
      screenGuid: guid,
      selectedIds: moduleIds.length > 0 ? moduleIds : picked.map(({ cabinetID }) => cabinetID),
    });
    return toFailure(await sendCorrectionExport(request, path));
  }

  const upload = () => chooseCoefficients(guid, snList, (path) => run(() => uploadFrom(path), ...UPLOADED));

  const exportFile = () =>
    chooseTarget(
      { titleId: 'led-fix-export-btn', snList, name: EXPORT_NAME, extension: COEFFICIENT_EXTENSION },
      (path) => run(() => exportTo(path), EXPORTED),
    );

  return (
    <>
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch in it is its control. */}
      <label title={obstacle ?? (!shown && failure ? describeRefusal(failure) : undefined)}>
        <CustomSwitch
          data-switch="correction"
          aria-label={formatMessage({ id: 'led-fix-attr-calibration-fg' })}
          disabled={!shown || obstacle !== undefined}
          checked={shown?.enable === OnOff.on}
          onChange={(isOn) => change(isOn, FullGrayCoefficient)}
        />
        {formatMessage({ id: 'led-fix-attr-calibration-fg' })}
      </label>
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch in it is its control. */}
      <label
        title={obstacle ?? (lowGray.isShowTips ? formatMessage({ id: 'led-fix-attr-calibration-g-tips2' }) : undefined)}
      >
        <CustomSwitch
          data-switch="low-gray"
          aria-label={formatMessage({ id: 'led-fix-attr-calibration-g' })}
          disabled={!lowGray.isSupport || lowGray.disabled || obstacle !== undefined}
          checked={lowGray.isOpen}
          mixed={lowGray.mixed}
          onChange={(isOn) => change(isOn, LowGrayCoefficient)}
        />
        {formatMessage({ id: 'led-fix-attr-calibration-g' })}
      </label>
      {lowGray.isShowTips && <p className="quiet">{formatMessage({ id: 'led-fix-attr-calibration-g-tips2' })}</p>}
      <SelectWithSuffix
        aria-label={formatMessage({ id: 'led-coefficient-table-head2' })}
        value={type}
        options={TYPES.map(([value, id]) => ({ value, label: formatMessage({ id }) }))}
        onChange={(value: CorrectionCoefficientType) => setType(value)}
      />
      <div className="buttons">
        <KitButton
          data-command="upload"
          disabled={isBusy || cabinets.length === 0 || obstacle !== undefined}
          title={obstacle}
          onClick={upload}
        >
          {formatMessage({ id: 'led-fix-import-btn' })}
        </KitButton>
        <KitButton data-command="export" disabled={isBusy || cabinets.length === 0} onClick={exportFile}>
          {formatMessage({ id: 'led-fix-export-btn' })}
        </KitButton>
      </div>
      {isUnsaved && <StateMark tone="attention">{formatMessage({ id: 'wall-correction-unsaved' })}</StateMark>}
      <KitButton data-command="save" loading={isBusy} disabled={cabinets.length === 0} onClick={save}>
        {formatMessage({ id: 'led-coefficient-save-title' })}
      </KitButton>
    </>
  );
}

import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { StateMark } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { CorrectionCoefficientType } from '../../../foundation/enums/cabinets';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../../foundation/ui/PanelRadioTabs';
import type { WallScene } from '../diagram/wallScene';
import {
  AdjustPrecision,
  adjustBrightness,
  adjustSeams,
  applyPendingSeamAdjustments,
  discardPendingSeams,
  getTouched,
  type Refusal,
  resetCabinetCoefficients,
  StepDirection,
  saveBrightnessCoefficients,
  saveSeamCoefficients,
  useCorrection,
} from './correctionActions';
import type { CorrectionTarget } from './correctionTargets';
import { FixAdjustFiles } from './FixAdjustFiles';

export interface CorrectionSectionProps {
  guid: string;
  scene: WallScene;
  targets: readonly CorrectionTarget[];
  /** Why nothing can be changed now. What is on the wall already can still be saved. */
  obstacle: string | undefined;
}

interface AdjustSectionProps extends CorrectionSectionProps {
  effect: 'light' | 'seams';
}

const LONG_WAIT_MS = 500;
const PRECISIONS = ['wall-correction-fine', 'wall-correction-coarse'] as const;

/** The section that makes what was picked brighter or darker step by step, and has the cabinets keep it. */
export function AdjustSection({ effect, guid, scene, targets, obstacle }: AdjustSectionProps) {
  const formatMessage = useFormatMessage();
  const [precision, setPrecision] = useState(AdjustPrecision.Fine);
  const [isSaving, setSaving] = useState(false);
  const [isReading, setReading] = useState(false);
  const touched = useCorrection((state) => getTouched(state, guid)[effect]);
  const unsent = useCorrection(({ pendingSeams }) => pendingSeams.filter(({ screenId }) => screenId === guid).length);
  const isSeams = effect === 'seams';
  const bar = obstacle ?? (targets.length === 0 ? formatMessage({ id: 'wall-correction-pick' }) : undefined);

  async function tell(action: Promise<Refusal | string | undefined>): Promise<void> {
    const failure = await action;
    if (typeof failure === 'string') toast.error(failure);
    else if (failure) tellRefusal(failure.sn ?? '', failure);
  }

  async function step(direction: StepDirection): Promise<void> {
    const timer = setTimeout(() => setReading(true), LONG_WAIT_MS);
    await tell(
      isSeams
        ? adjustSeams(guid, scene, targets, precision, direction)
        : adjustBrightness(guid, scene, targets, precision, direction),
    );
    clearTimeout(timer);
    setReading(false);
  }

  async function save(): Promise<void> {
    setSaving(true);
    toast.info(formatMessage({ id: 'led-fix-save-tips' }));
    try {
      const failure = await (isSeams ? saveSeamCoefficients(guid) : saveBrightnessCoefficients(guid));
      if (failure) tellRefusal(failure.sn ?? '', failure);
      else toast.success(formatMessage({ id: 'common-action-save-success' }));
    } finally {
      setSaving(false);
    }
  }

  const type = isSeams ? CorrectionCoefficientType.seamsCoefficient : CorrectionCoefficientType.LightCoefficient;
  const cabinets = [...new Map(targets.map(({ cabinet }) => [cabinet.key, cabinet])).values()];
  const button = (id: Parameters<typeof formatMessage>[0]['id'], onClick: () => void) => (
    <KitButton data-command={id} disabled={isSaving || bar !== undefined} title={bar} onClick={onClick}>
      {formatMessage({ id })}
    </KitButton>
  );
  return (
    <>
      <PanelRadioTabs tabArray={PRECISIONS} clickedIndex={precision} onClick={setPrecision} />
      <div className="buttons">
        {button('wall-correction-darker', () => step(StepDirection.down))}
        {button('wall-correction-brighter', () => step(StepDirection.up))}
        {button('common-action-reset', () => tell(resetCabinetCoefficients(guid, type, cabinets)))}
      </div>
      {isReading && <p role="status">{formatMessage({ id: 'fix-change-select-mode-tips' })}</p>}
      {isSeams && unsent > 0 && !isReading && (
        <div className="unsent" role="alert">
          <p>{formatMessage({ id: 'wall-correction-unsent' }, { count: unsent })}</p>
          <div className="buttons">
            <KitButton
              disabled={obstacle !== undefined}
              title={obstacle}
              onClick={() => tell(applyPendingSeamAdjustments(guid, scene))}
            >
              {formatMessage({ id: 'common-action-apply' })}
            </KitButton>
            <KitButton onClick={() => discardPendingSeams(guid)}>
              {formatMessage({ id: 'led-fix-abandon-btn' })}
            </KitButton>
          </div>
        </div>
      )}
      {touched.length > 0 && <StateMark tone="attention">{formatMessage({ id: 'wall-correction-unsaved' })}</StateMark>}
      <KitButton
        data-command="device-saving-params"
        type={touched.length > 0 ? 'primary' : 'default'}
        disabled={touched.length === 0}
        loading={isSaving}
        onClick={save}
      >
        {formatMessage({ id: 'device-saving-params' })}
      </KitButton>
      {!isSeams && <FixAdjustFiles guid={guid} cabinets={cabinets} obstacle={obstacle} />}
    </>
  );
}

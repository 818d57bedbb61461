import { useMemo } from 'react';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { StateMark } from '../../../kit/controls/smallControls';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { type Hand, useHand } from '../../../kit/form/useHand';
import { findOptionSet, getGenlockFeatureSupport } from '../../device/capabilities/genlockFeatures';
import { type DeviceSection, findDeviceSection } from '../../device/settings/deviceSetting';
import { section } from '../../device/settings/section';
import { FRAME_RATE_SCALE } from '../../device/timing/resolutions';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { Genlock } from '../../foundation/types/deviceSettings';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { formatHertz } from '../../foundation/utils/formatTiming';
import { changeSyncPhase, getPhaseLimits, type SyncPhase, toSyncPhase } from '../../screens/led/syncPhase';
import { getSyncRate } from '../../screens/led/syncRate';
import { describeGenlockStatus, useGenlockSummary } from '../home/condition/genlockSummary';
import { SYNC_FRAME_RATES } from '../uniformControl/genlockSourceOptions';
import { genlockOutSetting, genlockSetting } from './genlockSetting';
import { SyncSourceRow } from './SyncSourceRow';

type GenlockThing = DeviceSection<DeviceStoreKey.genlockInfo>;

const showTypeOf = ({ sn, genlock }: GenlockThing) => {
  const modelId = findDeviceSection(sn, DeviceStoreKey.baseInfo)?.modelId;
  const set = findOptionSet(modelId);
  return set?.showGenConfig.find(({ type }) => type === genlock.type)?.showType;
};

const toHertz = (rate: number) => formatHertz(rate / FRAME_RATE_SCALE);

const rateSection = section({
  titleId: 'device-info-genlock-title',
  setting: genlockSetting,
  fields: [
    {
      kind: 'select',
      path: 'frame',
      labelId: 'device-info-genlock-label_frameRate',
      isOffered: (_, thing) => showTypeOf(thing) === 'select',
      options: () => SYNC_FRAME_RATES.map((value) => ({ value, labelId: toHertz(value) as MessageId })),
    },
  ],
});

const outputSection = section({
  titleId: 'device-info-genlock-panelForm-genlockOut',
  setting: genlockOutSetting,
  fields: [{ kind: 'switch', path: '', labelId: 'device-info-genlock-panelForm-genlockOut' }],
});

/**
 * The section that says how a device keeps step with others. Draws nothing for one that does so screen by screen only.
 */
export function GenlockSection({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const summary = useGenlockSummary(sn);
  const info = useDeviceSection(sn, DeviceStoreKey.genlockInfo);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const modelId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.modelId);
  const things = useMemo(() => (info ? [{ ...info, sn }] : []), [info, sn]);
  const hand = useHand(genlockSetting, things);
  const offers = getGenlockFeatureSupport(description);
  const set = findOptionSet(modelId);
  const [thing] = things;
  if (!summary || !thing) return null;

  const { genlock } = thing;
  const obstacle = genlockSetting.findObstacle(thing) as MessageId | undefined;
  const status = describeGenlockStatus(genlock.type, summary.genlockStatus);
  const rate = getSyncRate(genlock, info, sn);

  return (
    <FoldingSection titleId="device-info-genlock-title">
      <SyncSourceRow sn={sn} />
      <SectionRows section={rateSection} things={things} />
      {set?.isShowPhase && <PhaseRows thing={thing} hand={hand} isDisabled={obstacle !== undefined} />}
      <div className="fenn-field-row" data-field="sync-state">
        <span className="fenn-field-label">{formatMessage({ id: 'device-inspection-status' })}</span>
        <StateMark tone={status.tone}>
          {formatMessage({ id: status.textId })}
          {rate > 0 && ` · ${toHertz(rate)}`}
        </StateMark>
      </div>
      {offers.genlockOut && <SectionRows section={outputSection} things={things} />}
    </FoldingSection>
  );
}

interface PhaseRowsProps {
  thing: GenlockThing;
  hand: Hand<GenlockThing, Genlock>;
  isDisabled: boolean;
}

/**
 * The fields for how much later than its beat the device begins a picture, in lines and pixels of one of its screens.
 */
function PhaseRows({ thing: { sn, genlock }, hand, isDisabled }: PhaseRowsProps) {
  const formatMessage = useFormatMessage();
  const timing = useDeviceValue(sn, DeviceStoreKey.screenList, (screens) => screens?.[0]?.timing);
  if (!timing) return null;
  const limits = getPhaseLimits([timing]);
  const phase = toSyncPhase(genlock.phase, genlock.type);
  const change = (next: Partial<SyncPhase>) =>
    void hand.set((current) => ({
      ...current,
      phase: changeSyncPhase(toSyncPhase(current.phase, current.type), next, limits),
    }));
  const rows = [
    // A step past either end of the line goes on at the other.
    ['pixel', 'device-info-genlock-label_px', limits.pixel.min - 1, limits.pixel.max + 1],
    ['lineCount', 'device-info-genlock-label_row', 0, limits.lineCount.max],
  ] as const;
  return rows.map(([field, labelId, min, max]) => {
    const label = `${formatMessage({ id: 'device-info-genlock-label_phase' })}${colon()}${formatMessage({ id: labelId })}`;
    return (
      <div key={field} className="fenn-field-row" data-field={field}>
        <span className="fenn-field-label">{label}</span>
        <KitInputNumber
          aria-label={label}
          min={min}
          max={max}
          value={phase[field]}
          disabled={isDisabled}
          onComplete={(next) => {
            if (Number(next) !== phase[field]) change({ [field]: Number(next) });
          }}
        />
      </div>
    );
  });
}

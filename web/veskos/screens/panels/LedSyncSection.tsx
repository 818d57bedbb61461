import { useMemo } from 'react';
import { isEqual } from '../../../common/isEqual';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Field } from '../../../kit/form/section';
import { type Draft, type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { listGenlockOptions } from '../../device/capabilities/genlockFeatures';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { isOnAny, listPresentShares } from '../../device/screenRules/commonState';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { findSyncObstacle, setScreenSync } from '../led/setScreenSync';
import { changeSyncPhase, getPhaseLimits, PhaseOffsetType, type SyncPhase, toSyncPhase } from '../led/syncPhase';

type PhaseField = Field<Draft<SyncPhase>, SyncPhase, MessageId>;

/** The names of sources that a device may follow although its model does not offer them here. */
const SOURCE_NAMES = {
  [GenlockSourceKind.off]: 'device-info-genlock-option_close',
  [GenlockSourceKind.internalFrame]: 'device-info-genlock-option_frameRate',
  [GenlockSourceKind.internalSync]: 'device-info-genlock-option_frameRate',
  [GenlockSourceKind.genlock]: 'device-info-genlock-option_sourceGenlock',
  [GenlockSourceKind.interface]: 'interfaceInput',
} as const satisfies Record<GenlockSourceKind, MessageId>;

const OFFSETS = [
  { value: PhaseOffsetType.absolute, labelId: 'led-sync-phase-absolute' },
  { value: PhaseOffsetType.relative, labelId: 'led-sync-phase-relative' },
] as const;

/** The beat that an LED screen keeps step with, and how much later its picture begins. */
export function LedSyncSection({ screen }: { screen: ScreenRecord }) {
  const [sections] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.genlockInfo);
  const phases = sections.flatMap(({ data }) => (data ? toSyncPhase(data.genlock.phase, data.genlock.type) : []));
  const [stored] = phases;
  const isMixed = phases.some((phase) => !isEqual(phase, stored));
  return stored ? <SyncForm screen={screen} stored={stored} isMixed={isMixed} /> : null;
}

interface SyncFormProps {
  screen: ScreenRecord;
  stored: SyncPhase;
  /** Whether the devices are out of step, so that the phase can be applied without a change. */
  isMixed: boolean;
}

const left = keepDrafts<SyncPhase>();

function SyncForm({ screen, stored, isMixed }: SyncFormProps) {
  const formatMessage = useFormatMessage();
  const { sn, guid } = screen;
  const type = stored.syncLockType;
  const limits = useMemo(() => getPhaseLimits(listPresentShares(screen).map(({ timing }) => timing)), [screen]);
  const lowDelayEnable = isOnAny(screen, (share) => share.lowDelayEnable);
  const modelId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.modelId);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  // The state of any device may stand in the way of a change.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.baseInfo);
  const draft = useDraft(stored, guid, {
    apply: (phase) => setScreenSync(screen.snList, phase),
    // An offset stays as it was typed, but not when somebody else sets another beat, for which it was not meant.
    keepEdits: (now, edited, before) => (now.syncLockType === before.syncLockType ? edited : now),
    left,
  });

  const obstacle = findSyncObstacle(screen.snList);
  const section = useMemo((): DraftSection<SyncPhase, MessageId> => {
    const { pixel, lineCount } = limits;
    // An input is chosen by its name, on the page of the device.
    const offered = listGenlockOptions(modelId, description)
      .filter(({ val }) => val !== GenlockSourceKind.interface)
      .map(({ name, val }) => ({ value: val, labelId: name }));
    const isOffered = offered.some(({ value }) => value === type);
    const sources = isOffered ? offered : [...offered, { value: type, labelId: SOURCE_NAMES[type] }];
    // A step past either end of the line goes on at the other.
    const toOffset = (path: 'pixel' | 'lineCount', labelId: MessageId, min: number, max: number): PhaseField => ({
      kind: 'number',
      path,
      labelId,
      findObstacle: () => obstacle,
      range: () => ({ min, max, step: 1 }),
      complete: (next, { value }) => changeSyncPhase(value, { [path]: next[path] }, limits),
    });
    return {
      titleId: 'device-info-genlock-title',
      fields: [
        {
          kind: 'select',
          path: 'syncLockType',
          labelId: 'device-info-genlock-label_source',
          options: () => sources,
          findObstacle: () => obstacle ?? (lowDelayEnable ? 'led-screen-sync-disabled-tip' : undefined),
          complete: ({ syncLockType }, { value }) => changeSyncPhase(value, { syncLockType }, limits),
        },
        {
          kind: 'select',
          path: 'phaseOffsetType',
          labelId: 'device-info-genlock-label_phase',
          options: () => OFFSETS,
          findObstacle: () => obstacle,
        },
        toOffset('pixel', 'device-info-genlock-label_px', pixel.min - 1, pixel.max + 1),
        toOffset('lineCount', 'device-info-genlock-label_row', 0, lineCount.max),
      ],
    };
  }, [limits, lowDelayEnable, obstacle, modelId, description, type]);

  return (
    <SettingSection section={draft.toSection(section)} things={draft.things}>
      {isMixed && <p className="quiet">{formatMessage({ id: 'multiple-values' })}</p>}
      <KitButton
        type="primary"
        disabled={!(draft.isChanged || isMixed) || obstacle !== undefined}
        loading={draft.isApplying}
        onClick={draft.apply}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </SettingSection>
  );
}

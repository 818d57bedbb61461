import { useMemo } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Field } from '../../../kit/form/section';
import { type Draft, type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { putScreenGenlock } from '../../api/endpoints/screenOutput';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { changeSyncPhase, getPhaseLimits, PhaseOffsetType, type SyncPhase, toSyncPhase } from '../led/syncPhase';

type PhaseField = Field<Draft<SyncPhase>, SyncPhase, MessageId>;

const SOURCES = [
  { value: GenlockSourceKind.off, labelId: 'device-info-genlock-option_close' },
  { value: GenlockSourceKind.internalFrame, labelId: 'device-info-genlock-option_frameRate' },
  { value: GenlockSourceKind.genlock, labelId: 'device-info-genlock-option_sourceGenlock' },
] as const;

const OFFSETS = [
  { value: PhaseOffsetType.absolute, labelId: 'led-sync-phase-absolute' },
  { value: PhaseOffsetType.relative, labelId: 'led-sync-phase-relative' },
] as const;

/** The beat that an LED screen keeps step with, and how much later its picture begins. */
export function LedSyncSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const { sn, guid, timing, lowDelayEnable } = screen;
  const genlock = useDeviceSection(sn, DeviceStoreKey.genlockInfo)?.genlock;
  // The state of any device may stand in the way of a change.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.baseInfo);
  const draft = useDraft(toSyncPhase(genlock?.phase, genlock?.type), guid, {
    async apply(phase) {
      const replies = await Promise.all(
        screen.snList.map(async (device) => {
          const reply = await putScreenGenlock({ genlock: { phase } }, { sn: device });
          if (!isSuccess(reply)) tellRefusal(device, reply);
          return isSuccess(reply);
        }),
      );
      return !replies.includes(false);
    },
  });

  const obstacle = screen.snList.map(findDeviceObstacle).find(Boolean);
  const section = useMemo((): DraftSection<SyncPhase, MessageId> => {
    const limits = getPhaseLimits(timing);
    const { pixel, lineCount } = limits;
    // A step past either end of the line goes on at the other.
    const toOffset = (path: 'pixel' | 'lineCount', labelId: MessageId, min: number, max: number): PhaseField => ({
      ...{ kind: 'number', path, labelId, findObstacle: () => obstacle, range: () => ({ min, max, step: 1 }) },
      complete: (next, { value }) => changeSyncPhase(value, { [path]: next[path] }, limits),
    });
    return {
      titleId: 'device-info-genlock-title',
      fields: [
        {
          ...{ kind: 'select', path: 'syncLockType', labelId: 'device-info-genlock-label_source' },
          options: () => SOURCES,
          findObstacle: () => obstacle ?? (lowDelayEnable ? 'led-screen-sync-disabled-tip' : undefined),
          complete: ({ syncLockType }, { value }) => changeSyncPhase(value, { syncLockType }, limits),
        },
        {
          ...{ kind: 'select', path: 'phaseOffsetType', labelId: 'device-info-genlock-label_phase' },
          ...{ options: () => OFFSETS, findObstacle: () => obstacle },
        },
        toOffset('pixel', 'device-info-genlock-label_px', pixel.min - 1, pixel.max + 1),
        toOffset('lineCount', 'device-info-genlock-label_row', 0, lineCount.max),
      ],
    };
  }, [timing, lowDelayEnable, obstacle]);

  return (
    <SettingSection section={draft.toSection(section)} things={draft.things}>
      <KitButton
        type="primary"
        disabled={!draft.isChanged || obstacle !== undefined}
        loading={draft.isApplying}
        onClick={draft.apply}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </SettingSection>
  );
}

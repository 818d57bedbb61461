import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { LightSensor, MultiCard, PlanAttributes, SchedulePlan } from '../../foundation/types/schedule';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useCurrentScreenCabinets } from '../../screens/led/useCurrentScreenCabinets';
import { getBrightnessToolbarState } from '../../screens/settings/screenBrightness';
import { type PlanTarget, toTargetKey } from './editor/planDraft';

type Owned<Record> = Record & { sn: string };

/** An LED wall with its plans, and with the sensors and relays that these may use. */
export interface WallSchedule {
  guid: string;
  name: string;
  plans: readonly SchedulePlan[];
  sensors: readonly Owned<LightSensor>[];
  cards: readonly Owned<MultiCard>[];
  relays: readonly Owned<PlanAttributes['relay'] & { screenId: number }>[];
  /** The main device keeps the plans for the whole wall. */
  whole: PlanTarget;
  subScreens: readonly PlanTarget[];
  channels: readonly PlanTarget[];
  isHdr: boolean;
  calibrationBrightnessValue: number;
  /** Why nothing can be changed now. */
  obstacle: string | undefined;
  /** Opens the editor for a new plan of this channel. */
  plan(card: Owned<MultiCard>, index: number): void;
  edit(plan: SchedulePlan): void;
}

export function useWallSchedule(screen: ScreenRecord, tasks: Pick<WallSchedule, 'plan' | 'edit'>): WallSchedule {
  const { guid, name, snList, deviceList, dynamicRange, screenStatus } = screen;
  const [planLists] = useDeviceStoresByKey(snList, Key.planList);
  const [sensorLists] = useDeviceStoresByKey(snList, Key.lightSensorList);
  const [cardLists] = useDeviceStoresByKey(snList, Key.multiCardList);
  const [attributes] = useDeviceStoresByKey(snList, Key.commonPlanAttr);
  const ledShares = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const { currentLedAllCabinetList } = useCurrentScreenCabinets(screen);
  const { peakNit } = getBrightnessToolbarState(currentLedAllCabinetList, screen);

  const parts = useMemo(() => {
    const ids = new Map(deviceList.map(({ sn, screenInfo }) => [sn, screenInfo.screenId]));
    const owned = <Entry extends { screenId: number }>(lists: readonly { sn: string; data?: readonly Entry[] }[]) =>
      lists.flatMap(({ sn, data = [] }) =>
        data.filter(({ screenId }) => ids.get(sn) === screenId).map((entry) => ({ ...entry, sn })),
      );
    const cards = owned(cardLists);
    const screenIdOf = (sn: string) => ids.get(sn) ?? screen.screenId;
    return {
      plans: owned(planLists),
      cards,
      sensors: sensorLists.flatMap(({ sn, data = [] }) =>
        data
          .filter(({ multiCardId }) => cards.some((card) => card.sn === sn && card.multiCardId === multiCardId))
          .map((sensor) => ({ ...sensor, sn })),
      ),
      relays: attributes.flatMap(({ sn, data }) =>
        Object.entries(data ?? {}).map(([screenId, { relay }]) => ({ ...relay, sn, screenId: Number(screenId) })),
      ),
      whole: { key: '', label: name, sn: screen.sn, screenId: screenIdOf(screen.sn) },
      subScreens: ledShares
        .filter((share) => share.guid === guid)
        .flatMap(({ sn, screenId, subScreenList }) =>
          subScreenList.map(({ id, general }) => ({
            key: `${sn} ${id}`,
            label: general.name,
            sn,
            screenId,
            subScreenId: id,
          })),
        ),
      channels: cards.flatMap(({ sn, screenId, multiCardId, channels }) =>
        channels.map(({ index }) => ({
          key: toTargetKey({
            sn,
            relayStrategy: { multiCardId, channelIndex: index, controlMode: 0, timeConfigs: [] },
          }),
          label: formatMessage({ id: 'relay-channel' }, { channelIndex: index + 1 }),
          sn,
          screenId,
          multiCardId,
          channelIndex: index,
        })),
      ),
    };
  }, [guid, name, screen.sn, screen.screenId, deviceList, planLists, sensorLists, cardLists, attributes, ledShares]);

  // The states of the devices are among what the screen's own record is made from.
  const obstacleId = screenStatus.length >= 0 ? snList.map(findDeviceObstacle).find(Boolean) : undefined;
  return {
    ...parts,
    guid,
    name,
    isHdr: dynamicRange?.actual === DynamicRangeMode.HDR10,
    calibrationBrightnessValue: peakNit,
    obstacle: obstacleId && formatMessage({ id: obstacleId }),
    ...tasks,
  };
}

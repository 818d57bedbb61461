import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { isOnAny } from '../../device/screenRules/commonState';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { LightSensor, MultiCard, PlanAttributes, SchedulePlan } from '../../foundation/types/schedule';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useCurrentScreenCabinets } from '../../screens/led/useCurrentScreenCabinets';
import { getBrightnessToolbarState } from '../../screens/settings/screenBrightness';
import { type PlanTarget, toTargetKey } from './editor/planDraft';

type Owned<Record> = Record & { sn: string };

/** An LED wall with its plans, and with the sensors and relays that these may use. */
export interface WallSchedule {
  guid: string;
  name: string;
  plans: readonly SchedulePlan[];
  /** The light sensors, each with the name of its place: its channel, and its card where there are several. */
  sensors: readonly (Owned<LightSensor> & { place: string })[];
  /** The cards of the wall. One has a name only where there are several. */
  cards: readonly (Owned<MultiCard> & { name: string })[];
  relays: readonly Owned<PlanAttributes['relay'] & { screenId: number }>[];
  /** The wall as a whole, for which the main device keeps the plans. */
  whole: PlanTarget;
  subScreens: readonly PlanTarget[];
  channels: readonly Required<Omit<PlanTarget, 'subScreenId'>>[];
  isHdr: boolean;
  /** Gives the text for a list that is empty, perhaps only because no device has been read. */
  describeEmpty: ReturnType<typeof useEmptyText>;
  calibrationBrightnessValue: number;
  /** Why nothing can be changed now. */
  obstacle: string | undefined;
  /** The time by the clock of the main device, in the UTC fields. */
  now: Date;
  /** Opens the editor for a new plan of this channel. */
  plan(card: Owned<MultiCard>, index: number): void;
  edit(plan: SchedulePlan): void;
  /** Names the sub-screen or the card that a plan is about. */
  namePart(plan: SchedulePlan): string | undefined;
}

export function useWallSchedule(
  screen: ScreenRecord,
  tasks: Pick<WallSchedule, 'now' | 'plan' | 'edit'>,
): WallSchedule {
  const { guid, name, snList, deviceList } = screen;
  const formatMessage = useFormatMessage();
  const [planLists] = useDeviceStoresByKey(snList, Key.planList);
  const [sensorLists] = useDeviceStoresByKey(snList, Key.lightSensorList);
  const [cardLists] = useDeviceStoresByKey(snList, Key.multiCardList);
  const [attributes] = useDeviceStoresByKey(snList, Key.commonPlanAttr);
  const describeEmpty = useEmptyText(snList);
  const ledShares = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const { currentLedAllCabinetList } = useCurrentScreenCabinets(screen);
  const { peakNit } = getBrightnessToolbarState(currentLedAllCabinetList, screen);

  const parts = useMemo(() => {
    const ids = new Map(deviceList.map(({ sn, screenInfo }) => [sn, screenInfo.screenId]));
    const owned = <Entry extends { screenId: number }>(lists: readonly { sn: string; data?: readonly Entry[] }[]) =>
      lists.flatMap(({ sn, data = [] }) =>
        data.filter(({ screenId }) => ids.get(sn) === screenId).map((entry) => ({ ...entry, sn })),
      );
    const cards = owned(cardLists).map((card, at, { length }) => ({
      ...card,
      name: length > 1 ? formatMessage({ id: 'plan-relay-card' }, { number: at + 1 }) : '',
    }));
    const withCard = (text: string, card: { name: string }) => (card.name ? `${text} (${card.name})` : text);
    const screenIdOf = (sn: string) => ids.get(sn) ?? screen.screenId;
    return {
      plans: owned(planLists),
      cards,
      sensors: sensorLists.flatMap(({ sn, data = [] }) =>
        data.flatMap((sensor) => {
          const card = cards.find((one) => one.sn === sn && one.multiCardId === sensor.multiCardId);
          return card ? [{ ...sensor, sn, place: withCard(String(sensor.channel + 1), card) }] : [];
        }),
      ),
      relays: attributes.flatMap(({ sn, data }) =>
        Object.entries(data ?? {}).map(([screenId, { relay }]) => ({ ...relay, sn, screenId: Number(screenId) })),
      ),
      whole: { key: '', label: name, sn: screen.sn, screenId: screenIdOf(screen.sn) },
      subScreens: ledShares
        .filter((share) => share.guid === guid)
        .flatMap(({ sn, screenId, subScreenList }) =>
          subScreenList.map(({ id, general }) => ({
            key: toTargetKey({ sn, brightnessStrategy: { subScreenId: id } }),
            label: general.name,
            sn,
            screenId,
            subScreenId: id,
          })),
        ),
      channels: cards.flatMap((card) =>
        card.channels.map(({ index: channelIndex }) => {
          const { sn, screenId, multiCardId } = card;
          const key = toTargetKey({ sn, relayStrategy: { multiCardId, channelIndex } });
          const label = withCard(formatMessage({ id: 'relay-channel' }, { channelIndex: channelIndex + 1 }), card);
          return { key, label, sn, screenId, multiCardId, channelIndex };
        }),
      ),
    };
  }, [
    guid,
    name,
    screen.sn,
    screen.screenId,
    deviceList,
    planLists,
    sensorLists,
    cardLists,
    attributes,
    ledShares,
    formatMessage,
  ]);

  // The obstacle is found with each drawing. A device that gets another state also gives the screen a new record, so
  // the page is drawn again. The connection has to be followed by itself.
  useAtomValue(serviceConnectionAtom);
  const obstacleId = findDeviceObstacle('setting', ...snList);
  return {
    ...parts,
    guid,
    name,
    describeEmpty,
    isHdr: isOnAny(screen, ({ dynamicRange }) => dynamicRange?.actual === DynamicRangeMode.HDR10),
    calibrationBrightnessValue: peakNit,
    obstacle: obstacleId && formatMessage({ id: obstacleId }),
    namePart: (plan) =>
      parts.subScreens.find(({ key }) => key === toTargetKey(plan))?.label ??
      parts.cards.find(({ sn, multiCardId }) => sn === plan.sn && multiCardId === plan.relayStrategy?.multiCardId)
        ?.name,
    ...tasks,
  };
}

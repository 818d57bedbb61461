import { repeatChange } from '../../../api/changes/repeatChange';
import { putLightSensor, putRelay } from '../../../api/endpoints/schedule';
import { deviceManager } from '../../../device/core/DeviceManager';
import { valueSetting } from '../../../device/settings/valueSetting';
import { RelayChannelAction, RelayMode } from '../../../foundation/enums/schedule';
import { OnOff } from '../../../foundation/enums/screen';
import { DeviceStoreKey as Key } from '../../../foundation/stores/deviceStoreKey';
import type { BrightnessTable, MultiCard, PlanAttributes } from '../../../foundation/types/schedule';

const readSensor = (sn: string, id: number) =>
  deviceManager.getDeviceStoreByKey(sn, Key.lightSensorList)?.find((sensor) => sensor.id === id);

/** Changes the brightness table of a light sensor, by the id of the sensor. */
export const changeBrightnessTable = valueSetting<BrightnessTable>({
  source: Key.lightSensorList,
  read: ({ sn, id }) => readSensor(sn, id)?.table,
  draw(edits) {
    for (const { sn, id, value } of edits) {
      deviceManager.changeDeviceSection(sn, Key.lightSensorList, (list) =>
        list?.map((sensor) => (sensor.id === id ? { ...sensor, table: value } : sensor)),
      );
    }
  },
  send: (edits, { sn }) =>
    putLightSensor(
      sn,
      edits.map(({ id, value }) => ({ id, table: value })),
    ),
});

/** Changes how long a relay waits before it follows its plan, by the id of the screen. */
export const changeStartDelay = valueSetting<number>({
  source: Key.commonPlanAttr,
  read: ({ sn, id }) => deviceManager.getDeviceStoreByKey(sn, Key.commonPlanAttr)?.[id]?.relay.startDelay,
  draw(edits) {
    for (const { sn, id, value } of edits) changeRelay(sn, id, { startDelay: value });
  },
  send: (edits, { sn }) =>
    putRelay(
      sn,
      edits.map(({ id, value }) => ({ screenId: id, startDelayTime: value })),
    ),
});

function changeRelay(sn: string, screenId: number, part: Partial<PlanAttributes['relay']>): void {
  deviceManager.changeDeviceSection(sn, Key.commonPlanAttr, (old) => {
    const attributes = old?.[screenId];
    return attributes ? { ...old, [screenId]: { ...attributes, relay: { ...attributes.relay, ...part } } } : old;
  });
}

/** Switches channels. The wall loses or gets its power, so they are shown only as the device reports them. */
export const switchChannels = (
  sn: string,
  { screenId, multiCardId }: MultiCard,
  indexes: readonly number[],
  state: OnOff,
) => {
  const action = state === OnOff.on ? RelayChannelAction.on : RelayChannelAction.off;
  const channels = indexes.map((index) => ({ multiCardId, index, action }));
  return repeatChange(() => putRelay(sn, [{ screenId, channels }]));
};

const setRelayMode = (sn: string, screenId: number, mode: RelayMode) =>
  repeatChange(() => putRelay(sn, [{ screenId, mode }]));

export const stopRelays = (sn: string, screenId: number) => setRelayMode(sn, screenId, RelayMode.stopped);
export const restoreRelays = (sn: string, screenId: number) => setRelayMode(sn, screenId, RelayMode.planned);

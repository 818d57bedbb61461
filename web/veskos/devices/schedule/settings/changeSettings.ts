import { putLightSensor, putRelay } from '../../../api/endpoints/schedule';
import { ownedBy } from '../../../api/stores/owners';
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
      edits.map(({ id, value }) => ({ sn, id, table: value })),
      { sn },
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
      edits.map(({ id, value }) => ({ sn, screenId: id, startDelayTime: value })),
      { sn },
    ),
});

function changeRelay(sn: string, screenId: number, part: Partial<PlanAttributes['relay']>): void {
  deviceManager.changeDeviceSection(sn, Key.commonPlanAttr, (old) => {
    const attributes = old?.[screenId];
    return attributes ? { ...old, [screenId]: { ...attributes, relay: { ...attributes.relay, ...part } } } : old;
  });
}

type Power = { mode: RelayMode } | { action: RelayChannelAction };

/** What the operator has asked for last, by serial number and place. The page shows only what the device reports. */
const askedPower = ownedBy('device', new Map<string, Power>());

/**
 * Changes the power of a wall: of all its relays, by the id of the screen, or of one channel, by the ids of its screen and
 * card and by its number. They share one way to the device, so that no channel comes on after an emergency stop.
 */
const changePower = valueSetting<Power, string>({
  source: Key.commonPlanAttr,
  read: ({ sn, id }) => askedPower.get(`${sn} ${id}`) ?? { action: RelayChannelAction.keep },
  draw(edits) {
    for (const { sn, id, value } of edits) askedPower.set(`${sn} ${id}`, value);
  },
  takesOff: (power) => ('mode' in power ? power.mode === RelayMode.stopped : power.action === RelayChannelAction.off),
  send(edits, { sn }) {
    const places = edits.map(({ id, value }) => {
      const [screenId = 0, multiCardId = 0, index = 0] = id.split(' ').map(Number);
      return { screenId, multiCardId, index, value };
    });
    const screens = [...new Set(places.map(({ screenId }) => screenId))].map((screenId) => {
      const own = places.filter((place) => place.screenId === screenId);
      const channels = own.flatMap(({ multiCardId, index, value }) =>
        'action' in value ? { multiCardId, index, action: value.action } : [],
      );
      const mode = own.flatMap(({ value }) => ('mode' in value ? value.mode : []))[0];
      return { sn, screenId, ...(mode !== undefined && { mode }), ...(channels.length > 0 && { channels }) };
    });
    return putRelay(screens, { sn });
  },
});

/** The channels whose switching has not been answered yet. */
const switching = ownedBy('device', new Set<string>());

/** Switches channels. The wall loses or gets its power, so they are shown only as the device reports them. */
export const switchChannels = (
  sn: string,
  { screenId, multiCardId }: MultiCard,
  indexes: readonly number[],
  state: OnOff,
) => {
  const action = state === OnOff.on ? RelayChannelAction.on : RelayChannelAction.off;
  const ids = indexes.map((index) => `${screenId} ${multiCardId} ${index}`);
  for (const id of ids) switching.add(`${sn} ${id}`);
  return changePower(
    ids.map((id) => ({ sn, id })),
    () => ({ action }),
  ).finally(() => {
    for (const id of ids) switching.delete(`${sn} ${id}`);
  });
};

/** Takes the power from a wall at once. A channel that is just being switched on may come on later, so it is named too. */
export function stopRelays(sn: string, screenId: number) {
  const own = `${sn} ${screenId} `;
  const channels = [...switching].filter((name) => name.startsWith(own)).map((name) => name.slice(sn.length + 1));
  return changePower(
    [`${screenId}`, ...channels].map((id) => ({ sn, id })),
    (_, { id }) => (channels.includes(id) ? { action: RelayChannelAction.off } : { mode: RelayMode.stopped }),
  );
}

export const restoreRelays = (sn: string, screenId: number) =>
  changePower([{ sn, id: `${screenId}` }], () => ({ mode: RelayMode.planned }));

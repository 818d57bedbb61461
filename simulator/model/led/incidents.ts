import * as v from 'valibot';
import { id } from '../../../web/veskos/api/contract/fields';
import { LinkState } from '../../../web/veskos/foundation/enums/interface';
import { AlarmKind, AlarmLevel } from '../../../web/veskos/foundation/enums/monitoring';
import { incident } from '../incident';
import { measure, raise } from './alarms';
import { getCabinet, getNetPort, listActivePairs } from './lookups';

export const LED_INCIDENTS = {
  /** A cabinet gets too hot, loses voltage or receives damaged data, or recovers. */
  cabinet: incident(
    v.object({
      cabinetID: id,
      temperature: v.optional(v.number()),
      voltage: v.optional(v.number()),
      errorBits: v.optional(id),
    }),
    (step, device, { cabinetID, temperature, voltage, errorBits }) => {
      const cabinet = getCabinet(device, cabinetID);
      if (temperature !== undefined) measure(step, device, cabinet, AlarmKind.temperature, temperature);
      if (voltage !== undefined) measure(step, device, cabinet, AlarmKind.voltage, voltage);
      if (errorBits !== undefined) measure(step, device, cabinet, AlarmKind.bitError, errorBits);
    },
  ),

  /** The cable of a port is pulled, or plugged in again. */
  cable: incident(v.object({ netportID: id, isLinked: v.boolean() }), (step, device, { netportID, isLinked }) => {
    getNetPort(device, netportID).linkState = isLinked ? LinkState.normalLink : LinkState.noLink;
    const level = isLinked ? AlarmLevel.normal : AlarmLevel.error;
    raise(step, device, { kind: AlarmKind.link, level, value: 0, netportID });
    const standby = listActivePairs(device).find(({ masterNetportId }) => masterNetportId === netportID);
    if (standby && getNetPort(device, standby.backupNetportId).linkState === LinkState.normalLink) {
      const takeover = isLinked ? AlarmLevel.normal : AlarmLevel.warning;
      raise(step, device, { kind: AlarmKind.backup, level: takeover, value: 0, netportID });
    }
  }),

  /**
   * It gets darker, hotter or damper at the wall, or its light sensors fail. The temperature is that of all cabinets.
   */
  surroundings: incident(
    v.object({
      lux: v.optional(id),
      isSensorFailed: v.optional(v.boolean()),
      temperature: v.optional(v.number()),
      humidity: v.optional(v.number()),
    }),
    (step, device, { lux, isSensorFailed, temperature, humidity }) => {
      for (const sensor of device.lightSensorList) {
        if (lux !== undefined) sensor.lux = lux;
        if (isSensorFailed !== undefined) sensor.isFailed = isSensorFailed;
      }
      if (humidity !== undefined) for (const card of device.multiCardList) card.humidity = humidity;
      if (temperature === undefined) return;
      for (const cabinet of device.cabinetList) measure(step, device, cabinet, AlarmKind.temperature, temperature);
    },
  ),

  /** Dust gathers at the air intake and fans, or is gone. The device says so only when it is asked. */
  dust: incident(v.object({ isThere: v.boolean() }), (_, device, { isThere }) => {
    device.isNeedClearGray = isThere;
  }),

  /** These cabinets do not take an update, until the next such incident. */
  failingUpdates: incident(v.object({ cabinetIDs: v.array(id) }), (_, device, { cabinetIDs }) => {
    device.failingUpdateIds = cabinetIDs.map((one) => getCabinet(device, one).cabinetID);
  }),
};

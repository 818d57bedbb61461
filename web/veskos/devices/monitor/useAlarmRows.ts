/*
 * Turns the alarms of several devices into sorted lines of text for a log. Each record is first
 * checked against the time range, shifted for the clock of its device, and then gets its message,
 * its measured value and its place. The clock and the place are looked up by serial number while
 * the rows are built, so the hook also listens to the stores behind them.
 */
import { useMemo } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceClockDiff } from '../../foundation/stores/readDeviceSections';
import type { AlarmRecord, MonitorAlarm } from '../../foundation/types/monitoring';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { formatMeasure, getAlarmTextId } from './describeAlarm';
import { isWithin, recordPlaceLabel, type TimeRange } from './monitoringRules';

export interface AlarmRow {
  sn: string;
  record: AlarmRecord;
  text: string;
  place: string;
}

/** The lines of the log, the newest first. The alarms may come before the cabinets and ports that they are about. */
export function useAlarmRows(alarms: readonly MonitorAlarm[], rangeTime: TimeRange): readonly AlarmRow[] {
  const formatMessage = useFormatMessage();
  const snList = alarms.map(({ sn }) => sn);
  const [cabinets] = useDeviceStoresByKey(snList, DeviceStoreKey.cabinetList);
  const [ports] = useDeviceStoresByKey(snList, DeviceStoreKey.netPortList);
  const [clocks] = useDeviceStoresByKey(snList, DeviceStoreKey.clockDiff);
  // The callback never names cabinets, ports or clocks, yet they must stay in the dependencies:
  // without them a row would keep the place or the time limit from before the store changed.
  // Callers should pass the same alarms and rangeTime objects while nothing changes, or the rows
  // are built anew on each render.
  return useMemo(
    () =>
      alarms
        .flatMap(({ sn, monitorAlarmInfo }) => {
          // Where the clock of a device is behind, its newest records seem to be old.
          const start = rangeTime.start + Math.min(readDeviceClockDiff(sn), 0);
          // Only the start is moved, by a negative difference; a clock that is ahead leaves the
          // range as it is.
          return monitorAlarmInfo.records
            .filter((record) => isWithin(record, { ...rangeTime, start }))
            .map((record) => ({
              sn,
              record,
              text: [formatMessage({ id: getAlarmTextId(record) }), formatMeasure(record.kind, record.value)]
                .filter(Boolean)
                .join(' '),
              place: recordPlaceLabel(record, sn),
            }));
        })
        .sort((a, b) => b.record.time - a.record.time || b.record.id - a.record.id),
    [alarms, rangeTime, cabinets, ports, clocks, formatMessage],
  );
}

import { useCallback, useEffect, useState } from 'react';
import { newestOnly } from '../../../common/newestOnly';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getMonitorAlarm } from '../../api/endpoints/monitoring';
import { listenToReports, type SignedReport } from '../../device/reports/reportBus';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { MonitorAlarm } from '../../foundation/types/monitoring';
import { mergeMonitorAlarms } from './monitoringRules';

/** How often the alarms are read again, as reports can get lost with the connection. */
const REREAD_MS = 30_000;

const NONE: readonly MonitorAlarm[] = [];
/**
 * The range of all time. Only the log leaves out what is too old. The marks on the wall count, whatever the clock of their
 * device says.
 */
const EVER = { start: 0 };

/** Gives the alarms of all devices with cabinets, kept up to date by their reports. */
export function useMonitorAlarms() {
  const [alarms, setAlarms] = useState(NONE);
  const [failure, setFailure] = useState<Failure>();
  const [isLoaded, setLoaded] = useState(false);
  const [readings] = useState(newestOnly);

  const load = useCallback(async () => {
    const isNewest = readings.begin();
    const reported: MonitorAlarm[] = [];
    const stop = followAlarms((entries) => void reported.push(...entries));
    const reply = await getMonitorAlarm();
    stop();
    // A slow answer from before a switch was set would show the old setting again.
    if (!isNewest()) return;
    setFailure(isSuccess(reply) ? undefined : reply);
    if (!isSuccess(reply)) return;
    // The reply is merged with what was reported meanwhile, which may be newer.
    setAlarms(mergeMonitorAlarms(reported, { monitorAlarmList: reply.data ?? [], rangeTime: EVER }));
    setLoaded(true);
  }, []);

  useEffect(() => {
    void load();
    const timer = setInterval(load, REREAD_MS);
    return () => clearInterval(timer);
  }, [load]);
  useEffect(
    () =>
      followAlarms((entries) =>
        setAlarms((monitorAlarmList) => mergeMonitorAlarms(entries, { monitorAlarmList, rangeTime: EVER })),
      ),
    [],
  );
  return { alarms, failure, isLoaded, load };
}

const followAlarms = (take: (entries: readonly MonitorAlarm[]) => void) =>
  listenToReports({
    [DeviceReportTag.cabinetAlarmTag]: ({ protocolData }: SignedReport<readonly MonitorAlarm[]>) => {
      if (Array.isArray(protocolData)) take(protocolData.filter((entry) => entry?.monitorAlarmInfo?.records));
    },
  });

import { useCallback, useEffect, useState } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { confirmChange } from '../../../api/changes/confirmChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import { getMediaMediaState, putMediaMediaOnOff } from '../../../api/endpoints/videoStation';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { followLatestReport, readLatestReport } from '../../../device/reports/latestReports';
import { KvmRoamingState } from '../../../foundation/enums/peripherals';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { formatMessage } from '../../../foundation/messages/lookup';

/** Says whether the mouse roams among the computers, as the service has told it. */
export function useKvmState() {
  const [kvmOffState, setState] = useState(KvmRoamingState.DEFAULT);
  const getMediaKeyState = useCallback(async () => {
    const before = readLatestReport(DeviceReportTag.mediaStateTag);
    const reply = await getMediaMediaState();
    if (!isSuccess(reply)) return reply;
    // A report that has come meanwhile is newer than this answer.
    if (readLatestReport(DeviceReportTag.mediaStateTag) === before) setState(reply.data.state);
    return undefined;
  }, []);
  useServiceReading(getMediaKeyState);
  useEffect(
    () =>
      followLatestReport<{ mediaState: KvmRoamingState }>(DeviceReportTag.mediaStateTag, ({ protocolData }) =>
        setState(protocolData.mediaState),
      ),
    [],
  );

  return { kvmOffState, getMediaKeyState, setKvmState: () => switchRoaming(kvmOffState) };
}

/** Switches roaming to its other state. */
export async function switchRoaming(before: KvmRoamingState): Promise<void> {
  const failure = await confirmChange(putMediaMediaOnOff(), getMediaMediaState, ({ state }) =>
    // Where the state before is not known, the new one says nothing.
    before === KvmRoamingState.DEFAULT ? undefined : state !== before,
  );
  if (failure) toast.error(`${formatMessage({ id: 'kvm-setting-label' })}: ${describeRefusal(failure)}`);
}

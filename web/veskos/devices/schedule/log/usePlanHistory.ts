import { useCallback, useEffect, useState } from 'react';
import { newestOnly } from '../../../../common/newestOnly';
import { repeatChange } from '../../../api/changes/repeatChange';
import { nameRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import { deletePlanHistory, getPlanHistory } from '../../../api/endpoints/schedule';
import type { PlanLogRecord } from '../../../foundation/types/schedule';

/** How often the records are read again, as no report tells of a run. */
const REREAD_MS = 15_000;

type Histories = ReadonlyMap<string, readonly PlanLogRecord[]>;

const NONE: Histories = new Map();

/** Gives what the devices have recorded of their plans, which is read again while it is shown. */
export function usePlanHistory(snList: readonly string[]) {
  const [histories, setHistories] = useState(NONE);
  const [failure, setFailure] = useState<Failure>();
  const [isLoaded, setLoaded] = useState(false);
  const snText = snList.join(' ');
  const [readings] = useState(newestOnly);

  const load = useCallback(async () => {
    const isNewest = readings.begin();
    const replies = await Promise.all(
      snText.split(' ').map(async (sn) => {
        const reply = await getPlanHistory({ sn }, { sn });
        // A slow answer from before the records were deleted would show them again.
        if (isNewest() && isSuccess(reply)) setHistories((old) => new Map([...old, [sn, reply.data.list]]));
        return reply;
      }),
    );
    if (!isNewest()) return;
    setFailure(replies.find((reply): reply is Failure => !isSuccess(reply)));
    setLoaded(true);
  }, [snText]);

  useEffect(() => {
    void load();
    const timer = setInterval(load, REREAD_MS);
    return () => clearInterval(timer);
  }, [load]);
  return { histories, failure, isLoaded, load };
}

/** Deletes the record on these devices. Gives the reasons of those that have refused. */
export async function clearHistory(snList: readonly string[]): Promise<string | undefined> {
  const failures = await Promise.all(snList.map((sn) => repeatChange(() => deletePlanHistory({ sn }, { sn }))));
  const refusals = failures.flatMap((failure, at) => (failure ? nameRefusal(snList[at] ?? '', failure) : []));
  return refusals.join('\n') || undefined;
}

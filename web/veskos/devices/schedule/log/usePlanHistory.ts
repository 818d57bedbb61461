import { useCallback, useEffect, useState } from 'react';
import { newestOnly } from '../../../../common/newestOnly';
import { repeatChange } from '../../../api/changes/repeatChange';
import { listRefusals } from '../../../api/changes/tellRefusal';
import { isSuccess, toFailure } from '../../../api/client/serviceReply';
import { deletePlanHistory, getPlanHistory } from '../../../api/endpoints/schedule';
import type { PlanLogRecord } from '../../../foundation/types/schedule';

/** How often the records are read again, as no report tells of a run. */
const REREAD_MS = 15_000;

type Histories = ReadonlyMap<string, readonly PlanLogRecord[]>;

const NONE: Histories = new Map();

/** Gives what the devices have recorded of their plans, which is read again while it is shown. */
export function usePlanHistory(snList: readonly string[]) {
  const [histories, setHistories] = useState(NONE);
  const [failure, setFailure] = useState<string>();
  const [isLoaded, setLoaded] = useState(false);
  const snText = snList.join(' ');
  const [readings] = useState(newestOnly);

  const load = useCallback(async () => {
    const isNewest = readings.begin();
    const refusals = await listRefusals(snText.split(' '), async (sn) => {
      const reply = await getPlanHistory({ sn }, { sn });
      // A slow answer from before the records were deleted would show them again.
      if (isNewest() && isSuccess(reply)) setHistories((old) => new Map([...old, [sn, reply.data.list]]));
      return toFailure(reply);
    });
    if (!isNewest()) return;
    setFailure(typeof refusals === 'string' ? refusals : undefined);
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
export const clearHistory = (snList: readonly string[]) =>
  listRefusals(snList, (sn) => repeatChange(() => deletePlanHistory({ sn }, { sn })));

import { useCallback, useEffect, useState } from 'react';
import { newestOnly } from '../../../../common/newestOnly';
import { isSuccess } from '../../../api/client/serviceReply';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import type { CorrectionSwitch } from '../../../foundation/types/cabinet';
import { readCorrectionSwitch } from './correctionActions';

/** How often the switch is read again. No report tells of one that another console has set. */
export const REREAD_MS = 30_000;

/**
 * Gives the correction switch of a screen, and the function that reads it anew. It is absent until a reading has
 * succeeded. Of several readings under way only the newest counts, as an older one may be from before a change.
 */
export function useCorrectionSwitch(guid: string) {
  const [shown, setShown] = useState<CorrectionSwitch>();
  const [readings] = useState(newestOnly);
  const read = useCallback(async () => {
    const isNewest = readings.begin();
    const reply = await readCorrectionSwitch(guid);
    if (!isSuccess(reply)) return reply;
    if (isNewest()) setShown(reply.data);
    return undefined;
  }, [guid]);
  const { failure, readAgain } = useServiceReading(read);
  useEffect(() => {
    const timer = setInterval(readAgain, REREAD_MS);
    return () => clearInterval(timer);
  }, [readAgain]);
  return { shown, failure, refresh: readAgain };
}

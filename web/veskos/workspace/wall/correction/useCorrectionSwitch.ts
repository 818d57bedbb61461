import { useCallback, useEffect, useRef, useState } from 'react';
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
  const newest = useRef(0);
  const read = useCallback(async () => {
    const reading = ++newest.current;
    const reply = await readCorrectionSwitch(guid);
    if (!isSuccess(reply)) return reply;
    if (reading === newest.current) setShown(reply.data);
    return undefined;
  }, [guid]);
  const { failure, readAgain } = useServiceReading(read);
  useEffect(() => {
    const timer = setInterval(readAgain, REREAD_MS);
    return () => clearInterval(timer);
  }, [readAgain]);
  return { shown, failure, refresh: readAgain };
}

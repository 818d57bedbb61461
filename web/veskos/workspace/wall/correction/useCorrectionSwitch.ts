import { useCallback, useEffect, useRef, useState } from 'react';
import { isSuccess } from '../../../api/client/serviceReply';
import type { CorrectionSwitch } from '../../../foundation/types/cabinet';
import { readCorrectionSwitch } from './correctionActions';

/** How often the switch is read again. No report tells of one that another console has set. */
export const REREAD_MS = 30_000;

/**
 * Gives the correction switch of a screen, and the function that reads it anew. It is absent until a reading has
 * succeeded. Of several readings under way only the newest counts, as an older one may be from before a change.
 */
export function useCorrectionSwitch(guid: string): [shown: CorrectionSwitch | undefined, refresh: () => Promise<void>] {
  const [shown, setShown] = useState<CorrectionSwitch>();
  const newest = useRef(0);
  const refresh = useCallback(async () => {
    const reading = ++newest.current;
    const reply = await readCorrectionSwitch(guid);
    if (isSuccess(reply) && reading === newest.current) setShown(reply.data);
  }, [guid]);
  useEffect(() => {
    void refresh();
    const timer = setInterval(refresh, REREAD_MS);
    return () => clearInterval(timer);
  }, [refresh]);
  return [shown, refresh];
}

import { useCallback, useEffect, useState } from 'react';
import type { Failure } from '../../api/client/serviceReply';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { useAtomValue } from '../../foundation/stores/useAtomValue';

/**
 * Reads what the service itself keeps when a view opens, and again after each lost connection: reports may have got lost
 * meanwhile. A service that has just started may refuse that, and is asked once more when it serves. `read` has to be the
 * same function at every drawing, and gives the refusal, if there was one.
 */
export function useServiceReading<Refusal = Failure>(read: () => Promise<Refusal | undefined>) {
  const { state } = useAtomValue(serviceConnectionAtom);
  const [result, setResult] = useState<{ isRead: boolean; failure?: Refusal }>({ isRead: false });
  const readAgain = useCallback(
    () => read().then((failure) => setResult(({ isRead }) => ({ isRead: isRead || !failure, failure }))),
    [read],
  );
  useEffect(() => {
    if (state !== 'lost') void readAgain();
  }, [state, readAgain]);
  return { ...result, readAgain };
}

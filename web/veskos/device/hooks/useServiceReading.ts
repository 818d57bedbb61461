import { useCallback, useEffect, useState } from 'react';
import type { Failure } from '../../api/client/serviceReply';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { useAtomValue } from '../../foundation/stores/useAtomValue';

/**
 * Reads what the service itself keeps when a view opens, and once more after each lost connection: reports may have got
 * lost meanwhile. `read` has to be the same function at every drawing, and gives the refusal, if there was one.
 */
export function useServiceReading(read: () => Promise<Failure | undefined>) {
  const isLost = useAtomValue(serviceConnectionAtom).state === 'lost';
  const [result, setResult] = useState<{ isRead: boolean; failure?: Failure }>({ isRead: false });
  const readAgain = useCallback(
    () => read().then((failure) => setResult(({ isRead }) => ({ isRead: isRead || !failure, failure }))),
    [read],
  );
  useEffect(() => {
    if (!isLost) void readAgain();
  }, [isLost, readAgain]);
  return { ...result, readAgain };
}

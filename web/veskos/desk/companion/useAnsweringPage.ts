import { useEffect, useState } from 'react';
import { pause } from '../../../common/pause';

export interface Probing {
  tries: number;
  pauseMs: number;
}

const TRY_MS = 5000;

/** Whether an address answers. Any answer counts: it comes from another origin, so it cannot be read. */
const doesAnswer = (address: string) =>
  fetch(address, { mode: 'no-cors', cache: 'no-store', signal: AbortSignal.timeout(TRY_MS) }).then(
    () => true,
    () => false,
  );

/**
 * Asks an address until it answers. A frame would show the browser's own error page instead, and nobody could tell it
 * from the wanted one.
 */
export function useAnsweringPage(address: string, { tries, pauseMs }: Probing): 'waiting' | 'answering' | 'silent' {
  const [outcome, setOutcome] = useState<{ address: string; isThere: boolean }>();
  useEffect(() => {
    let isNewest = true;
    async function probe(): Promise<void> {
      for (let attempt = 1; isNewest; attempt++) {
        const isThere = await doesAnswer(address);
        if (!isNewest) return;
        if (isThere || attempt === tries) return setOutcome({ address, isThere });
        await pause(pauseMs);
      }
    }
    void probe();
    return () => {
      isNewest = false;
    };
  }, [address, tries, pauseMs]);
  if (outcome?.address !== address) return 'waiting';
  return outcome.isThere ? 'answering' : 'silent';
}

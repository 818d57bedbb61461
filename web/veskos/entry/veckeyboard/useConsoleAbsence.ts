import { useEffect, useState } from 'react';

const ASKING_INTERVAL_MS = 2000;

/**
 * Whether the console that carries out the keys has gone since this page has seen it. It is an application by itself, and
 * only the shell sees whether it runs.
 */
export function useConsoleAbsence(): boolean {
  const [isGone, setIsGone] = useState(false);
  useEffect(() => {
    let wasThere = false;
    const timer = setInterval(async () => {
      // Without the shell, no key reaches the console either.
      const isThere = await window.desktopBridge?.isConsoleRunning().catch(() => false);
      wasThere ||= isThere === true;
      setIsGone(wasThere && !isThere);
    }, ASKING_INTERVAL_MS);
    return () => clearInterval(timer);
  }, []);
  return isGone;
}

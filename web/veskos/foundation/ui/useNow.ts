import { useEffect, useState } from 'react';

/** Gives this computer's time, for views that show a clock. */
export function useNow(tickMs: number): number {
  const [nowMs, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), tickMs);
    return () => clearInterval(timer);
  }, [tickMs]);
  return nowMs;
}

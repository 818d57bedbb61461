import { useEffect, useRef, useState } from 'react';
import { toast } from '../../kit/toast/toast';
import type { SmallDesk } from '../stores/miniPageStore';

/**
 * Why a small desk has refused something, to be shown beside the control. Whoever has gone on to another tab or desk
 * meanwhile is told in a message, which names the desk.
 */
export function useRefusal({ deviceName, sn }: Pick<SmallDesk, 'deviceName' | 'sn'>) {
  const [refusal, setRefusal] = useState<string>();
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  function tell(reason: string | undefined): void {
    setRefusal(reason);
    if (reason && !isShown.current) toast.error(`${deviceName || sn}: ${reason}`);
  }
  return [refusal, tell] as const;
}

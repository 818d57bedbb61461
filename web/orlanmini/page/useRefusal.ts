import { useEffect, useRef, useState } from 'react';
import { colon } from '../../kit/locale/colon';
import { toast } from '../../kit/toast/toast';

/**
 * Keeps why something was refused, to be shown beside its control. An operator who has gone on to another view is told
 * in a message, which begins with the subject: the name of the desk, for example.
 */
export function useRefusal(subject: string) {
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
    if (reason && !isShown.current) toast.error(`${subject}${colon()}${reason}`);
  }
  return [refusal, tell] as const;
}

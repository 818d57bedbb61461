import { useEffect, useRef, useState } from 'react';
import { createLogger } from '../../../common/logging/logger';
import { toast } from '../../../kit/toast/toast';

const logger = createLogger();

/** Hands a group over, one at a time, and keeps the reason when it was refused. */
export function useSaving(title: string) {
  const [isSaving, setSaving] = useState(false);
  const [refusal, setRefusal] = useState<string>();
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  async function save(request: () => unknown): Promise<void> {
    if (isSaving) return;
    setSaving(true);
    setRefusal(undefined);
    try {
      await request();
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error);
      logger.warn('[CustomGroupModal] the group could not be saved:', reason);
      setRefusal(reason);
      // The operator need not wait for a silent device, but must still hear how it ended.
      if (!isShown.current) toast.error(`${title}: ${reason}`);
    }
    setSaving(false);
  }
  return { isSaving, refusal, save };
}

import { useState } from 'react';
import { createLogger } from '../../../common/logging/logger';
import { useRefusal } from '../../page/useRefusal';

const logger = createLogger();

/** Hands a group over, one at a time, and keeps the reason when it was refused. */
export function useSaving(title: string) {
  const [isSaving, setSaving] = useState(false);
  const [refusal, setRefusal] = useRefusal(title);

  async function save(request: () => unknown): Promise<void> {
    if (isSaving) return;
    setSaving(true);
    setRefusal(undefined);
    try {
      await request();
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error);
      logger.warn('[CustomGroupModal] the group could not be saved:', reason);
      // The operator may have closed the editor of a silent device, and is then told elsewhere.
      setRefusal(reason);
    }
    setSaving(false);
  }
  return { isSaving, refusal, save };
}

import { useState } from 'react';
import type { Failure } from '../../api/client/serviceReply';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** Checks the name in a dialog. While it is being saved, its own report must not make it look taken. */
export function useNameCheck(first: string, findFlaw: (name: string) => MessageId | undefined) {
  const formatMessage = useFormatMessage();
  const [name, setName] = useState(first);
  const [saving, setSaving] = useState<string>();
  const flawId = name === saving ? undefined : findFlaw(name);
  const obstacle = flawId && formatMessage({ id: flawId });

  async function save(request: (name: string) => Promise<Failure | undefined>) {
    setSaving(name);
    const failure = await request(name.trim());
    if (failure) setSaving(undefined);
    return failure;
  }

  return { obstacle, save, field: { value: name, flaw: name ? obstacle : undefined, onChange: setName } };
}

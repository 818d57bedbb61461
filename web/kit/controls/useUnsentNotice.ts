import { useEffectEvent, useLayoutEffect } from 'react';
import { useKitMessage } from '../config/useKitMessage';
import { toast } from '../toast/toast';

/**
 * Tells the operator what was typed in vain: the text of a field that goes away, or is disabled, before the text was
 * taken, as when a take exchanges the selected layer. `findUnsent` must know the newest state, since the field can be
 * left and go away in one event.
 */
export function useUnsentNotice(findUnsent: () => string | undefined, isDisabled = false): void {
  const message = useKitMessage();
  const tell = useEffectEvent(() => {
    const text = findUnsent()?.trim();
    if (text) toast.warning(message('control.notTaken', { text }));
  });
  useLayoutEffect(() => () => tell(), [isDisabled]);
}

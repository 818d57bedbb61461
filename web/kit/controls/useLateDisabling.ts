import { useState } from 'react';

/**
 * Disables a field only once it is left. What somebody types stays while others make it wait, and its next keys, such as
 * Delete, never reach the page behind it.
 */
export function useLateDisabling(isDisabled = false) {
  const [isEntered, setEntered] = useState(false);
  return { isDisabled: isDisabled && !isEntered, setEntered };
}

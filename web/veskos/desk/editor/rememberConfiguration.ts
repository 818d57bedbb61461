import { rememberDesk } from '../configuration/deskAddressee';
import { CustomConfigStore } from '../stores/customConfigStore';

/**
 * Remembers the open configuration, and gives the test whether it still is the open one. Two desks may have one with
 * the same id.
 */
export function rememberConfiguration(): () => boolean {
  const isSameDesk = rememberDesk();
  const readId = () => CustomConfigStore.getState().config?.configID;
  const id = readId();
  return () => isSameDesk() && readId() === id;
}

import { rememberDesk } from '../configuration/deskAddressee';
import { CustomConfigStore } from '../stores/customConfigStore';

/** Gives the test whether the configuration that is open now still is. Two desks may have one with the same id. */
export function rememberConfiguration(): () => boolean {
  const isSameDesk = rememberDesk();
  const readId = () => CustomConfigStore.getState().config?.configID;
  const id = readId();
  return () => isSameDesk() && readId() === id;
}

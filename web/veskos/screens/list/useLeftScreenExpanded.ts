/*
 * Keeps the open state of the screen list pane in the screen store, for rendering, and in page
 * storage, for the next load.
 */
import { pageStorage } from '../../foundation/storage/pageStorage';
import { useScreenStore } from '../stores/screenStore';

const STORAGE_KEY = 'left-screen-expanded';

/**
 * Only the stored text "false" closes the pane, so it is open when nothing has been stored.
 */
export const restoreLeftScreenExpanded = () =>
  useScreenStore.setState({ leftScreenExpanded: pageStorage.getItem(STORAGE_KEY) !== 'false' });

export function setLeftScreenExpanded(leftScreenExpanded: boolean): void {
  useScreenStore.setState({ leftScreenExpanded });
  pageStorage.setItem(STORAGE_KEY, String(leftScreenExpanded));
}

/**
 * Reads the state at the time of the call, so it needs no value from a render.
 */
const toggleLeftScreenExpanded = () => setLeftScreenExpanded(!useScreenStore.getState().leftScreenExpanded);

/** Whether the screen list pane is open. It stays so after a reload. */
export function useLeftScreenExpanded() {
  const leftScreenExpanded = useScreenStore((state) => state.leftScreenExpanded);
  return { leftScreenExpanded, setLeftScreenExpanded, toggleLeftScreenExpanded };
}

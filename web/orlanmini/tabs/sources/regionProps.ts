import type { PageMessageId } from '../../messages/lookup';

/** What each region of the tab is told. It reads all else from the switcher's store. */
export interface RegionProps {
  /** Why the switcher takes no changes now, such as being offline or busy. A region disables its controls by it. */
  obstacle: PageMessageId | undefined;
  /** Whether the window is wide, so that the list of sources has its large style. */
  isBig: boolean;
}

import type { ComponentType } from 'react';
import type { PageMessageId } from '../messages/lookup';
import type { SmallDesk } from '../stores/miniPageStore';

export interface DeskTabProps {
  desk: SmallDesk;
  /** Why the desk takes no commands now, such as being offline or busy. A tab disables its controls by it. */
  obstacle: PageMessageId | undefined;
}

export interface DeskTab {
  key: string;
  titleId: PageMessageId;
  /** The content of the tab. It is made anew for another desk, so it may keep entries of its own. */
  Content: ComponentType<DeskTabProps>;
  /** Whether what has been typed outlasts a look at another tab. */
  keepsEntries?: true;
}

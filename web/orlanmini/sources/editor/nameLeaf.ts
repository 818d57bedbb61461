import type { SourceGroupController } from '../store/SourceGroupController';
import type { SignalLeaf } from './sourceChoices';

/** What a source is called now. A member that the device no longer knows has no name. */
export const nameLeaf = ({ key, label }: SignalLeaf, store: SourceGroupController | undefined): string =>
  store?.getSource(key)?.name || label || '–';

import type { SourceGroupController } from '../store/SourceGroupController';
import type { SignalLeaf } from './sourceChoices';

/** The present name of a source. A member that the device no longer knows has none. */
export const nameLeaf = ({ key, label }: SignalLeaf, store: SourceGroupController | undefined): string =>
  store?.getSource(key)?.name || label || '–';

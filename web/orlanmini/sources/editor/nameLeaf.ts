import type { ListedSources } from '../model/sourceListStore';
import type { SignalLeaf } from './sourceChoices';

/** The present name of a source. A member that the device no longer knows has none. */
export const nameLeaf = ({ key, label }: SignalLeaf, sources: ListedSources['sources'] | undefined): string =>
  sources?.get(key)?.name || label || '–';

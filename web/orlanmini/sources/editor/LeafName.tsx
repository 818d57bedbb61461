import { useStore } from 'zustand';
import type { SourceListStore } from '../model/sourceListStore';
import type { SignalLeaf } from './sourceChoices';

/** The present name of a source, which is drawn anew for itself. A member that the device no longer knows has none. */
export function LeafName({ leaf, store }: { leaf: SignalLeaf; store: SourceListStore }) {
  const name = useStore(store, ({ sources }) => sources.get(leaf.key)?.name) || leaf.label || '–';
  return <span title={name}>{name}</span>;
}

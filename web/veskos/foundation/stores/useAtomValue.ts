import { useSyncExternalStore } from 'react';
import type { Atom } from './atom';

export const useAtomValue = <Value>(atom: Atom<Value>): Value => useSyncExternalStore(atom.subscribe, atom.get);

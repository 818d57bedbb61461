import { useSyncExternalStore } from 'react';
import { watchSwitchingFacts } from './switchingFacts';

/** An obstacle, a light or a flag, read anew when the screens, their devices or the connection change. */
export const useSwitchingFact = <Fact extends string | number | boolean | undefined>(read: () => Fact) =>
  useSyncExternalStore(watchSwitchingFacts, read);

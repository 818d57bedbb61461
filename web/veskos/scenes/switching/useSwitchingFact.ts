import { useSyncExternalStore } from 'react';
import { watchSwitchingFacts } from './screenFuncStatus';

/** An obstacle or a flag, read anew when the screens, their devices or the connection change. */
export const useSwitchingFact = <Fact extends string | boolean | undefined>(read: () => Fact) =>
  useSyncExternalStore(watchSwitchingFacts, read);

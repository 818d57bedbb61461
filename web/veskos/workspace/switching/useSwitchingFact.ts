import { useSyncExternalStore } from 'react';
import { watchSwitchingFacts } from '../../scenes/switching/screenFuncStatus';

/** An obstacle or a flag, read anew when the screens, their devices or the connection change. */
export const useSwitchingFact = <Fact extends string | boolean | undefined>(read: () => Fact) =>
  useSyncExternalStore(watchSwitchingFacts, read);

import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';
import { applySizeTokens, SIZE_TOKENS, SIZE_TOKENS_EXTENDED } from '../utils/sizeTokens';

const DESKTOP = 'pc';
const RuntimeContext = createContext(DESKTOP);

/** Gives what the page runs on: "pc" on a desktop, else the name of a hardware console. */
export const usePageRuntime = (): string => useContext(RuntimeContext);

/** Sets what the page runs on. Hardware consoles are worked by finger, so their views are larger. */
export function RuntimeProvider({ runtime = DESKTOP, children }: { runtime?: string; children: ReactNode }) {
  useLayoutEffect(() => applySizeTokens(runtime === DESKTOP ? SIZE_TOKENS : SIZE_TOKENS_EXTENDED), [runtime]);
  return <RuntimeContext value={runtime}>{children}</RuntimeContext>;
}

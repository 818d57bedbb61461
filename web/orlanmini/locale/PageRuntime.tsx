import { createContext, type ReactNode, useContext } from 'react';

const RuntimeContext = createContext('pc');

/** What the page runs on: "pc" on a desktop, else the name of a hardware console. */
export const usePageRuntime = (): string => useContext(RuntimeContext);

export function RuntimeProvider({ runtime = 'pc', children }: { runtime?: string; children: ReactNode }) {
  return <RuntimeContext value={runtime}>{children}</RuntimeContext>;
}

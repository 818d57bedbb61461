import { createContext, type ReactNode, useContext } from 'react';
import type { SourceGroupController } from '../store/SourceGroupController';

const ControllerContext = createContext<SourceGroupController | null>(null);

/** Hands the controller of a source list down to its views. */
export function SourceGroupControllerContext({
  store,
  children,
}: {
  store: SourceGroupController;
  children: ReactNode;
}) {
  return <ControllerContext value={store}>{children}</ControllerContext>;
}

export const useSourceGroupController = (): SourceGroupController | null => useContext(ControllerContext);

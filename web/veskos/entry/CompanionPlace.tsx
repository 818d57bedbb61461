import { useEffect, useSyncExternalStore } from 'react';
import { companionConsoleChoice, isCompanionConsoleOpenAtom } from '../desk/companion/companionConsole';
import { useAtomValue } from '../foundation/stores/useAtomValue';
import { onDemand } from './onDemand';

const CompanionConsole = onDemand(
  async () => (await import('../desk/companion/CompanionConsole')).CompanionConsole,
  () => null,
);

/** Where the desk unfolds below the page, while the console offers it and the navigation has it open. */
export function CompanionPlace() {
  const isOffered = useSyncExternalStore(companionConsoleChoice.subscribe, companionConsoleChoice.isOn);
  const isOpen = useAtomValue(isCompanionConsoleOpenAtom);
  // When the desk is offered again, it begins folded.
  useEffect(() => {
    if (!isOffered) isCompanionConsoleOpenAtom.set(false);
  }, [isOffered]);
  return isOffered && isOpen ? <CompanionConsole /> : null;
}

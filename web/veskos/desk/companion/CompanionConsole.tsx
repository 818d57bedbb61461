import { useEffect } from 'react';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { LiveDeskPanel } from '../panel/LiveDeskPanel';
import { startLiveKeys } from '../panel/liveKeys';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import './companionConsole.css';

/**
 * The desk on the console's own screen, below the page that is open. The knobs move what that page shows, so the desk
 * can be no page by itself.
 */
export function CompanionConsole() {
  const formatMessage = useFormatMessage();
  const consoleType = useConsoleConfigStore((state) => state.consoleType) as ConsoleType;
  const isReady = useBizModelStore((state) => state.isVirtualConsoleReady);
  useEffect(() => startLiveKeys(consoleType, true), [consoleType]);
  return (
    <section className="companion-console" aria-label={formatMessage({ id: 'companion-console' })}>
      <LiveDeskPanel isFlat obstacle={isReady ? undefined : formatMessage({ id: 'desk-dark-project' })} />
    </section>
  );
}

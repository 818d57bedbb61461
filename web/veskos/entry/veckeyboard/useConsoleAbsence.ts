import { useEffect, useState } from 'react';
import type { ShellMessage } from '../../../../core/back/bridgeProtocol';

const CONSOLE_STATE: (typeof ShellMessage)['consoleState'] = 'console-state';

/**
 * Whether the console that carries out the keys has gone since this page has heard of it. It is an application by itself,
 * and only the shell sees whether it runs.
 */
export function useConsoleAbsence(): boolean {
  const [isGone, setIsGone] = useState(false);
  useEffect(() => {
    let wasThere = false;
    return window.desktopBridge?.msg(CONSOLE_STATE, (content) => {
      const { isRunning } = content as { isRunning: boolean };
      wasThere ||= isRunning;
      setIsGone(wasThere && !isRunning);
    });
  }, []);
  return isGone;
}

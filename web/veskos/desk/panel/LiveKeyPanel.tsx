import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { ConfigType, DeskUseType, KeyActionState } from '../../foundation/enums/deskConfig';
import { keysStateAtom } from '../../foundation/stores/deskAtoms';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useConsoleKeyboard } from '../keyboard/useConsoleKeyboard';
import type { PanelLayout } from '../keys/layouts';
import { KeyPanelView } from './KeyPanelView';
import { liveKeysStore } from './liveKeys';

interface LiveKeyPanelProps {
  layout: PanelLayout;
  skin?: number;
  /** Why the keys would do nothing, for a reason that only the page knows. */
  obstacle?: string;
  /** Is called for every key that goes down or comes up. The service hears of it too. */
  onKey?(button: KeyButton, state: KeyActionState): void;
  children?: ReactNode;
}

/** The keys of the service's desk as they are now, and as they act. */
export function LiveKeyPanel({ layout, skin, obstacle, onKey, children }: LiveKeyPanelProps) {
  const formatMessage = useFormatMessage();
  const { isConnected, config, hasFailed } = useStore(liveKeysStore);
  const keysState = useAtomValue(keysStateAtom);
  const desk = useConsoleKeyboard({ layout, config, configType: ConfigType.defalut, keysState });

  function findDarkness(): string | undefined {
    if (isConnected === false) return formatMessage({ id: 'service-connection-lost' });
    // The failure is told first: the main page waits for the same configuration, and would only seem to have no
    // project.
    if (hasFailed && !config) return formatMessage({ id: 'desk-dark-config' });
    if (obstacle || config) return obstacle;
    return formatMessage({ id: 'desk-dark-loading' });
  }

  return (
    <>
      {hasFailed && config && (
        <p className="key-panel-notice" role="alert">
          {formatMessage({ id: 'desk-config-failed' })}
        </p>
      )}
      <KeyPanelView
        keyList={desk.keyboard}
        skin={skin}
        useType={DeskUseType.useModel}
        darkness={findDarkness()}
        onKeyDown={(button) => {
          desk.pressKey(button);
          onKey?.(button, KeyActionState.down);
        }}
        onKeyUp={(button) => {
          desk.releaseKey(button);
          onKey?.(button, KeyActionState.up);
        }}
      >
        {children}
      </KeyPanelView>
    </>
  );
}

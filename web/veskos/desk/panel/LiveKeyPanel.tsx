import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { PanelLayout } from '../keys/layouts';
import { KeyPanelView } from './KeyPanelView';
import { liveKeysStore } from './liveKeys';
import { pressDeskKey, releaseDeskKey } from './pressDeskKeys';
import { useLiveKeyList } from './useLiveKeyList';

interface LiveKeyPanelProps {
  layout: PanelLayout;
  skin?: number;
  /** Why the keys would do nothing, for a reason that only the page knows. */
  obstacle?: string;
  children?: ReactNode;
}

/** The keys of the service's desk as they are now, and as they act. */
export function LiveKeyPanel({ layout, skin, obstacle, children }: LiveKeyPanelProps) {
  const formatMessage = useFormatMessage();
  const { isConnected, config, hasFailed } = useStore(liveKeysStore);
  const keyList = useLiveKeyList(layout, config);

  function findDarkness(): string | undefined {
    if (isConnected === false) return formatMessage({ id: 'service-connection-lost' });
    if (obstacle) return obstacle;
    if (config) return undefined;
    return formatMessage({ id: hasFailed ? 'desk-config-failed' : 'desk-dark-loading' });
  }

  return (
    <>
      {hasFailed && config && (
        <p className="key-panel-notice" role="alert">
          {formatMessage({ id: 'desk-config-failed' })}
        </p>
      )}
      <KeyPanelView
        keyList={keyList}
        skin={skin}
        useType={DeskUseType.useModel}
        darkness={findDarkness()}
        onKeyDown={pressDeskKey}
        onKeyUp={releaseDeskKey}
      >
        {children}
      </KeyPanelView>
    </>
  );
}

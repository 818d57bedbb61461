import { useState } from 'react';
import { useFormatMessage } from '../../../messages/lookup';
import { SignalMoreMenu } from '../../../sources/cards/SignalMoreMenu';
import type { SignalRecord } from '../../../sources/model/records';
import { makeSourceKey } from '../../../sources/model/sourceKeys';

/** The menu of a source. A stream input can get other addresses here. */
export function SourceMenu({ signal, onNetwork }: { signal: SignalRecord; onNetwork(): void }) {
  const formatMessage = useFormatMessage();
  const [isOpen, setOpen] = useState(false);
  const key = makeSourceKey({ sourceId: signal.interfaceId, sourceType: signal.sourceType });
  return (
    <SignalMoreMenu
      signal={signal}
      isOpen={isOpen}
      signalKey={key}
      selectedSignalKey={key}
      setIsOpen={setOpen}
      onSignalMoreClick={() => setOpen(true)}
      labelItem={[{ key: 'network', label: formatMessage({ id: 'mini-sources-network' }) }]}
      onItemChange={onNetwork}
    />
  );
}

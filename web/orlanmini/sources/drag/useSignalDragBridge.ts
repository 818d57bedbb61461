import { useEffect, useLayoutEffect, useState } from 'react';
import { SignalDragBridge, type SignalDragOptions } from './SignalDragBridge';

/** The one bridge of a list. It reports to the callbacks as they were last drawn. */
export function useSignalDragBridge(options: SignalDragOptions): SignalDragBridge {
  const [bridge] = useState(() => new SignalDragBridge());
  useLayoutEffect(() => {
    bridge.options = options;
  });
  useEffect(() => bridge.watch(), [bridge]);
  return bridge;
}

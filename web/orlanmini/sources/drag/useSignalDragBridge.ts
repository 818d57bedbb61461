import { useEffect, useLayoutEffect, useState } from 'react';
import { SignalDragBridge, type SignalDragOptions } from './SignalDragBridge';

/** Gives the one bridge of a list. It always calls the callbacks of the last drawing. */
export function useSignalDragBridge(options: SignalDragOptions): SignalDragBridge {
  const [bridge] = useState(() => new SignalDragBridge());
  useLayoutEffect(() => {
    bridge.options = options;
  });
  useEffect(() => bridge.watch(), [bridge]);
  return bridge;
}

import { useState } from 'react';
import type { InterfaceType, SignalState } from '../enums/interface';
import { getInterfaceLineIconUrl } from '../tables/interfaceIcons';

/** A connector as its kind and its signal look. Nothing is drawn for one that has no icon. */
export function InterfaceIcon({ type, state }: { type: InterfaceType; state: SignalState }) {
  const address = getInterfaceLineIconUrl(type, state);
  const [missing, setMissing] = useState<string>();
  if (!address || missing === address) return <span />;
  return <img src={address} alt="" width={20} height={20} onError={() => setMissing(address)} />;
}

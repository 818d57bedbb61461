import { useState } from 'react';
import { type InterfaceType, SignalState } from '../enums/interface';
import { getInterfaceLineIconUrl } from '../tables/interfaceIcons';

/** The states without icons of their own look like the state that they are a form of. */
const LOOKS_LIKE: Partial<Record<SignalState, SignalState>> = {
  [SignalState.superLoadCopy]: SignalState.superLoad,
  [SignalState.superLoadBackup]: SignalState.superLoad,
  [SignalState.astableSignalBackup]: SignalState.astableSignal,
};

/** A connector as its kind and its signal look. Nothing is drawn for one that has no icon. */
export function InterfaceIcon({ type, state }: { type: InterfaceType; state: SignalState }) {
  const address = getInterfaceLineIconUrl(type, LOOKS_LIKE[state] ?? state);
  const [missing, setMissing] = useState<string>();
  if (!address || missing === address) return <span />;
  return <img src={address} alt="" width={20} height={20} onError={() => setMissing(address)} />;
}

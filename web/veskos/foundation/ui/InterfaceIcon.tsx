import { useState } from 'react';
import { type InterfaceType, SignalState } from '../enums/interface';
import { getInterfaceLineIconUrl } from '../tables/interfaceIcons';

/** The states without icons of their own, each with the similar state whose icon it uses. */
const LOOKS_LIKE: Partial<Record<SignalState, SignalState>> = {
  [SignalState.superLoadCopy]: SignalState.superLoad,
  [SignalState.superLoadBackup]: SignalState.superLoad,
  [SignalState.astableSignalBackup]: SignalState.astableSignal,
};

/** The icon of a connector for its kind and its signal. Nothing is drawn if there is no such icon. */
export function InterfaceIcon({ type, state }: { type: InterfaceType; state: SignalState }) {
  const address = getInterfaceLineIconUrl(type, LOOKS_LIKE[state] ?? state);
  const [missing, setMissing] = useState<string>();
  if (!address || missing === address) return <span />;
  return <img src={address} alt="" width={20} height={20} onError={() => setMissing(address)} />;
}

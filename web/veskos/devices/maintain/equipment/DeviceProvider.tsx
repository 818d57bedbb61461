import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';

interface ChosenDevice {
  /** The network address of the device that the operator has just chosen. It is empty once that is taken up. */
  selectedDeviceIp: string;
  setSelectedDeviceIp(ip: string): void;
}

const DeviceContext = createContext<ChosenDevice | undefined>(undefined);

/** Keeps the choice of the device that the views inside are about. Each provider has its own. */
export function DeviceProvider({ children }: { children: ReactNode }) {
  const [selectedDeviceIp, setSelectedDeviceIp] = useState('');
  const chosen = useMemo(() => ({ selectedDeviceIp, setSelectedDeviceIp }), [selectedDeviceIp]);
  return <DeviceContext value={chosen}>{children}</DeviceContext>;
}

export function useDeviceContext(): ChosenDevice {
  const chosen = useContext(DeviceContext);
  if (!chosen) throw new Error('useDeviceContext must be used within a DeviceProvider');
  return chosen;
}

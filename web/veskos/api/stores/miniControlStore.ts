import { create } from 'zustand';
import type { MiniBindingConfig } from '../../worker/modelTypes';

interface MiniControlState {
  /** The bindings by the serial number of a small console. */
  miniBindingConfigMap: Readonly<Record<string, MiniBindingConfig>>;
  /** Changes the bindings of one small console. A binding that is left out stays. */
  setMiniBindingConfig(sn: string, config: MiniBindingConfig): void;
}

/** The computer and the switcher that each small console works for. */
export const OrlanMiniControlModel = create<MiniControlState>((set) => ({
  miniBindingConfigMap: {},
  setMiniBindingConfig: (sn, config) =>
    set(({ miniBindingConfigMap: map }) => ({ miniBindingConfigMap: { ...map, [sn]: { ...map[sn], ...config } } })),
}));

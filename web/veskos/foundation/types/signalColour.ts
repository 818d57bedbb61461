import type { HDR } from '../../api/contract/records/commonShapes';
import type { Of } from '../../api/contract/records/shape';
import type { InterfaceRecord } from './interface';

/** The chosen value and the one in force. They differ when the chosen one is to follow the signal. */
export interface PresetAndActual<Value> {
  preset: Value;
  actual: Value;
}

export type HdrSettings = Of<typeof HDR>;
export type EotfSettings = NonNullable<HdrSettings['eotf']>;
export type HdrOverrides = NonNullable<InterfaceRecord['hdrOverrides']>;

export type SignalColour = Pick<
  InterfaceRecord,
  'colorSpace' | 'colorDepth' | 'colorRange' | 'colorGamut' | 'colorDynamicRange' | 'hdr'
>;

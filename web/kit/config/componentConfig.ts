import { createContext, useContext } from 'react';
import type { LengthCalcMode } from '../controls/textInputs/textBytes';
import type { KitSize } from '../theme/sizes';

export type { KitSize };

/** Settings for all controls of one region of a page. */
export interface KitComponentConfig {
  size?: KitSize;
  /** How the byte-limited text input counts length. */
  inputByte?: { lengthCalcMode?: LengthCalcMode };
  /** Whether the colour picker leaves out the transparent choice. */
  transparentHidden?: boolean;
}

/** The sizes as they may be given: the ready-made controls also spell the middle one "medium". */
export type GivenSize = KitSize | 'medium';

export const KitComponentConfigContext = createContext<KitComponentConfig>({});

export function useKitSize(ownSize?: GivenSize): KitSize {
  const { size = 'middle' } = useContext(KitComponentConfigContext);
  return ownSize === 'medium' ? 'middle' : (ownSize ?? size);
}

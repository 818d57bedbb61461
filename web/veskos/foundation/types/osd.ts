/*
 * Derives the OSD types from the contract's shapes, except for the handwritten `OsdFont`.
 */
import type { COMPONENT, OSD, OSD_TEMPLATE } from '../../api/contract/records/osdShapes';
import type { Of } from '../../api/contract/records/shape';

/**
 * Describes the date only once it is present; code that reads `date` from a component must check
 * it first.
 */
export type OsdDate = NonNullable<OsdComponent['date']>;
export type OsdWeather = NonNullable<OsdComponent['weather']>;
export type OsdComponent = Of<typeof COMPONENT>;
export type LayerOsd = Of<typeof OSD>;
export type OsdPresetReference = NonNullable<LayerOsd['preset']>;

export interface OsdFont {
  id: number;
  name: string;
  /** The path of the font file on the device. */
  path: string;
}

export type OsdTemplate = Of<typeof OSD_TEMPLATE>;

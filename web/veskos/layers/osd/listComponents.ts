import type { LayerRecord } from '../../foundation/types/layer';
import type { OsdComponent } from '../../foundation/types/osd';

/** Lists the texts, clocks and weather boxes of a layer. Layers of other kinds have none. */
export const listComponents = ({ osd }: Pick<LayerRecord, 'osd'>): readonly OsdComponent[] =>
  osd?.osdInfo.text?.components ?? [];

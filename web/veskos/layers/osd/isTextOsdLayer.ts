import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';

export const isTextOsdLayer = ({ source }: LayerRecord) => source.general.sourceType === LayerSourceType.textOSD;

import { ModelDisplayName, ModelId } from '../../foundation/enums/device';
import { memberName } from '../../foundation/enums/memberName';
import { logger } from '../../foundation/logging/logger';
import {
  type ModelList,
  SWITCHER_MODELS,
  TWO_IN_ONE_MODELS,
  VIDEO_SPLICER_MODELS,
} from '../../foundation/tables/modelLists';

export type MenuSeries = 'twoinone' | 'switcher' | 'splicer';

const SERIES_MODELS: readonly [MenuSeries, ModelList][] = [
  ['twoinone', TWO_IN_ONE_MODELS],
  ['switcher', SWITCHER_MODELS],
  ['splicer', VIDEO_SPLICER_MODELS],
];

/** Finds which of its menus the console shows for a device. */
export function resolveMenuSeries(modelId: ModelId): MenuSeries | undefined {
  const member = memberName(ModelId, modelId);
  const deviceName = member && ModelDisplayName[member];
  if (!deviceName) {
    logger.warn('[menuLoader] device name missing', { modelId });
    return undefined;
  }
  const series = SERIES_MODELS.find(([, models]) => models.includes(modelId))?.[0];
  if (!series) logger.warn('[menuLoader] device series unmatched', { modelId, deviceName });
  return series;
}

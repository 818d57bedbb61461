import { DeviceSeriesType, ModelId } from '../enums/device';
import { memberName } from '../enums/memberName';

/** The models that are not named after their series. */
const OTHER_NAMES: Readonly<Record<string, DeviceSeriesType>> = {
  Lorsk: DeviceSeriesType.Treml,
  Morv: DeviceSeriesType.Tavik,
};

const SERIES_BY_NAME = Object.entries({ ...DeviceSeriesType, ...OTHER_NAMES })
  .filter((entry): entry is [string, DeviceSeriesType] => typeof entry[1] === 'number')
  // Longer names come first, because "Fyrn3" is another series than "Fyrn".
  .sort(([a], [b]) => b.length - a.length);

/** Every series but the small device, which is a control desk without inputs, screens and layers. */
export const VIDEO_SERIES = Object.values(DeviceSeriesType).filter(
  (series): series is DeviceSeriesType => typeof series === 'number' && series !== DeviceSeriesType.OrlanMini,
);

/** Gives the series of a model, or nothing for an unknown model. */
export function getModelSeries(modelId: number | undefined): DeviceSeriesType | undefined {
  const name = memberName(ModelId, modelId);
  return SERIES_BY_NAME.find(([series]) => name?.startsWith(series))?.[1];
}

import { ModelId } from '../enums/device';
import {
  CONTROL_DEVICE_MODELS,
  type ModelList,
  SWITCHER_MODELS,
  TWO_IN_ONE_MODELS,
  VIDEO_SPLICER_MODELS,
} from '../tables/modelLists';
import { ConfigManage } from './runtimeConfig';

const MAIN_EDITION_MODELS: ModelList = [
  ...SWITCHER_MODELS,
  ModelId.Gusk,
  ...CONTROL_DEVICE_MODELS,
  ...VIDEO_SPLICER_MODELS,
  ...TWO_IN_ONE_MODELS,
];

/** The models that each edition supports, by the software's name. */
export const EDITION_MODEL_FILTER: ReadonlyMap<string | undefined, ModelList> = new Map([
  ['vesko', MAIN_EDITION_MODELS],
  ['vesko-ec', MAIN_EDITION_MODELS],
  ['tintaflux', [...MAIN_EDITION_MODELS, ModelId.OrlanMini]],
]);

/** Leaves the devices that an edition supports. An unknown edition supports none. */
export function filterDevicesByEdition<Device extends { modelId: ModelId }>(devices: readonly Device[]): Device[] {
  const supported = EDITION_MODEL_FILTER.get(ConfigManage.getCfg()?.name) ?? [];
  return devices.filter(({ modelId }) => supported.includes(modelId));
}

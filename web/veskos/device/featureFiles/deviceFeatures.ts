import { ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { customAuxNames } from './auxNames';
import { UiFeatureXmlParser } from './UiFeatureXmlParser';

/** A list of model ids, which are numbers or texts, depending on how the file writes them. */
type ModelIds = readonly (number | string)[] | number | string;

/** The features of the file "deviceFeatures.xml". */
export interface DeviceFeatures {
  FlexScreen?: { Support?: string; ModelId?: ModelIds; Value?: string };
  NewTestPattern?: { ModelId?: ModelIds };
  AuxName?: AuxNameEntry | readonly AuxNameEntry[];
}

interface AuxNameEntry {
  ModelId?: ModelIds;
  Value?: string;
}

export const listsModel = (ids: ModelIds | undefined, modelId: number | string): boolean =>
  [ids ?? []].flat().some((id) => String(id) === String(modelId));

let deviceFeatures: DeviceFeatures | null = null; // @owner page
let running: Promise<DeviceFeatures | null> | undefined; // @owner request

/** Reads the file once. An unreadable file means no features, and the next call reads it again. */
export async function loadDeviceFeatures(): Promise<DeviceFeatures | null> {
  if (deviceFeatures) return deviceFeatures;
  running ??= readFeatures().finally(() => {
    running = undefined;
  });
  return running;
}

async function readFeatures(): Promise<DeviceFeatures | null> {
  try {
    const parser = await UiFeatureXmlParser.getInstance();
    const { Features } = await parser.parseFromUiFeature<{ Features?: DeviceFeatures | '' }>('deviceFeatures.xml');
    deviceFeatures = Features || null;
  } catch (error) {
    logger.warn('Failed to load deviceFeatures.xml:', error);
  }
  return deviceFeatures;
}

export function isFlexScreenModel(features: DeviceFeatures | null | undefined, modelId: number | string): boolean {
  const flexScreen = features?.FlexScreen;
  return flexScreen?.Support === '1' && listsModel(flexScreen.ModelId, modelId);
}

/** Gives this model's name for its flexible screens, or null when it has none. */
export async function getFlexScreenName(modelId: number | string): Promise<string | null> {
  const features = await loadDeviceFeatures();
  const name = isFlexScreenModel(features, modelId) && features?.FlexScreen?.Value;
  return name ? name.charAt(0).toUpperCase() + name.slice(1).toLowerCase() : null;
}

export const hasFlexScreenData = async (modelId: number | string) => (await getFlexScreenName(modelId)) !== null;

/** Whether a model has flexible screens. Views cannot wait, so this is false until the file has been read. */
export const isCachedFlexScreenModel = (modelId: number | string | undefined) =>
  modelId !== undefined && isFlexScreenModel(deviceFeatures, modelId);

/** Takes over what the feature file says of each model, which so far is the name of its AUX screens. */
export async function loadCardTypeConfigs(modelIds: readonly (number | string)[] = [ModelId.Fyrn3]): Promise<void> {
  await Promise.all(modelIds.map(loadCardTypeConfig));
}

async function loadCardTypeConfig(modelId: number | string): Promise<void> {
  const entries = [(await loadDeviceFeatures())?.AuxName ?? []].flat() as AuxNameEntry[];
  const name = entries.find((entry) => listsModel(entry.ModelId, modelId))?.Value;
  if (name) customAuxNames.set(String(modelId), name);
}

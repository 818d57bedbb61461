import { loadCardTypeConfigs } from '../device/featureFiles/deviceFeatures';
import { ModelId } from '../foundation/enums/device';
import { prepareLook } from './prepareLook';

/** Settles what is needed before the first request and the first view. */
export async function preparePage(): Promise<void> {
  // Nothing waits for the models' own names of cards. Without them the common names stay.
  void loadCardTypeConfigs(Object.values(ModelId).filter((value) => typeof value === 'number'));
  await prepareLook();
}

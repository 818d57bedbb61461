import { loadCardTypeConfigs } from '../device/featureFiles/deviceFeatures';
import { ModelId } from '../foundation/enums/device';
import { prepareLook } from './prepareLook';

/** What must be settled before the first request and the first view. */
export async function preparePage(): Promise<void> {
  // Nothing waits for this. Without it the console's common names stay.
  void loadCardTypeConfigs(Object.values(ModelId).filter((value) => typeof value === 'number'));
  await prepareLook();
}

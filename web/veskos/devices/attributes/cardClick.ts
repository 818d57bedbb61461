import type { Description } from '../../device/utils/xml/readers';
import { DeviceTreeClickEvent } from '../../foundation/enums/interface';
import type { DeviceTreeClick } from './deviceClick';

/**
 * Gives the click that opens the settings of a card. A card that decodes IP cameras has another kind of settings than
 * the rest.
 */
export function toCardClick(
  sn: string,
  { slotId, modelId }: { slotId: number; modelId: number },
  description: Description,
): DeviceTreeClick {
  const decodesCameras = description?.subcard(modelId)?.supports('IPC') ?? false;
  const { clickIPCSetting, clickSubcard } = DeviceTreeClickEvent;
  return { type: decodesCameras ? clickIPCSetting : clickSubcard, payload: { sn, slotId, modelId } };
}

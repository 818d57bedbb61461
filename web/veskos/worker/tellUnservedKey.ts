import type { BizDataModel } from './businessModel';
import { type DeviceStatus, type KeyCommand, PageMessageKind } from './protocol';

/** An operator who took the key for done would put another look on air than meant. A small console acts by itself. */
export function tellUnservedKey(model: BizDataModel, { command: tag }: KeyCommand, deviceStatus?: DeviceStatus): void {
  if (deviceStatus?.isOrlanMini) return;
  const extra = { type: 'message', data: 'desk-key-not-served' };
  model.postToPage({ type: PageMessageKind.func, payload: { tag, data: { extra } } });
}

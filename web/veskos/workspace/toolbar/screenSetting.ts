import { optimisticChange } from '../../api/changes/optimisticChange';
import type { ServiceReply } from '../../api/client/serviceReply';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { changeScreenShares } from '../../screens/model/changeScreenShares';

/** Makes the action for a setting that the service takes for whole screens, in one request for all their devices. */
export function screenSetting<Field extends 'audio' | 'adjustment'>(
  field: Field,
  request: (guids: string[], value: DeviceScreenInfo[Field]) => Promise<ServiceReply>,
) {
  type Value = DeviceScreenInfo[Field];
  const change = optimisticChange<Value, string>({
    read: ({ id }) => findEditorScreen(id)?.deviceList[0]?.screenInfo[field],
    draw(edits) {
      for (const { id, value } of edits) {
        for (const { sn } of findEditorScreen(id)?.deviceList ?? []) {
          changeScreenShares(sn, (share) => (share.guid === id ? { ...share, [field]: value } : share));
        }
      }
    },
    send: (_sn, edits) =>
      request(
        edits.map(({ id }) => id),
        (edits[0] as { value: Value }).value,
      ),
  });
  /** A refusal is told in the name of the device. */
  return (sn: string, guids: readonly string[], value: Value) => change(guids.map((id) => ({ sn, id, value })));
}

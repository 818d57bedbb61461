/*
 * Picks at most one alert for a device, and the order of the checks is the rule. The connection
 * comes first, then a failed load, then another controller that holds the device, and last data
 * that is not there yet. Each return hides what follows: a device that is offline and also failed
 * to load is only reported as offline.
 */
import { Alert } from 'antd';
import { toReason } from '../../../api/client/toReason';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { DeviceOccupant } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useDeviceCondition } from '../condition/useDeviceCondition';

/** The notice that says why the device cannot be operated, or why the details below are incomplete or old. */
export function DeviceNotice({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const condition = useDeviceCondition(sn);
  // A device without an entry has no failure. A failure counts only while the stage is 'failed'.
  const failure = useProjectDeviceStore(({ readiness: { [sn]: own } }) =>
    own?.stage === 'failed' ? own.failure : undefined,
  );
  // Only whether the section exists matters. It decides if an offline device is said to show old
  // details or none.
  const hasData = useDeviceValue(sn, DeviceStoreKey.xml, Boolean);
  const isHeld = useDeviceValue(
    sn,
    DeviceStoreKey.deviceOccupyStatus,
    (lock) => lock?.status === DeviceOccupant.XServer,
  );
  // The reason is handed to each message, but only the failed load fills it.
  const draw = (type: 'info' | 'warning' | 'error', id: MessageId, reason = '') => (
    <Alert showIcon type={type} title={formatMessage({ id }, { reason })} />
  );

  // The notice about a lost service stands in the top bar, for all devices.
  if (condition === 'unknown') return null;
  if (condition === 'offline') return draw('warning', hasData ? 'device-home-offline-stale' : 'device-home-offline');
  if (condition === 'needsLogin') return draw('warning', 'device-home-login-tip');
  if (failure) return draw('error', 'device-home-load-failed', toReason(failure));
  if (isHeld) return draw('warning', 'device-badge-occupied');
  // A busy device that already has its data needs no notice.
  return condition === 'busy' && !hasData ? draw('info', 'device-home-not-loaded') : null;
}

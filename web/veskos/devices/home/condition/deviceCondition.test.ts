import { expect, test } from 'vitest';
import { DeviceBusinessState as State } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import { formatterFor } from '../../../foundation/messages/lookup';
import { describeCondition, getDeviceCondition } from './deviceCondition';

test.for([
  [{}, 'ready', true, 'Online'],
  [{}, 'ready', false, 'Unknown'],
  [{ online: 0, status: State.underUpgrade }, 'ready', true, 'Offline'],
  [{ status: State.invalidState }, undefined, true, 'Not usable'],
  [{ status: State.underUpgrade }, undefined, true, 'Updating…'],
  [{ status: State.isInTheCompressedLog }, 'ready', true, 'Exporting logs…'],
  [{ status: State.isTake }, 'needsLogin', true, 'Login needed'],
  [{ status: State.isBusy, subStatus: [State.isFix, State.deviceSelfChecking] }, 'ready', true, 'Running diagnostics…'],
  [{ status: State.isFix }, 'ready', true, 'Busy'],
  [{}, undefined, true, 'Waiting to be loaded…'],
  [{}, 'loading', true, 'Loading…'],
  [{}, 'failed', true, 'Loading failed'],
  [{}, 'silent', true, 'Not responding'],
] as const)('a device with %o that is %s, service %s, reads "%s"', ([fields, stage, isConnected, text]) => {
  const device = {
    online: 1,
    status: State.businessFree,
    ...fields,
    subStatus: 'subStatus' in fields ? [...fields.subStatus] : [],
  };
  const id = describeCondition(getDeviceCondition(device, stage, isConnected), device);
  expect(formatterFor(LocaleId.enUS)({ id })).toBe(text);
});

/*
 * Answers the requests that concern a device as a whole, from login and accounts to its
 * description, lock, project and virtual cards. Each key joins a method and a path, and its
 * handler works on the device or state of the step, handing longer jobs to neighbouring modules.
 * Some handlers depend on what others have stored: login control needs an account to exist, and
 * the lock status is read from the occupant that locking sets.
 */
import type { DEVICE_LIST_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/deviceList';
import { DeviceOccupant } from '../../../web/veskos/foundation/enums/device';
import { reportBaseInfo, requireOnline } from '../deviceStatus';
import { evenWhileBusy, type Handlers } from '../handler';
import { refuse } from '../Refusal';
import { toDeviceRecord } from '../state';
import { describeCascade } from './cascade';
import { describeDevice } from './description';
import { exchangeCards } from './exchangeCards';
import { logIn } from './login';
import { goDown, SWITCHED_OFF_MS } from './power';
import { listProjects, saveProject } from './projects';
import { leave } from './virtualDevices';

export const deviceListHandlers: Handlers<typeof DEVICE_LIST_ENDPOINTS> = {
  'POST system/auth/login': logIn,
  'PUT node/login-control'({ device, body }) {
    // An account has to be added before login control is turned on. Turning it off is accepted
    // without one.
    if (body.status && device.accounts.length === 0) refuse('nobody could log in: the device has no account');
    device.loginControl = body.status;
  },
  'GET node/security-info': ({ device }) => ({ securityInfo: { deviceUseMode: device.loginControl } }),
  'GET node/account': ({ device }) => ({
    list: device.accounts.map(({ username, access }) => ({ username, access })),
  }),
  'POST node/account'({ device: { accounts }, body }) {
    const { username, password, access } = body;
    // Names are compared exactly, so two that differ only in case count as different accounts.
    if (accounts.some((account) => account.username === username)) refuse('there is an account of this name');
    accounts.push({ username, password, access });
  },

  'GET node/list-detail': ({ state, headers, device }) =>
    headers.ip
      ? toDeviceRecord(requireOnline(device ?? refuse('device offline')))
      : { list: Object.values(state.devices).map(toDeviceRecord), isSimulated: true },

  'GET node/summary'({ device }) {
    // The version of the device also serves as that of its database.
    const { version, status, nodeId, authorInfo } = device.baseInfo;
    return { version, database: { version }, status, nodeId, authorInfo };
  },

  'GET node/config-file': ({ device, query }) => describeDevice(device, query.para),

  'GET node/lock': ({ device }) => ({
    status: device.occupant === 'otherController' ? DeviceOccupant.XServer : DeviceOccupant.free,
  }),

  'POST node/lock': evenWhileBusy((step) => {
    // Applies to unlocking as well, since a request with `lock` false would otherwise set the
    // occupant to nobody and push out the other controller. A lock held by the console itself
    // still reads as free in the status above.
    if (step.device.occupant === 'otherController') refuse('the device is occupied by another controller');
    step.device.occupant = step.body.lock ? 'console' : 'nobody';
    reportBaseInfo(step, step.device);
  }),

  'GET vexhub/project': ({ state }) => ({ list: listProjects(state) }),
  'PUT vexhub/project': (step) => ({ identify: saveProject(step, step.body) }),

  /** A virtual device stays off until its process is started again. Nobody can start any other, so that comes back. */
  'POST virtual/close': (step) =>
    step.device.isVirtual ? leave(step, step.device) : goDown(step, step.device, SWITCHED_OFF_MS),
  'PUT virtual/subcards': (step) => exchangeCards(step, step.device, step.body.subcards),
  'POST virtual/devices/link-info': evenWhileBusy((step) =>
    step.body.map(({ sn }) => describeCascade(step, step.getDevice(sn))),
  ),
};

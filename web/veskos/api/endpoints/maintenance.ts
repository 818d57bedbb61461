import { plain, to } from '../client/send';

/** Starts the upgrade of several devices with a package that lies on this computer. */
export const postDeviceUpgrade = to('POST vexhub/device/upgrade');
export const postDeviceUpgradeSubcardStream = to('POST vexhub/device/upgrade-subcard/stream', { isLoading: true });
export const postNodeFactoryReset = to('POST node/factory-reset');
export const getNodeAccount = plain('GET node/account');
export const postNodeAccount = to('POST node/account');
export const putNodeLoginControl = to('PUT node/login-control');

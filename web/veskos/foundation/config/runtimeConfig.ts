// Tells where and how the page runs.
export { ConfigManage, type ExpandConfig, type PageConfig } from './configManage';
export { cfg, type RuntimeConfig } from './configScript';
export { VIRTUAL_DEVICE_HOST } from './requestConstants';
export { getDeviceHost, getHttpBaseUrl, withPageServerAddresses } from './serviceAddress';
export { SOURCE_ID } from './sourceId';

import { plain, to } from '../client/send';

/** Reads the record of one device. */
export const getNodeListDetail = to('GET node/list-detail');

/** Reads the records of all devices. The service gives them to a request that names none, not even the current one. */
export const discoverNodes = plain('GET node/list-detail', { client: 'whitelistApiClient' });
export const getNodeSecurityInfo = to('GET node/security-info');
export const getProject = plain('GET vexhub/project');
export const putProject = to('PUT vexhub/project');

/** Reads the description of the console itself. */
export const getFeatureDescription = plain('GET vexhub/feature-description');

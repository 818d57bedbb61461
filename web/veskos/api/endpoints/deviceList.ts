import { type DeviceTarget, send } from '../client/send';
import type { Body, Query } from '../contract/index';

/** Reads the record of one device. */
export const getNodeListDetail = (query?: Query<'GET node/list-detail'>, target?: DeviceTarget) =>
  send('GET node/list-detail', { query, target });

/** Reads the records of all devices. The service gives them to a request that names none, not even the current one. */
export const discoverNodes = () => send('GET node/list-detail', { client: 'whitelistApiClient' });

export const getNodeSecurityInfo = (query?: Query<'GET node/security-info'>, target?: DeviceTarget) =>
  send('GET node/security-info', { query, target });

export const getProject = () => send('GET vexhub/project');

export const putProject = (body: Body<'PUT vexhub/project'>) => send('PUT vexhub/project', { body });

/** Reads the description of the console itself. */
export const getFeatureDescription = () => send('GET vexhub/feature-description');

// The requests that only the factory's test tool sends.
import type { ListedDevice } from '../client/send';
import { onlyTo, send, type Target } from '../client/send';
import type { Body, Query } from '../contract/index';

export const runFactoryTest = (body: Body<'POST node/factory-test'>, ...device: Target<ListedDevice>) =>
  send('POST node/factory-test', { body, ...onlyTo(...device) });

export const postNodeLinkioTest = (...device: Target<ListedDevice>) => send('POST node/linkio-test', onlyTo(...device));

export const postNodeLcdTest = (body: Body<'POST node/lcd-test'>, ...device: Target<ListedDevice>) =>
  send('POST node/lcd-test', { body, ...onlyTo(...device) });

export const getNodeLtc = (query: Query<'GET node/ltc'>, ...device: Target<ListedDevice>) =>
  send('GET node/ltc', { query, ...onlyTo(...device) });

export const getNodeExtGenlock = (query: Query<'GET node/ext-genlock'>, ...device: Target<ListedDevice>) =>
  send('GET node/ext-genlock', { query, ...onlyTo(...device) });

export const getNodeSubcardVersionMatch = (
  query: Query<'GET node/subcard/version-match'>,
  ...device: Target<ListedDevice>
) => send('GET node/subcard/version-match', { query, ...onlyTo(...device) });

// Tests of the console itself

export const getVideoStationSystemMvrStateList = () => send('GET vexhub/video-station/system/mvr-state-list');

export const putVideoStationSystemMvrSrcSwitch = (body: Body<'PUT vexhub/video-station/system/mvr-src-switch'>) =>
  send('PUT vexhub/video-station/system/mvr-src-switch', { body });

export const putVideoStationAgingtestNotify = (body: Body<'PUT vexhub/video-station/agingtest/notify'>) =>
  send('PUT vexhub/video-station/agingtest/notify', { body });

export const getVideoStationAgingtestResult = (query: Query<'GET vexhub/video-station/agingtest/result'>) =>
  send('GET vexhub/video-station/agingtest/result', { query });

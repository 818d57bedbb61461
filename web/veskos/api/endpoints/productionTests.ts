/*
 * Binds the requests that test a device's hardware and those that test the console itself. Calling
 * a constant sends its request; nothing here keeps results or an order, so a caller that starts a
 * test must also ask for its result.
 */
import { plain, to } from '../client/send';

export const runFactoryTest = to('POST node/factory-test');
export const postNodeLinkioTest = plain('POST node/linkio-test');
export const postNodeLcdTest = to('POST node/lcd-test');
export const getNodeLtc = to('GET node/ltc');
export const getNodeExtGenlock = to('GET node/ext-genlock');
export const getNodeSubcardVersionMatch = to('GET node/subcard/version-match');

// Tests of the console itself

export const getVideoStationSystemMvrStateList = plain('GET vexhub/video-station/system/mvr-state-list');
export const putVideoStationSystemMvrSrcSwitch = to('PUT vexhub/video-station/system/mvr-src-switch');
export const putVideoStationAgingtestNotify = to('PUT vexhub/video-station/agingtest/notify');
export const getVideoStationAgingtestResult = to('GET vexhub/video-station/agingtest/result');

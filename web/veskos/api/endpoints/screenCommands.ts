import { type DeviceTarget, type ListedDevice, type RequestOptions, send } from '../client/send';
import type { Body } from '../contract/index';

export type { ScreenAudio } from '../../foundation/types/screen';

export const requestScreenTake = (body: Body<'POST vexhub/screen/take'>, options?: RequestOptions) =>
  send('POST vexhub/screen/take', { ...options, body });

export const postScreenCut = (body: Body<'POST vexhub/screen/cut'>, options?: RequestOptions) =>
  send('POST vexhub/screen/cut', { ...options, body });

export const postScreenTbar = (body: Body<'POST vexhub/screen/tbar'>, options?: RequestOptions) =>
  send('POST vexhub/screen/tbar', { ...options, body });

export const fetchGlobalSwitchEffect = (device?: ListedDevice) =>
  send('GET screen/global/switch-effect', { target: device });

export const putGlobalSwitchEffect = (body: Body<'PUT screen/global/switch-effect'>, device?: ListedDevice) =>
  send('PUT screen/global/switch-effect', { body, target: device });

export const postScreenPgmEdit = (body: Body<'POST vexhub/screen/pgm-edit'>) =>
  send('POST vexhub/screen/pgm-edit', { body });

export const postScreenFtb = (body: Body<'POST vexhub/screen/ftb'>) => send('POST vexhub/screen/ftb', { body });

export const postScreenFreeze = (body: Body<'POST vexhub/screen/freeze'>) =>
  send('POST vexhub/screen/freeze', { body });

/** Reads where T-bars stand. The query text is like "screenGuids=a&screenGuids=b". */
export const getScreenTbar = (target: DeviceTarget | undefined, queryText: string) =>
  send('GET vexhub/screen/tbar', {
    target,
    query: { screenGuids: new URLSearchParams(queryText).getAll('screenGuids') },
  });

export const putScreenSelect = (body: Body<'PUT screen/select'>, seq?: number, target?: DeviceTarget) =>
  send('PUT screen/select', { body, seq, target });

export const putScreenSelectedPreview = (
  body: Body<'PUT screen/selected/preview'>,
  seq?: number,
  device?: ListedDevice,
) => send('PUT screen/selected/preview', { body, seq, target: device });

export const putScreenResourceLayer = (body: Body<'PUT screen/resource-layer'>, target?: DeviceTarget) =>
  send('PUT screen/resource-layer', { body, target });

export const postScreenBrightness = (body: Body<'POST vexhub/screen/brightness'>, seq?: number) =>
  send('POST vexhub/screen/brightness', { body, seq });

export const postScreenAudio = (body: Body<'POST vexhub/screen/audio'>, seq?: number, target?: DeviceTarget) =>
  send('POST vexhub/screen/audio', { body, seq, target });

import type { DeviceRequestHeaders } from '../client/deviceHeaders';
import { send } from '../client/send';
import type { Body } from '../contract/index';

export type { ScreenAudio } from '../../foundation/types/screen';

export const postScreenPgmEdit = (body: Body<'POST vexhub/screen/pgm-edit'>) =>
  send('POST vexhub/screen/pgm-edit', { body });

export const postScreenFtb = (body: Body<'POST vexhub/screen/ftb'>) => send('POST vexhub/screen/ftb', { body });

export const postScreenFreeze = (body: Body<'POST vexhub/screen/freeze'>) =>
  send('POST vexhub/screen/freeze', { body });

/** The query text reads "screenGuids=a&screenGuids=b". */
export const getScreenTbar = (target: DeviceRequestHeaders | undefined, queryText: string) =>
  send('GET vexhub/screen/tbar', {
    target,
    query: { screenGuids: new URLSearchParams(queryText).getAll('screenGuids') },
  });

export const putScreenGlobalSwap = (body: Body<'PUT screen/global/swap'>) => send('PUT screen/global/swap', { body });

export const putScreenSelect = (body: Body<'PUT screen/select'>, seq?: number, target?: DeviceRequestHeaders) =>
  send('PUT screen/select', { body, seq, target });

export const putScreenSelectedPreview = (body: Body<'PUT screen/selected/preview'>, seq?: number) =>
  send('PUT screen/selected/preview', { body, seq });

export const putScreenResourceLayer = (body: Body<'PUT screen/resource-layer'>, target?: DeviceRequestHeaders) =>
  send('PUT screen/resource-layer', { body, target });

export const postScreenResourceLayer = (body: Body<'POST vexhub/screen/resource-layer'>) =>
  send('POST vexhub/screen/resource-layer', { body });

export const postScreenAudio = (body: Body<'POST vexhub/screen/audio'>, seq?: number, target?: DeviceRequestHeaders) =>
  send('POST vexhub/screen/audio', { body, seq, target });

/*
 * Sends the requests that read, create, rename, change and delete screens, and those for their
 * topology, cabinet groups and canvases. Each function places its arguments in the options of
 * `send`, whose endpoint text also fixes the types of body, query and reply. Only the reading of
 * normal screens alters a reply, by way of `withName`. Depending on the request, a device is given
 * as `target` or within `headers`, or not at all.
 */
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { NormalScreenGroup } from '../../foundation/types/screen';
import type { ServiceRequestHeaders } from '../client/deviceHeaders';
import { type DeviceTarget, type HeaderTarget, type ListedDevice, type Reply, send } from '../client/send';
import { isSuccess } from '../client/serviceReply';
import type { Body, Query } from '../contract/index';

/** Reads the normal screens. With a formatter, one without a name is called "Screen1" in the operator's language. */
export async function getScreenNormalScreen(
  query: Query<'GET vexhub/screen/normal-screen'> | undefined,
  formatMessage?: FormatMessage,
): Promise<Reply<'GET vexhub/screen/normal-screen'>> {
  const reply = await send('GET vexhub/screen/normal-screen', { query });
  // A refused reply is handed on untouched, so callers must still check for success. Without a
  // formatter, empty names stay empty.
  if (!formatMessage || !isSuccess(reply)) return reply;
  // The 1 is fixed and does not count upwards: two screens without a name both become "Screen1".
  const defaultName = `${formatMessage({ id: 'screen-name' })}1`;
  // Copies are made at each level, so the objects of the original reply are not written to.
  return { ...reply, data: { ...reply.data, list: reply.data.list.map((screen) => withName(screen, defaultName)) } };
}

export const getScreenSuperScreen = (query?: Query<'GET vexhub/screen/super-screen'>) =>
  send('GET vexhub/screen/super-screen', { query });

export const fetchScreenDetail = (query?: Query<'GET screen/detail'>, target?: DeviceTarget) =>
  send('GET screen/detail', { query, target });

export const createNormalScreen = (body: Body<'POST vexhub/screen/normal-create'>, seq?: number) =>
  send('POST vexhub/screen/normal-create', { body, seq });

/**
 * The number is taken from the argument, then from the headers, then 0. With `seq` 7 and a header
 * number 3 it is 7, without the argument 3, and without both 0. It stands after the spread so that
 * it wins over the header's own.
 */
export const putScreenCreate = (body: Body<'PUT screen/create'>, headers?: HeaderTarget, seq?: number) =>
  send('PUT screen/create', { body, headers: { ...headers, seq: seq ?? headers?.seq ?? 0 } });

export const postScreenSuperCreate = (body: Body<'POST vexhub/screen/super-create'>, seq?: number) =>
  send('POST vexhub/screen/super-create', { body, seq });

export const postScreenNormalUpdateName = (body: Body<'POST vexhub/screen/normal-update-name'>) =>
  send('POST vexhub/screen/normal-update-name', { body });

export const postScreenSuperUpdateName = (body: Body<'POST vexhub/screen/super-update-name'>) =>
  send('POST vexhub/screen/super-update-name', { body });

export const postScreenNormalUpdate = (body: Body<'POST vexhub/screen/normal-update'>) =>
  send('POST vexhub/screen/normal-update', { body });

export const postScreenSuperUpdate = (body: Body<'POST vexhub/screen/super-update'>) =>
  send('POST vexhub/screen/super-update', { body });

export const postScreenNormalDelete = (body: Body<'POST vexhub/screen/normal-delete'>) =>
  send('POST vexhub/screen/normal-delete', { body });

export const postScreenSuperDelete = (body: Body<'POST vexhub/screen/super-delete'>) =>
  send('POST vexhub/screen/super-delete', { body });

/**
 * The screen is named beside the body, and the device may be left out.
 */
export const putScreenBaseGeneral = (
  body: Body<'PUT screen/base/general'>,
  screenGuid: string,
  device?: ListedDevice,
) => send('PUT screen/base/general', { body, screenGuid, target: device });

export const getScreenTopology = (query?: Query<'GET vexhub/screen/topology'>) =>
  send('GET vexhub/screen/topology', { query });

export const getScreenCabinetGroup = (query?: Query<'GET vexhub/screen/cabinet-group'>) =>
  send('GET vexhub/screen/cabinet-group', { query });

export const postScreenUpdateTopology = (body: Body<'POST vexhub/screen/update-topology'>, seq?: number) =>
  send('POST vexhub/screen/update-topology', { body, seq });

export const postScreenQuickTopology = (body: Body<'POST vexhub/screen/quick-topology'>) =>
  send('POST vexhub/screen/quick-topology', { body });

export const putScreenCabinetGroup = (body: Body<'PUT screen/cabinet-group'>, headers?: HeaderTarget) =>
  send('PUT screen/cabinet-group', { body, headers });

export const putScreenCanvasMapping = (
  body: Body<'PUT vexhub/screen/canvas/mapping'>,
  headers?: ServiceRequestHeaders,
) => send('PUT vexhub/screen/canvas/mapping', { body, headers });

export const postScreenUpdateCanvas = (body: Body<'POST vexhub/screen/update-canvas'>, seq?: number) =>
  send('POST vexhub/screen/update-canvas', { body, seq });

/**
 * Fills in names on two levels, the screen and its entry on each device. An empty name counts as
 * missing, and a missing `deviceList` becomes an empty list.
 */
const withName = (screen: NormalScreenGroup, defaultName: string): NormalScreenGroup => ({
  ...screen,
  name: screen.name || defaultName,
  deviceList: (screen.deviceList ?? []).map((entry) => {
    // An entry with a name is kept as the same object. Any other gets the default, not the name of
    // the whole screen: under a screen "Wide", an unnamed entry becomes "Screen1". Spreading
    // undefined adds nothing, so an entry without `screenInfo` works too.
    const general = entry.screenInfo?.general;
    return general?.name
      ? entry
      : { ...entry, screenInfo: { ...entry.screenInfo, general: { ...general, name: defaultName } } };
  }),
});

import type { DeviceRequestHeaders } from '../client/deviceHeaders';
import { onlyTo, send, type Target } from '../client/send';
import type { Body, Query } from '../contract/index';

export const putNodePtp = (body: Body<'PUT node/ptp'>) => send('PUT node/ptp', { body });

export const postNodeFec = (body: Body<'POST node/fec'>) => send('POST node/fec', { body });

export const postNodeNmos = (body: Body<'POST node/nmos'>) => send('POST node/nmos', { body });

export const getNodeDante = (interfaceId: number | string) =>
  send('GET node/dante', { query: { interfaceId: String(interfaceId) } });

export const postNodeDanteMode = (body: Body<'POST node/dante-mode'>) => send('POST node/dante-mode', { body });

export const postNodeDanteChannel = (body: Body<'POST node/dante_channel'>, seq?: number) =>
  send('POST node/dante_channel', { body, seq });

export const postNodeSenderCapacity = (body: Body<'POST node/sender/capacity'>) =>
  send('POST node/sender/capacity', { body });

export const postNodeBitRate = (body: Body<'POST node/bit/rate'>) => send('POST node/bit/rate', { body });

export const postNodeYuvCompatibility = (body: Body<'POST node/yuv/compatibility'>) =>
  send('POST node/yuv/compatibility', { body });

export const getNodeMvrCard = (slotId: number, nodeId: number, modelId: number) =>
  send('GET node/mvr/card', { query: { slotId, nodeId, modelId } });

export const putNodeMvrCard = (body: Body<'PUT node/mvr/card'>) => send('PUT node/mvr/card', { body });

export const postNodeMvrMode = (body: Body<'POST node/mvr/mode'>) => send('POST node/mvr/mode', { body });

export const getNodeSubcardMode = (
  nodeId: number,
  startSlotId: number,
  endSlotId: number,
  target?: DeviceRequestHeaders,
) => send('GET node/subcard/mode', { query: { nodeId, startSlotId, endSlotId }, target });

export const putNodeSubcardMode = (
  body: Body<'PUT node/subcard/mode'>,
  ...rest: Target | [target: DeviceRequestHeaders | undefined, seq: number]
) => send('PUT node/subcard/mode', { body, ...(rest.length > 0 && onlyTo(rest[0])), seq: rest[1] });

export const putNodeSubcardConnectorCopy = (body: Body<'PUT node/subcard/connector-copy'>) =>
  send('PUT node/subcard/connector-copy', { body });

export const getNodeIpcCard = (query: Query<'GET node/ipc/card'>) => send('GET node/ipc/card', { query });

export const putNodeIpcCard = (body: Body<'PUT node/ipc/card'>) => send('PUT node/ipc/card', { body });

export const postNodeTopologyRouteMode = (
  body: Body<'POST node/topology/route-mode'>,
  target?: DeviceRequestHeaders,
  seq?: number,
) => send('POST node/topology/route-mode', { body, target, seq });

export const putNodeSenderFiberMode = (body: Body<'PUT node/sender-fiber/mode'>) =>
  send('PUT node/sender-fiber/mode', { body });

export const putNodeSenderFiberLoopSwitch = (body: Body<'PUT node/sender-fiber/loop-switch'>) =>
  send('PUT node/sender-fiber/loop-switch', { body });

export const putNodeGenlock = (body: Body<'PUT node/genlock'>) => send('PUT node/genlock', { body });

export const postNodeGenlockInternalFrame = (body: Body<'POST node/genlock/internal-frame'>) =>
  send('POST node/genlock/internal-frame', { body });

export const postNodeGenlockOutput = (body: Body<'POST node/genlock/output'>) =>
  send('POST node/genlock/output', { body });

import { type DeviceTarget, type ListedDevice, onlyTo, send, type Target } from '../client/send';
import type { Body, Query } from '../contract/index';

export const putNodePtp = (body: Body<'PUT node/ptp'>, device?: ListedDevice) =>
  send('PUT node/ptp', { body, target: device });

export const postNodeFec = (body: Body<'POST node/fec'>, device?: ListedDevice) =>
  send('POST node/fec', { body, target: device });

export const getNodeDante = (interfaceId: number | string, device?: ListedDevice) =>
  send('GET node/dante', { query: { interfaceId: String(interfaceId) }, target: device });

export const postNodeDanteMode = (body: Body<'POST node/dante-mode'>, device?: ListedDevice) =>
  send('POST node/dante-mode', { body, target: device });

export const postNodeDanteChannel = (body: Body<'POST node/dante_channel'>, seq?: number, device?: ListedDevice) =>
  send('POST node/dante_channel', { body, seq, target: device });

export const postNodeBitRate = (body: Body<'POST node/bit/rate'>, device?: ListedDevice) =>
  send('POST node/bit/rate', { body, target: device });

export const getNodeMvrCard = (slotId: number, nodeId: number, modelId: number, device?: ListedDevice) =>
  send('GET node/mvr/card', { query: { slotId, nodeId, modelId }, target: device });

export const putNodeMvrCard = (body: Body<'PUT node/mvr/card'>, device?: ListedDevice) =>
  send('PUT node/mvr/card', { body, target: device });

export const postNodeMvrMode = (body: Body<'POST node/mvr/mode'>, device?: ListedDevice) =>
  send('POST node/mvr/mode', { body, target: device });

export const getNodeSubcardMode = (nodeId: number, startSlotId: number, endSlotId: number, target?: DeviceTarget) =>
  send('GET node/subcard/mode', { query: { nodeId, startSlotId, endSlotId }, target });

export const putNodeSubcardMode = (
  body: Body<'PUT node/subcard/mode'>,
  ...rest: Target | [target: DeviceTarget | undefined, seq: number]
) => send('PUT node/subcard/mode', { body, ...(rest.length > 0 && onlyTo(rest[0])), seq: rest[1] });

export const putNodeSubcardConnectorCopy = (body: Body<'PUT node/subcard/connector-copy'>, device?: ListedDevice) =>
  send('PUT node/subcard/connector-copy', { body, target: device });

export const getNodeIpcCard = (query: Query<'GET node/ipc/card'>, device?: ListedDevice) =>
  send('GET node/ipc/card', { query, target: device });

export const putNodeSubcardCapacity = (body: Body<'PUT node/subcard/capacity'>, device?: ListedDevice) =>
  send('PUT node/subcard/capacity', { body, target: device });

export const postNodeTopologyRouteMode = (
  body: Body<'POST node/topology/route-mode'>,
  target?: DeviceTarget,
  seq?: number,
) => send('POST node/topology/route-mode', { body, target, seq });

export const putNodeSenderFiberMode = (body: Body<'PUT node/sender-fiber/mode'>, device?: ListedDevice) =>
  send('PUT node/sender-fiber/mode', { body, target: device });

export const putNodeSenderFiberLoopSwitch = (body: Body<'PUT node/sender-fiber/loop-switch'>, device?: ListedDevice) =>
  send('PUT node/sender-fiber/loop-switch', { body, target: device });

export const putNodeGenlock = (body: Body<'PUT node/genlock'>, device?: ListedDevice) =>
  send('PUT node/genlock', { body, target: device });

export const postNodeGenlockOutput = (body: Body<'POST node/genlock/output'>, device?: ListedDevice) =>
  send('POST node/genlock/output', { body, target: device });

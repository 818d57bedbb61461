import * as v from 'valibot';
import { isRecord } from '../../../../common/isRecord';
import { AccountAccess, type DeviceOccupant } from '../../../foundation/enums/device';
import type { SignalState } from '../../../foundation/enums/interface';
import type { OnOff } from '../../../foundation/enums/screen';
import type { DeviceRecord, ProjectRecord } from '../../../foundation/types/device';
import type { DeviceAccount } from '../../../foundation/types/deviceMaintenance';
import { type EndpointTable, ofDevice, ofService, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, integer, listOf, onOff } from '../fields';
import { DEVICE, PROJECT } from '../records/deviceShapes';
import { ANYTHING, choiceOf, ID, KEY_TEXT, optional, type Shape, shapeOf } from '../records/shape';
import { nodeQuery, ofNode, serialNumbers } from './fields';

type NodeSummary = Pick<DeviceRecord, 'version' | 'authorInfo'> &
  Partial<Pick<DeviceRecord, 'status' | 'nodeId'>> & { database: { version: string } };

/** A device that does not say that it is free may be busy. */
const SUMMARY: Shape<NodeSummary> = shapeOf({
  version: '',
  database: { version: '' },
  authorInfo: ANYTHING,
  status: optional(0),
  nodeId: optional(0),
});

interface DeviceListDetail {
  list: DeviceRecord[];
  /** Whether the devices are simulated. No real service says anything about this. */
  isSimulated?: boolean;
}

const DEVICES: Shape<DeviceListDetail> = shapeOf({ list: [DEVICE] });
const DEVICE_OR_DEVICES = choiceOf<DeviceRecord | DeviceListDetail>((data) =>
  isRecord(data) && !('list' in data) ? DEVICE : DEVICES,
);

/** The requests for finding devices, for getting into them, and for the projects that they belong to. */
export const DEVICE_LIST_ENDPOINTS = {
  'POST system/auth/login': ofDevice({
    body: v.object({ username: v.string(), password: v.string() }),
    reply: returns<{ token: string }>({ token: '' }),
  }),
  'PUT node/login-control': ofDevice({ body: ofNode({ mode: integer, status: onOff }), isInferred: 'path' }),
  'GET node/security-info': ofDevice({
    query: nodeQuery,
    reply: returns<{ securityInfo: { deviceUseMode: OnOff } }>({ securityInfo: { deviceUseMode: 0 } }),
    isInferred: 'path',
  }),
  'GET node/account': ofDevice({
    query: nodeQuery,
    reply: returns<{ list: DeviceAccount[] }>({ list: [{ username: KEY_TEXT, access: ID }] }),
    isInferred: 'path',
  }),
  /** Adds an account. The password is Base64 text, as in a login. */
  'POST node/account': ofDevice({
    body: v.object({ username: filledText, password: filledText, access: v.enum(AccountAccess) }),
    isInferred: 'path',
  }),

  /** Reads the record of a device. Without a device the answer has every device that the service knows. */
  'GET node/list-detail': ofServiceViaDevice({
    timeoutMs: 6000,
    query: nodeQuery,
    reply: returns<DeviceRecord | DeviceListDetail>(DEVICE_OR_DEVICES),
  }),
  'GET node/summary': ofDevice({ query: nodeQuery, reply: returns<NodeSummary>(SUMMARY), isInferred: true }),
  /** The feature description, as XML text. */
  'GET node/config-file': ofDevice({ query: ofNode({ para: v.optional(integer) }), reply: returns<string>(KEY_TEXT) }),

  'GET node/lock': ofDevice({ client: 'sharedApiClient', reply: returns<{ status: DeviceOccupant }>({ status: 0 }) }),
  'POST node/lock': ofDevice({
    timeoutMs: 30_000,
    body: v.object({ lock: onOff, clientId: v.optional(v.string()) }),
    isInferred: true,
  }),

  'GET vexhub/project': ofService({ reply: returns<{ list: ProjectRecord[] }>({ list: [PROJECT] }) }),
  /** Saves a project. An empty `identify` makes a new one. */
  'PUT vexhub/project': ofService({
    body: v.object({ identify: v.string(), name: v.string(), snList: serialNumbers }),
    reply: returns<{ identify: string }>({ identify: '' }),
    isInferred: true,
  }),

  'POST virtual/close': ofDevice({ body: v.optional(v.object({})) }),
  'PUT virtual/subcards': ofDevice({
    timeoutMs: 60_000,
    body: ofNode({ subcards: listOf({ slotId: id, modelId: id, cardType: id }) }),
  }),
  'POST virtual/devices/link-info': ofDevice({
    body: listOf({ sn: v.string(), identify: v.optional(v.string()) }),
    reply: returns<{ sn: string; linkOutStatus: SignalState }[]>([{ sn: KEY_TEXT, linkOutStatus: 0 }]),
    isInferred: true,
  }),
} satisfies EndpointTable;

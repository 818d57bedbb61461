import * as v from 'valibot';
import { SelfCheckType } from '../../../foundation/enums/diagnostics';
import { type FactoryResetStatus, ResetOptionType, RestoreRetainMode } from '../../../foundation/enums/tasks';
import type {
  FirmwarePart,
  NodeStatus,
  SelfCheckInfo,
  UpgradeProgressItem,
} from '../../../foundation/types/deviceMaintenance';
import { type EndpointTable, ofDevice, ofService, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, listOf, onOff } from '../fields';
import { FIRMWARE_PART, NODE_STATUS, SELF_CHECK } from '../records/deviceShapes';
import { optional } from '../records/shape';
import { UPGRADE_PROGRESS } from '../records/taskShapes';
import { nodeQuery, ofNode, serialNumbers } from './fields';

const checkType = v.optional(v.enum(SelfCheckType));

/** The form of an upgrade. `deviceConfigList` is the JSON text of a list of `UpgradeTarget`. */
const upgrade = { timeoutMs: 600_000 } as const;

const logExport = {
  body: v.object({ snList: serialNumbers, exportPath: filledText, fileName: v.optional(v.string()) }),
  isInferred: true,
} as const;

export const MAINTENANCE_ENDPOINTS = {
  'GET node/status': ofDevice({ query: nodeQuery, reply: returns<NodeStatus>(NODE_STATUS) }),
  'GET node/selfcheck': ofDevice({ query: ofNode({ checkType }), reply: returns<SelfCheckInfo>(SELF_CHECK) }),
  'POST node/selfcheck': ofDevice({ timeoutMs: 5000, body: ofNode({ checkType }) }),

  'GET node/version-number': ofDevice({
    query: nodeQuery,
    reply: returns<{ version: string }>({ version: '' }),
    isInferred: true,
  }),
  'GET node/firmware/version': ofDevice({
    query: nodeQuery,
    reply: returns<{ nodeVersion: { parts: FirmwarePart[] } }>({ nodeVersion: { parts: [FIRMWARE_PART] } }),
  }),
  'GET node/upgrade/progress': ofDevice({
    query: nodeQuery,
    reply: returns<{ list: UpgradeProgressItem[] }>(UPGRADE_PROGRESS),
  }),
  /** Upgrades devices. The package comes as `file`, or lies on the service's computer at `packPath`. */
  'POST vexhub/device/upgrade': ofService({ ...upgrade, form: { fields: ['deviceConfigList'] }, isInferred: true }),
  'POST vexhub/device/upgrade-subcard/stream': ofService({
    ...upgrade,
    form: { fields: ['deviceConfigList'], files: ['file'] },
  }),

  'PUT vexhub/logexport': ofServiceViaDevice(logExport),
  'PUT vexhub/logexport/stream': ofServiceViaDevice({ ...logExport, timeoutMs: 6_000_000 }),
  'PUT vexhub/software-log': ofServiceViaDevice({
    body: v.object({ exportPath: filledText, productName: v.string() }),
  }),
  /** Switches the service's own log, which is on while a page waits for a removable disk. */
  'PUT vexhub/software-log/enable': ofServiceViaDevice({
    timeoutMs: 10_000,
    body: v.object({ enable: v.boolean() }),
  }),
  'GET vexhub/system/disk-free-space': ofService({ client: 'sharedApiClient', reply: returns<number>(0) }),

  /** Resets one device. A mode says what it keeps, or options do so in detail. */
  'POST node/factory-reset': ofDevice({
    body: v.union([
      ofNode({ mode: v.enum(RestoreRetainMode) }),
      ofNode({ options: listOf({ type: v.enum(ResetOptionType), para: onOff }) }),
    ]),
    isInferred: true,
  }),
  /** Resets the console's own settings. Devices and projects stay as they are. */
  'POST vexhub/system/factory-reset': ofService({
    client: 'sharedApiClient',
    timeoutMs: 120_000,
    body: v.object({ mode: v.enum(RestoreRetainMode) }),
    isInferred: true,
  }),
  'GET vexhub/system/factory-reset/status': ofService({
    client: 'sharedApiClient',
    timeoutMs: 5000,
    reply: returns<{ status?: FactoryResetStatus }>({ status: optional(0) }),
  }),
} satisfies EndpointTable;

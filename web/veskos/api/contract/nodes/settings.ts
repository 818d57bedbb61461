/*
 * Describes the requests that read and change the settings of a device as a whole, such as power,
 * working mode, clock, fans, network and preview state. Reads mostly send `nodeQuery`, and most
 * changes wrap their fields in `ofNode`, so `nodeId` may be left out of both. Sender capacity, bit
 * rate and route mode use a plain `v.object` and have no `nodeId` field. Bodies follow no single
 * nesting: `node/mode` wants `{ mode: { workMode } }`, whereas `node/layer-mode` takes `layerMode`
 * directly. Changes given a longer `timeoutMs` must keep it when their entry is rebuilt.
 */
import * as v from 'valibot';
import { DeviceWorkMode, FanMode, LayerMode, PowerMode } from '../../../foundation/enums/device';
import { AutoDnsMode, DhcpMode } from '../../../foundation/enums/ports';
import type { NetworkPortLink, UsbLink } from '../../../foundation/types/device';
import type { AntiStatic, DevicePort, ScreenBackup } from '../../../foundation/types/deviceSettings';
import type { EchoEntry } from '../../../foundation/types/echo';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { address, id, integer, listOf, onOff } from '../fields';
import { ECHO_ENTRY, NETWORK_PORT_LINK } from '../records/deviceShapes';
import { ID, optional } from '../records/shape';
import { nodeQuery, ofNode, serialNumbers } from './fields';

/**
 * One definition for four switches: standby, interface location, beacon and YUV compatibility. A
 * field added here becomes part of all four bodies, and a switch that needs its own timeout or
 * field needs its own `ofDevice` call. Standby holds a shallow copy, while the other three keys
 * hold this same object, so writing to one of those entries at run time would change the other two
 * as well. `vexhub/node/beacon` is separate: it addresses several devices through `snList` and
 * also takes a boolean for `enable`. Further down, the two clocks differ in unit: 1_700_000_000
 * from `system/ntp` is 1_700_000_000_000 in `node/clock`, so multiply by 1000 before comparing.
 */
const nodeSwitch = ofDevice({ body: ofNode({ enable: onOff }), isInferred: true });

/** The settings of a device as a whole. */
export const SETTING_ENDPOINTS = {
  'PUT node/general': ofDevice({ body: ofNode({ general: v.object({ name: v.string() }) }), isInferred: true }),
  'PUT node/power': ofDevice({ body: ofNode({ command: v.enum(PowerMode) }), isInferred: true }),
  'PUT node/standby-mode': { ...nodeSwitch },
  'PUT node/mode': ofDevice({
    timeoutMs: 60_000,
    body: ofNode({ mode: v.object({ workMode: v.enum(DeviceWorkMode) }) }),
    isInferred: true,
  }),
  'PUT node/layer-mode': ofDevice({
    timeoutMs: 7000,
    body: ofNode({ layerMode: v.enum(LayerMode) }),
    isInferred: true,
  }),

  'PUT node/interface-location': nodeSwitch,
  'PUT node/beacon': nodeSwitch,
  'POST vexhub/node/beacon': ofServiceViaDevice({
    body: v.object({ enable: v.union([onOff, v.boolean()]), snList: serialNumbers }),
  }),

  'GET node/backup/screen': ofDevice({
    query: nodeQuery,
    reply: returns<ScreenBackup[]>([{ screenId: ID, slave: { sn: '', screenId: 0 } }]),
    isInferred: true,
  }),
  'PUT node/backup/screen': ofDevice({
    body: ofNode({ screens: listOf({ screenId: id, slave: v.object({ sn: v.string(), screenId: id }) }) }),
    isInferred: true,
  }),

  /** The time stamp is in milliseconds. */
  'GET node/clock': ofDevice({
    query: nodeQuery,
    reply: returns<{ time: { timestamp: number; zone: string } }>({ time: { timestamp: ID, zone: '' } }),
  }),
  'PUT node/clock': ofDevice({
    body: ofNode({ time: v.object({ timestamp: id, zone: v.optional(v.string()) }) }),
    isInferred: true,
  }),
  /** The time stamp is in seconds. */
  'GET system/ntp': ofServiceViaDevice({ reply: returns<{ timestamp: number }>({ timestamp: ID }) }),

  'GET node/preference': ofDevice({
    query: nodeQuery,
    reply: returns<{ preference: number }>({ preference: 0 }),
    isInferred: true,
  }),
  'POST node/preference': ofDevice({ timeoutMs: 15_000, body: ofNode({ preference: integer }), isInferred: true }),
  'GET node/fan/mode': ofDevice({
    query: nodeQuery,
    reply: returns<{ mode: FanMode }>({ mode: ID }),
    isInferred: true,
  }),
  'POST node/fan/mode': ofDevice({ body: ofNode({ mode: v.enum(FanMode) }), isInferred: true }),
  'GET node/anti-static': ofDevice({
    query: nodeQuery,
    // The shortest time that can be set.
    reply: returns<AntiStatic>({ enable: 0, duration: 1 }),
    isInferred: true,
  }),
  'POST node/anti-static': ofDevice({
    body: ofNode({ enable: onOff, duration: v.optional(v.number()) }),
    isInferred: true,
  }),

  'GET node/ethernet': ofDevice({
    query: nodeQuery,
    reply: returns<{ ethernet: { infos: DevicePort[] }; network: NetworkPortLink[] }>({
      ethernet: { infos: [{ mac: '', dhcp: 0, ip: '', netmask: '', gateway: '', autoDNS: 0, dns: [''] }] },
      network: [NETWORK_PORT_LINK],
    }),
  }),
  /** Sets the network of a device. An address that another machine has is refused with `addressInUse`. */
  'PUT node/ethernet': ofDevice({
    body: ofNode({
      ethernet: v.object({
        infos: listOf({
          mac: v.optional(v.string()),
          dhcp: v.enum(DhcpMode),
          ip: address,
          netmask: address,
          gateway: address,
          autoDNS: v.enum(AutoDnsMode),
          dns: v.array(address),
        }),
      }),
    }),
    isInferred: true,
  }),
  'GET node/usb': ofDevice({
    query: nodeQuery,
    reply: returns<UsbLink[]>([
      {
        usbIdObj: { slotId: 0, connectorId: 0, type: 0 },
        linkState: 0,
        position: optional(0),
        machineTestState: optional(0),
      },
    ]),
  }),
  /** Reads whether the preview streams run: the status is then 1. */
  'GET node/echo-status': ofDevice({
    query: nodeQuery,
    reply: returns<{ status: number; list: EchoEntry[] }>({ status: 0, list: [ECHO_ENTRY] }),
    isInferred: 'path',
  }),

  'POST node/sender/capacity': ofDevice({ timeoutMs: 60_000, body: v.object({ capacity: id }), isInferred: true }),
  'POST node/bit/rate': ofDevice({ timeoutMs: 60_000, body: v.object({ bitRate: id }), isInferred: true }),
  'POST node/yuv/compatibility': nodeSwitch,
  'POST node/topology/route-mode': ofDevice({ body: v.object({ routeMode: onOff }) }),
} satisfies EndpointTable;

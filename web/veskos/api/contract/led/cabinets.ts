/*
 * Describes the requests that control, save, configure and monitor cabinets. A key joins the HTTP
 * method and the path, so reading and writing `cabinet/config` are two entries. The value holds
 * the schemas for what is sent and, where an answer is read, a sample record of its shape. The
 * path does not settle the route: both `vexhub/cabinet/clear-gray` requests go through `ofDevice`,
 * while the other `vexhub` ones use `ofServiceViaDevice`. `satisfies` checks the table but keeps
 * the exact type of each entry.
 */
import * as v from 'valibot';
import { CabinetDisplayMode, PrestoreImageType } from '../../../foundation/enums/cabinets';
import type { CabinetConfig, CabinetRecord } from '../../../foundation/types/cabinet';
import type { MonitorAlarm } from '../../../foundation/types/monitoring';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf, onOff, recordOf } from '../fields';
import { CABINET, CABINET_CONFIG } from '../records/cabinetShapes';
import { ID, required } from '../records/shape';
import { MONITOR_ALARM } from '../records/wallShapes';
import { cabinetSelection, ids, pixels } from './ledFields';

/**
 * The monitor switches take true and false besides the `onOff` values. A boolean that matches
 * stays a boolean and is not turned into a number here.
 */
const flag = v.union([v.boolean(), onOff]);
/**
 * Several paths share this one object, so the overdrive entry spreads it into a new one before
 * adding `isInferred`. Each entry of `list` needs all three id arrays, even empty ones: cabinet 7
 * alone is `cabinetIDs: [7]` with `netportIDs: []` and `canvasIDs: []`.
 */
const cabinetSwitch = ofServiceViaDevice({ body: v.object({ enable: onOff, ...cabinetSelection }) });
/**
 * Picks whole devices by serial number, not single cabinets. The schema lets an empty `snList`
 * pass, but no empty serial number.
 */
const monitorSwitch = ofServiceViaDevice({ body: v.object({ enable: flag, snList: v.array(filledText) }) });

/**
 * Spelling counts, since the schemas match names exactly: locating takes `netPortID`, but the
 * mapping takes `netportIDs`. A configuration is read for one `cabinetID` and written to a list of
 * `cabinetIDs`, with a width and height of at least 1.
 */
export const CABINET_ENDPOINTS = {
  'GET cabinet/info-v2': ofDevice({ reply: returns<CabinetRecord[]>([CABINET]) }),

  'POST vexhub/cabinet/display-mode': ofServiceViaDevice({
    body: v.object({ mode: v.enum(CabinetDisplayMode), ...cabinetSelection }),
  }),
  'POST vexhub/cabinet/indicator-light-state': cabinetSwitch,
  'POST vexhub/cabinet/bright-decay-enable': cabinetSwitch,
  /** Switches overdrive. No report tells the outcome. */
  'POST vexhub/cabinet/brightness-overdrive': { ...cabinetSwitch, isInferred: 'path' },
  'POST vexhub/cabinet/test-pattern': ofServiceViaDevice({ body: v.object({ mode: id, ...cabinetSelection }) }),
  'POST vexhub/cabinet/prestoreimage': ofServiceViaDevice({
    body: v.object({ abnormalMode: v.literal(1), prestoreImageType: v.enum(PrestoreImageType), ...cabinetSelection }),
  }),
  'POST vexhub/cabinet/gamma': ofServiceViaDevice({
    body: v.object({ gamma: v.object({ gammaValue: id, gammaValueScale: id }), ...cabinetSelection }),
    isInferred: true,
  }),
  'POST vexhub/cabinet/size': ofServiceViaDevice({
    body: v.object({ width: pixels, height: pixels, ...cabinetSelection }),
    isInferred: true,
  }),

  /** Has the cabinets show their port and their place along its cable. */
  'PUT cabinet/device-mapping': ofDevice({ body: v.object({ enable: onOff, canvasIDs: ids }) }),
  'PUT cabinet/netport-mapping': ofDevice({ body: v.object({ enable: onOff, netportIDs: ids }), isInferred: true }),
  'POST cabinet/locate': ofDevice({ body: listOf({ netPortID: id, enable: v.boolean() }) }),

  'PUT cabinet/refresh': ofDevice({ timeoutMs: 30_000, body: v.object({ slotIds: ids }) }),
  'PUT cabinet/restart': ofDevice({ body: v.object({ cabinetIDs: ids }), isInferred: true }),
  /** Saves the parameters into the cabinets. */
  'PUT cabinet/solid': ofDevice({ body: v.object({ type: v.literal(1), screenIds: ids }) }),
  'PUT vexhub/cabinet/solid': ofServiceViaDevice({
    body: v.object({ type: id, list: listOf({ sn: filledText, screenIds: ids }) }),
    isInferred: true,
  }),
  'GET cabinet/config': ofDevice({
    query: v.object({ cabinetID: id }),
    reply: returns<{ cabinetID: number; config: CabinetConfig }>({
      cabinetID: ID,
      config: required(CABINET_CONFIG),
    }),
    isInferred: true,
  }),
  'PUT cabinet/config': ofDevice({
    body: v.object({
      cabinetIDs: ids,
      config: v.object({
        width: pixels,
        height: pixels,
        cabinetDisplayParam: recordOf<CabinetConfig['cabinetDisplayParam']>(),
      }),
    }),
    isInferred: true,
  }),
  'GET vexhub/cabinet/clear-gray': ofDevice({
    reply: returns<{ isNeedClearGray: boolean }>({ isNeedClearGray: false }),
    isInferred: 'path',
  }),
  /** Tells the device that the operator has done the cleaning. */
  'POST vexhub/cabinet/clear-gray': ofDevice({ isInferred: 'path' }),

  /** Reads the alarms of all devices with cabinets. */
  'GET vexhub/monitor/alarm': ofServiceViaDevice({ reply: returns<MonitorAlarm[]>([MONITOR_ALARM]), isInferred: true }),
  'POST vexhub/monitor/error-bit-enable': monitorSwitch,
  'POST vexhub/monitor/fan-enable': monitorSwitch,
  'POST vexhub/monitor/cabinet/error-bit/delete': ofServiceViaDevice({
    body: v.object({ list: listOf({ sn: filledText, cabinetIDs: ids }) }),
  }),
} satisfies EndpointTable;

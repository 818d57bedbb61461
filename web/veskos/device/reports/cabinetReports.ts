/*
 * Turns reports about cabinets, their alarms, multi-cards and screen relays into changes of device
 * sections. For display settings, a handler maker pairs a schema with a function that turns the
 * body into a patch, and changeDisplayParams merges this patch into the cabinets concerned.
 * Settings that can be lost at power-off also enter the device in `needHardenSns`. Alarms bypass
 * the display path and change the measured values directly, while relay reports change the plan
 * attributes of screens.
 */
import * as v from 'valibot';
import { id, recordOf } from '../../api/contract/fields';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { CabinetDisplayMode } from '../../foundation/enums/cabinets';
import { AlarmKind } from '../../foundation/enums/monitoring';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { reportLogger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { CabinetDisplayParam, CabinetRecord } from '../../foundation/types/cabinet';
import type { MultiCard, PlanAttributes } from '../../foundation/types/schedule';
import { BRIGHTNESS_RATIO_SCALE } from '../cabinets/brightnessScale';
import { deviceManager } from '../core/DeviceManager';
import { changeEach } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { aboutSection, type BodySchema, changesSection, logged, wholeRecord } from './readReport';
import { isOwnReport, type ReportHandlers } from './reportBus';

/** The cabinets that a report is about. Without ids it is about all cabinets of the device. */
const cabinets = { cabinetIDs: v.nullish(v.array(v.number()), []) };

/** Changes the cabinets with these ids, or all when there are none. */
function changeCabinets(
  sn: string,
  cabinetIDs: readonly number[],
  change: (old: CabinetRecord) => CabinetRecord,
): void {
  // An empty list means every cabinet, so a caller must not pass one to mean none: [] changes all,
  // [3] only the cabinet with id 3.
  const ids = new Set(cabinetIDs);
  // A section with `bcpList` is not a plain list of cabinets that changeEach could walk, so it is
  // returned as it is.
  deviceManager.changeDeviceSection(sn, Key.cabinetList, (list) =>
    'bcpList' in list
      ? list
      : changeEach(list, (old) => (ids.size === 0 || ids.has(old.cabinetID) ? change(old) : old)),
  );
}

function changeDisplayParams(sn: string, cabinetIDs: readonly number[], param: Patch<CabinetDisplayParam>): void {
  // Kept from before the change, because the reference is compared afterwards to find out whether
  // a new list was stored.
  const before = deviceManager.getDeviceStoreByKey(sn, Key.cabinetList);
  changeCabinets(sn, cabinetIDs, (cabinet) => mergeReported(cabinet, { cabinetDisplayParam: param }));
  // A report that leaves the same list in place ends here, so repeated values do not fill the log.
  if (deviceManager.getDeviceStoreByKey(sn, Key.cabinetList) === before) return;
  if (param.brightness) reportLogger.info('更新亮度：', { sn, cabinetIDs, ...param });
  if (param.gamma) reportLogger.info('更新箱体gamma：', { sn, cabinetIDs, ...param });
}

/**
 * `cabinetIDs` can be relied on here because the shared `cabinets` fields turn a missing or null
 * list into [].
 */
const setsCabinets = <Body extends { cabinetIDs: number[] }>(
  schema: BodySchema<Body>,
  toParam: (body: Body) => Patch<CabinetDisplayParam>,
) => aboutSection(Key.cabinetList, schema, (sn, body) => changeDisplayParams(sn, body.cabinetIDs, toParam(body)));

/**
 * Makes a handler like the one above, for a setting that the cabinets lose at power-off unless it is made permanent.
 * That is up to the console that has changed it, so only this console notes the device.
 */
const setsUnsavedCabinets = <Body extends { cabinetIDs: number[] }>(
  schema: BodySchema<Body>,
  toParam: (body: Body) => Patch<CabinetDisplayParam>,
) =>
  aboutSection(Key.cabinetList, schema, (sn, body, { protocolHeader }) => {
    changeDisplayParams(sn, body.cabinetIDs, toParam(body));
    // Read when the report arrives, not when the handler is made. An older set would drop the
    // devices noted since then.
    const { needHardenSns, setNeedHardenSns } = useDeviceListStore.getState();
    // A copy is stored instead of changing the set in place, so that the store sees a new value. A
    // device already noted causes no update.
    if (isOwnReport(protocolHeader) && !needHardenSns.has(sn)) setNeedHardenSns(new Set(needHardenSns).add(sn));
  });

/**
 * The plan attributes are keyed by screen id, so entries are turned into one patch of that shape:
 * { screenId: 2, mode: 1 } becomes { 2: { relay: { adjustMode: 1 } } }.
 */
const setsRelays = <Entry extends { screenId: number }>(
  entry: BodySchema<Entry>,
  toRelay: (entry: Entry) => Partial<PlanAttributes['relay']>,
) =>
  changesSection(Key.commonPlanAttr, v.array(entry), (old, entries) => {
    if (!old) return old;
    // Screens without stored attributes are left out, since merging them could create entries with
    // nothing but a relay.
    const known = entries.filter(({ screenId }) => screenId in old);
    // If a report names a screen twice, the later entry wins, as Object.fromEntries keeps the last
    // value of a key.
    return mergeReported(old, Object.fromEntries(known.map((one) => [one.screenId, { relay: toRelay(one) }])));
  });

/** The body of an alarm report, which may have the alarms of several devices. */
const ALARMS = v.array(
  v.object({
    sn: v.string(),
    monitorAlarmInfo: v.object({
      records: v.array(v.object({ kind: v.string(), value: v.number(), cabinetID: v.optional(id) })),
    }),
  }),
);

/** The field of a cabinet that has the measured value. */
const MEASURES: Record<string, keyof CabinetRecord['monitor']> = {
  [AlarmKind.temperature]: 'temperature',
  [AlarmKind.voltage]: 'voltage',
  [AlarmKind.bitError]: 'errorBits',
};

/**
 * Shared by the indicator light and slow start reports, which differ only in the field that their
 * patches fill.
 */
const SWITCH = v.object({ ...cabinets, enable: id });

/**
 * A brightness report with a missing or zero `ratioScale` gets BRIGHTNESS_RATIO_SCALE, so the
 * stored ratio has a scale to be read against.
 */
export const cabinetReportHandlers: ReportHandlers = {
  [Tag.cabinetIndicatorLightTag]: setsUnsavedCabinets(SWITCH, ({ enable }) => ({ indicatorLightState: enable })),
  [Tag.cabinetSlowStartTag]: setsUnsavedCabinets(SWITCH, ({ enable }) => ({ brightDecayEnable: enable })),
  [Tag.cabinetPrestoreImageTag]: setsUnsavedCabinets(
    v.object({ ...cabinets, prestoreImageType: id }),
    ({ prestoreImageType }) => ({
      cableDisconnected: prestoreImageType,
    }),
  ),
  [Tag.cabinetBrightnessTag]: setsCabinets(
    v.object({ ...cabinets, brightness: recordOf<CabinetDisplayParam['brightness']>() }),
    ({ brightness: { ratio, ratioScale, nit } }) => ({
      brightness: { ratio, ratioScale: ratioScale || BRIGHTNESS_RATIO_SCALE, nit },
    }),
  ),
  [Tag.cabinetGammaTag]: setsCabinets(
    v.object({ ...cabinets, gamma: recordOf<CabinetDisplayParam['gamma']>() }),
    ({ gamma }) => ({ gamma }),
  ),
  [Tag.cabinetDisplayModeTag]: setsCabinets(
    v.object({ ...cabinets, mode: v.enum(CabinetDisplayMode) }),
    ({ mode }) => ({ displayMode: mode }),
  ),
  [Tag.cabinetAlarmTag]: aboutSection(Key.cabinetList, ALARMS, (_, alarms) => {
    // Each entry names its own device, so the serial number that the handler is given is ignored.
    for (const { sn, monitorAlarmInfo } of alarms) {
      for (const { kind, value, cabinetID } of monitorAlarmInfo.records) {
        const field = MEASURES[kind];
        // A kind outside MEASURES has no field to write to. The id is compared with undefined, so
        // a cabinet with id 0 is not skipped.
        if (!field || cabinetID === undefined) continue;
        // With kind AlarmKind.voltage, value 4 and cabinetID 7, cabinet 7 gets { monitor: {
        // voltage: 4 } }. The list passed on has exactly one id, so an alarm cannot spread to all
        // cabinets.
        changeCabinets(sn, [cabinetID], (cabinet) => mergeReported(cabinet, { monitor: { [field]: value } }));
      }
    }
  }),
  [Tag.multiCardTag]: changesSection(
    Key.multiCardList,
    v.array(wholeRecord<MultiCard>({ multiCardId: id, channels: v.array(v.unknown()) })),
    (_, cards) => cards,
  ),
  [Tag.screenRelayModeTag]: logged(
    '继电器模式上报',
    setsRelays(v.object({ screenId: id, mode: id }), ({ mode }) => ({ adjustMode: mode })),
  ),
  [Tag.screenStartDelayTag]: logged(
    '继电器启动延时上报',
    setsRelays(v.object({ screenId: id, startDelayTime: v.number() }), ({ startDelayTime }) => ({
      startDelay: startDelayTime,
    })),
  ),
};

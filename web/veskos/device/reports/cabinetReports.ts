import * as v from 'valibot';
import { id, recordOf } from '../../api/contract/fields';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { CabinetDisplayParam } from '../../foundation/types/cabinet';
import type { PlanAttributes } from '../../foundation/types/schedule';
import { deviceManager } from '../core/DeviceManager';
import { changeEach } from './listChanges';
import { mergeReported } from './mergeReported';
import { aboutSection, type BodySchema, changesSection, logged } from './readReport';
import { isOwnReport, type ReportHandlers } from './reportBus';

/** The cabinets that a report is about. Without ids it is about all cabinets of the device. */
const cabinets = { cabinetIDs: v.nullish(v.array(v.number()), []) };

const setsCabinets = <Body extends { cabinetIDs: number[] }>(
  schema: BodySchema<Body>,
  toParam: (body: Body) => Partial<CabinetDisplayParam>,
) =>
  aboutSection(Key.cabinetList, schema, (sn, body, { protocolHeader }) => {
    const ids = new Set(body.cabinetIDs);
    const patch = { cabinetDisplayParam: toParam(body) };
    deviceManager.changeDeviceSection(sn, Key.cabinetList, (list) =>
      'bcpList' in list
        ? list
        : changeEach(list, (old) => (ids.size === 0 || ids.has(old.cabinetID) ? mergeReported(old, patch) : old)),
    );
    // A changed setting of a cabinet still has to be made permanent. That is up to the console that has changed it, so
    // only this console notes the device.
    const { needHardenSns, setNeedHardenSns } = useDeviceListStore.getState();
    if (isOwnReport(protocolHeader) && !needHardenSns.has(sn)) setNeedHardenSns(new Set(needHardenSns).add(sn));
  });

const setsRelays = <Entry extends { screenId: number }>(
  entry: BodySchema<Entry>,
  toRelay: (entry: Entry) => Partial<PlanAttributes['relay']>,
) =>
  changesSection(Key.commonPlanAttr, v.array(entry), (old, entries) => {
    if (!old) return old;
    const known = entries.filter(({ screenId }) => screenId in old);
    return mergeReported(old, Object.fromEntries(known.map((one) => [one.screenId, { relay: toRelay(one) }])));
  });

const SWITCH = v.object({ ...cabinets, enable: id });

export const cabinetReportHandlers: ReportHandlers = {
  [Tag.cabinetIndicatorLightTag]: setsCabinets(SWITCH, ({ enable }) => ({ indicatorLightState: enable })),
  [Tag.cabinetSlowStartTag]: setsCabinets(SWITCH, ({ enable }) => ({ brightDecayEnable: enable })),
  [Tag.cabinetPrestoreImageTag]: setsCabinets(
    v.object({ ...cabinets, prestoreImageType: id }),
    ({ prestoreImageType }) => ({
      cableDisconnected: prestoreImageType,
    }),
  ),
  [Tag.cabinetBrightnessTag]: setsCabinets(
    v.object({ ...cabinets, brightness: recordOf<CabinetDisplayParam['brightness']>() }),
    ({ brightness }) => ({ brightness }),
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

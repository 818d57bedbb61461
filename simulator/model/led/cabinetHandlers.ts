/*
 * Answers the page's requests about cabinets: display parameters, size and configuration, mapping,
 * maintenance work and monitoring. Simple parameters are written at once by handlers that
 * displaySetter and monitorSetter make. Changes of size or configuration go through
 * configureCabinets, and refresh and solidify through workFor, which hold the device for a while.
 * Error bits are cleared by way of measure, so that the alarm log follows the reading.
 */
import type { CABINET_ENDPOINTS } from '../../../web/veskos/api/contract/led/cabinets';
import type { CabinetSelection } from '../../../web/veskos/api/contract/led/ledFields';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { AlarmKind } from '../../../web/veskos/foundation/enums/monitoring';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { CabinetConfig, CabinetDisplayParam } from '../../../web/veskos/foundation/types/cabinet';
import { workFor } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { getScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { measure } from './alarms';
import {
  type CabinetShare,
  getCabinet,
  getCanvas,
  getNetPort,
  getWritable,
  idsOf,
  selectCabinets,
  shareOf,
} from './lookups';
import { mapPlaces, rehang } from './placement';
import { CABINET_WORK_MS, reshapeCabinets, workOnCabinets } from './workOnCabinets';

export const cabinetHandlers: Handlers<typeof CABINET_ENDPOINTS> = {
  'GET cabinet/info-v2': ({ device }) => {
    // The places are worked out once for the device and then merged into each cabinet. A cabinet
    // without a place keeps its own fields and gains none.
    const places = mapPlaces(device);
    return device.cabinetList.map((cabinet) => ({ ...cabinet, ...places.get(cabinet.cabinetID) }));
  },

  'POST vexhub/cabinet/display-mode': displaySetter('mode', 'displayMode', DeviceReportTag.cabinetDisplayModeTag),
  'POST vexhub/cabinet/indicator-light-state': displaySetter(
    'enable',
    'indicatorLightState',
    DeviceReportTag.cabinetIndicatorLightTag,
  ),
  'POST vexhub/cabinet/bright-decay-enable': displaySetter(
    'enable',
    'brightDecayEnable',
    DeviceReportTag.cabinetSlowStartTag,
  ),
  'POST vexhub/cabinet/brightness-overdrive': (step) => {
    for (const { cabinets } of selectCabinets(step, step.body)) {
      for (const { cabinetBaseInfo, cabinetDisplayParam } of cabinets) {
        const { brightnessCorrPre, brightnessCorrAfter } = cabinetDisplayParam.brightnessOverdrive;
        // Overdrive needs both a cabinet that supports it and a brightness before correction that
        // is higher than the one after, since that difference is the reserve.
        const hasReserve = cabinetBaseInfo.functionTable.brightnessOverdrive && brightnessCorrPre > brightnessCorrAfter;
        // Switching off is possible without a reserve. The check sits inside the loop, so cabinets
        // before the refused one have already been changed in this step.
        if (step.body.enable && !hasReserve) refuse('a cabinet has no brightness in reserve');
        cabinetDisplayParam.brightnessOverdrive.brightnessOverdrive = step.body.enable;
        // Without overdrive the brightness may not stay above the normal maximum, so it is cut
        // back in the same step.
        if (!step.body.enable) endOverdrive(cabinetDisplayParam);
      }
    }
  },
  'POST vexhub/cabinet/prestoreimage': displaySetter(
    'prestoreImageType',
    'cableDisconnected',
    DeviceReportTag.cabinetPrestoreImageTag,
  ),
  'POST vexhub/cabinet/gamma': displaySetter('gamma', 'gamma', DeviceReportTag.cabinetGammaTag),
  'POST vexhub/cabinet/test-pattern': displaySetter('mode', 'testPattern'),

  'POST vexhub/cabinet/size': (step) => {
    const { width, height } = step.body;
    for (const share of selectCabinets(step, step.body)) {
      // Width and height are picked out one by one, because whatever is in this object gets
      // assigned to the cabinet; the selection lists of the body must not end up there.
      configureCabinets(step, share, DeviceBusinessState.isCabinetSizeSetting, { width, height });
    }
  },

  'PUT cabinet/device-mapping': ({ device, body: { enable, canvasIDs } }) => {
    // All canvases are looked up before anything is switched, so one unknown id leaves the mapping
    // as it was.
    const ids = canvasIDs.map((id) => getCanvas(device, id).canvasID);
    switchIds(device, 'canvasIDs', ids, Boolean(enable));
  },
  'PUT cabinet/netport-mapping': ({ device, body: { enable, netportIDs } }) => {
    const ids = netportIDs.map((id) => getNetPort(device, id).netportID);
    switchIds(device, 'netportIDs', ids, Boolean(enable));
  },
  'POST cabinet/locate': ({ device, body }) => {
    // The entries are applied in order, each with its own switch, so the last one wins when a port
    // is named twice.
    for (const { netPortID, enable } of body) {
      switchIds(device, 'locatedPortIDs', [getNetPort(device, netPortID).netportID], enable);
    }
  },

  'PUT cabinet/refresh': (step) => {
    const { device, body } = step;
    const unknown = body.slotIds.find((id) => !device.subcardList.some(({ slotId }) => slotId === id));
    // Compared with undefined because an unknown slot 0 would count as false and slip through a
    // plain truth test.
    if (unknown !== undefined) refuse(`no card in slot ${unknown}`);
    workFor(step, device, DeviceBusinessState.isRecvCardRefresh, CABINET_WORK_MS);
  },
  'PUT cabinet/restart': (step) =>
    workOnCabinets(
      step,
      shareOf(step.device, step.body.cabinetIDs),
      DeviceBusinessState.isReceiveCardRestart,
      clearErrorBits,
    ),
  'PUT cabinet/solid': (step) => solidify(step, step.device, step.body.screenIds),
  'PUT vexhub/cabinet/solid': (step) => {
    // Each entry names its own device, so one request can hold several.
    for (const { sn, screenIds } of step.body.list) solidify(step, step.getDevice(sn), screenIds);
  },

  'GET cabinet/config': ({ device, query }) => {
    const { cabinetID, width, height, cabinetDisplayParam } = getCabinet(device, query.cabinetID);
    // The config has the shape that the PUT below takes, so what is read from one cabinet can be
    // sent to others as it is.
    return { cabinetID, config: { width, height, cabinetDisplayParam } };
  },
  'PUT cabinet/config': (step) => {
    const { width, height, cabinetDisplayParam } = step.body.config;
    const share = shareOf(step.device, step.body.cabinetIDs);
    configureCabinets(step, share, DeviceBusinessState.isRecvCardConfig, { width, height, cabinetDisplayParam });
  },

  'GET vexhub/cabinet/clear-gray': ({ device: { isNeedClearGray } }) => ({ isNeedClearGray }),
  'POST vexhub/cabinet/clear-gray': ({ device }) => {
    device.isNeedClearGray = false;
  },

  'GET vexhub/monitor/alarm': ({ state }) =>
    Object.values(state.devices)
      .filter(({ cabinetList }) => cabinetList.length > 0)
      .map(({ baseInfo: { sn }, monitorAlarmInfo, deviceMonitorConfig }) => ({
        sn,
        monitorAlarmInfo,
        settings: deviceMonitorConfig,
      })),
  'POST vexhub/monitor/error-bit-enable': monitorSetter('isErrorBitOn'),
  'POST vexhub/monitor/fan-enable': monitorSetter('isFanOn'),
  'POST vexhub/monitor/cabinet/error-bit/delete': (step) => {
    // An entry without error bits is harmless: measure stores the zero again and raises nothing.
    for (const { sn, cabinetIDs } of step.body.list) clearErrorBits(step, shareOf(getWritable(step, sn), cabinetIDs));
  },
};

/** Sends a configuration to cabinets. The device is held in the state while they take it. */
export function configureCabinets(
  step: Step,
  share: CabinetShare,
  status: DeviceBusinessState,
  config: Partial<CabinetConfig>,
): void {
  // Just the keys that are present get assigned, so a size change leaves the display parameters
  // alone. Object.assign is shallow: without a snapshot for each cabinet, they would all hold the
  // same cabinetDisplayParam object. The rehang follows the assignment because it has to see the
  // new size.
  const wanted = snapshot(config);
  reshapeCabinets(step, share, status, (device, cabinet) => rehang(device, Object.assign(cabinet, snapshot(wanted))));
}

/** Makes a handler that sets one parameter of the cabinets. The report names the parameter as the body does. */
function displaySetter<Field extends string, Param extends keyof CabinetDisplayParam>(
  field: Field,
  param: Param,
  tag?: DeviceReportTag,
) {
  return (step: Step & { body: CabinetSelection & Record<Field, CabinetDisplayParam[Param]> }): void => {
    const sent: Record<Field, CabinetDisplayParam[Param]> = step.body;
    // The name in the body and the name in the cabinet can differ: prestoreImageType is stored as
    // cableDisconnected, and the report still says prestoreImageType.
    const value = sent[field];
    for (const { device, cabinets } of selectCabinets(step, step.body)) {
      for (const { cabinetDisplayParam } of cabinets) cabinetDisplayParam[param] = snapshot(value);
      // One report goes out per device, with the ids of its chosen cabinets. A setter made without
      // a tag, like the one for the test pattern, changes the cabinets silently.
      if (tag) step.report(device, tag, { cabinetIDs: idsOf(cabinets), [field]: value });
    }
  };
}

function monitorSetter(setting: keyof DeviceState['deviceMonitorConfig']) {
  return (step: Step & { body: { enable: boolean | number; snList: string[] } }): void => {
    // The switch may arrive as 0 or 1, while the configuration holds booleans.
    for (const sn of step.body.snList) getWritable(step, sn).deviceMonitorConfig[setting] = Boolean(step.body.enable);
  };
}

function switchIds(
  { deviceMapping }: DeviceState,
  kind: keyof DeviceState['deviceMapping'],
  ids: number[],
  isOn: boolean,
) {
  // The named ids are taken out first in either case, so switching on twice adds no second entry.
  // With [1, 2] stored, switching 1 off leaves [2], and switching 1 on gives [2, 1].
  const others = deviceMapping[kind].filter((id) => !ids.includes(id));
  deviceMapping[kind] = isOn ? [...others, ...ids] : others;
}

function solidify(step: Step, device: DeviceState, screenIds: number[]): void {
  // The result is dropped; the call is there for the lookup itself, which has to come before the
  // device is held.
  for (const screenId of screenIds) getScreen(device, screenId);
  workFor(step, device, DeviceBusinessState.isCabinetParamsFixed, CABINET_WORK_MS);
}

function clearErrorBits(step: Step, { device, cabinets }: CabinetShare): void {
  // Going through measure rather than writing the zero directly also resets the alarm counts and
  // logs the return to normal.
  for (const cabinet of cabinets) measure(step, device, cabinet, AlarmKind.bitError, 0);
}

/** Brings cabinets that are brighter than full brightness back to that. */
function endOverdrive({ brightness, peakBrightness }: CabinetDisplayParam): void {
  // Lower values stay: with a scale of 100, a ratio of 120 becomes 100 and one of 80 remains 80.
  brightness.ratio = Math.min(brightness.ratio, brightness.ratioScale);
  brightness.nit = Math.min(brightness.nit, peakBrightness.value);
}

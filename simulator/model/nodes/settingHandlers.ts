/*
 * Answers the requests that read or change settings of a device as a whole, such as its name,
 * power, modes, clock and network port. Simple changes are written into the device record and
 * reported at once. Mode and capacity switches take simulated time: workFor gets a busy state, a
 * duration and a callback that makes the change, and step.later sends the reports that must follow
 * it. Settings that are merely stored and read back go through the pair of recall and keep.
 */
import type { SETTING_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/settings';
import { DeviceBusinessState, DeviceWorkMode, FanMode, PowerMode } from '../../../web/veskos/foundation/enums/device';
import { UsbLinkState, UsbPosition } from '../../../web/veskos/foundation/enums/diagnostics';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerModeSwitchResult } from '../../../web/veskos/foundation/enums/tasks';
import { reportBaseInfo, requireFree, requireWritable, setStatus, workFor } from '../deviceStatus';
import { evenWhileBusy, type Handlers } from '../handler';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { keep, recall } from '../keptSettings';
import { reportLayerList } from '../layers/layerReports';
import { refuse } from '../Refusal';
import { getScreen } from '../screens/lookups';
import { reportScreenList } from '../screens/screenRecords';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { MAIN_SLOT } from './deviceModels';
import { applyPort } from './devicePort';
import { readEcho } from './echo';
import { goDown, RESTART_MS, SWITCHED_OFF_MS } from './power';
import { tellProgress } from './tellProgress';

/**
 * One duration serves the work, its progress and the reports after it. With different values, a
 * report could show the device before its switch is done.
 */
const MODE_SWITCH_MS = 3000;
/** The USB ports, in the order of their connector ids. */
const USB_PORTS = [
  [InterfaceType.USB3, UsbPosition.front],
  [InterfaceType.USB2, UsbPosition.back],
  [InterfaceType.TYPE_C, UsbPosition.front],
] as const;

export const settingHandlers: Handlers<typeof SETTING_ENDPOINTS> = {
  'PUT node/general'({ body: { general }, device, report }) {
    device.baseInfo.deviceName = general.name;
    report(device, DeviceReportTag.renameDeviceTag, { deviceName: general.name, general: { name: general.name } });
  },

  'PUT node/power': evenWhileBusy((step) =>
    goDown(step, requireIdle(step.device), step.body.command === PowerMode.restart ? RESTART_MS : SWITCHED_OFF_MS),
  ),

  'PUT node/standby-mode': evenWhileBusy((step) => {
    // Waking is the same request with enable off and leads back to businessFree. It depends on
    // requireIdle, which lets a device in standby through.
    const status = step.body.enable ? DeviceBusinessState.isStandby : DeviceBusinessState.businessFree;
    setStatus(step, requireIdle(step.device), status);
  }),

  'PUT node/mode'(step) {
    const { workMode } = step.body.mode;
    // The later callback takes along only the serial number and looks the device up again, so that
    // it reports the record as it is by then.
    const { sn, mode } = step.device.baseInfo;
    // Has to come before workFor, or a device without work modes would become busy for a switch it
    // cannot make.
    if (!mode) refuse('the device has no work modes');
    workFor(step, step.device, DeviceBusinessState.theDeviceModeIsSwitched, MODE_SWITCH_MS, (_, { baseInfo }) => {
      baseInfo.mode = { workMode };
    });
    // These reports come late, because the console loads nothing from a device that is still busy.
    step.later(MODE_SWITCH_MS, (then) => {
      // A splicing device always runs the key frames of a preset.
      const enable = workMode === DeviceWorkMode.splicer ? OnOff.on : OnOff.off;
      then.report(then.getDevice(sn), DeviceReportTag.presetKeyFrameStatusTag, { enable });
      reportInterfaces(then, then.getDevice(sn));
      reportScreenList(then, then.getDevice(sn));
    });
  },

  'PUT node/layer-mode'(step) {
    const { layerMode } = step.body;
    const { sn } = step.device.baseInfo;
    workFor(step, step.device, DeviceBusinessState.layerModeSwitch, MODE_SWITCH_MS, (then, device) => {
      const { switchFailed, switchSuccess } = LayerModeSwitchResult;
      const result = device.failsLayerMode ? switchFailed : switchSuccess;
      // A failed switch leaves the former layer mode in place. It is still reported with rate 100,
      // because the work has ended either way.
      if (result === switchSuccess) device.baseInfo.layerMode = layerMode;
      // The flag is used up by one switch, so the next one succeeds unless the flag is set again.
      device.failsLayerMode = false;
      then.report(device, DeviceReportTag.layerModeSwitchTag, { result, rate: 100 });
    });
    // These reports carry a rate but no result, which comes only with the last report above. At
    // one report every 500 ms, the 3000 ms give the rates 0, 16, 33, 50, 66 and 83.
    tellProgress(step, step.device, MODE_SWITCH_MS, ({ report }, device, rate) =>
      report(device, DeviceReportTag.layerModeSwitchTag, { rate }),
    );
    // The layers are reported after the wait, from the record found then, and not as they are when
    // the request arrives.
    step.later(MODE_SWITCH_MS, (then) => reportLayerList(then, then.getDevice(sn)));
  },

  'PUT node/interface-location': setSwitch('location'),
  'PUT node/beacon': setSwitch('deviceBeacon'),
  'POST vexhub/node/beacon'(step) {
    // This request carries a boolean, but the handler from setSwitch stores the body's value as it
    // is, so it is translated first.
    const body = { enable: step.body.enable ? OnOff.on : OnOff.off };
    // Both maps run over the whole list before the loop starts, so a refusal for one device comes
    // before the first beacon is changed.
    for (const device of step.body.snList.map(step.getDevice).map(requireWritable)) {
      // Reuses the handler of the single device, with the device and body of the request replaced
      // by those for this entry.
      setSwitch('deviceBeacon')({ ...step, device, body });
    }
  },

  'GET node/backup/screen': ({ device }) => device.backupDeviceScreen,
  'PUT node/backup/screen'(step) {
    const { device, body } = step;
    for (const { screenId, slave } of body.screens) {
      // The screens are looked up on both sides for the check alone; the results are not used.
      getScreen(device, screenId);
      getScreen(step.getDevice(slave.sn), slave.screenId);
      if (slave.sn === device.baseInfo.sn) refuse('a device cannot be its own backup');
    }
    // The list replaces the former one as a whole, so a screen left out loses its backup and an
    // empty list clears them all.
    device.backupDeviceScreen = body.screens;
    reportBaseInfo(step, device);
  },

  'GET node/clock': ({ device: { clockInfo }, machine }) => ({
    time: { timestamp: machine.now() + clockInfo.offsetMs, zone: clockInfo.zone },
  }),
  'PUT node/clock'({ body: { time }, device, machine }) {
    // Stores the distance to the machine's clock, so the device's time runs on. If the machine
    // reads 5000 and 1000 is set, the offset is -4000, and a read 25 ms later gives 1025. Without
    // a zone in the request the former one stays.
    device.clockInfo = { offsetMs: time.timestamp - machine.now(), zone: time.zone ?? device.clockInfo.zone };
  },
  'GET system/ntp': ({ machine, state: { clockShiftMs = 0 } }) => ({
    timestamp: Math.floor((machine.now() + clockShiftMs) / 1000),
  }),

  'GET node/preference': recall('preference', { preference: 0 }),
  'POST node/preference': keep('preference'),
  'GET node/fan/mode': recall('fanMode', { mode: FanMode.power }),
  'POST node/fan/mode': keep('fanMode'),
  'GET node/anti-static': recall('antiStatic', { enable: OnOff.off, duration: 3 }),
  'POST node/anti-static': keep('antiStatic'),

  'GET node/ethernet': ({ device: { baseInfo, networkPort } }) => ({
    ethernet: { infos: [{ mac: baseInfo.mac, ...networkPort }] },
    network: baseInfo.network,
  }),
  'PUT node/ethernet'({ state, device, body: { ethernet } }) {
    // Only the first entry counts. With an empty list, wanted is undefined and the refusal comes
    // before applyPort is called.
    const [wanted] = ethernet.infos;
    device.networkPort = applyPort(state, device, wanted ?? refuse('no settings for the port'));
  },

  'GET node/usb': ({ device }) =>
    USB_PORTS.map(([type, position], connectorId) => ({
      usbIdObj: { slotId: MAIN_SLOT, connectorId, type },
      linkState: device.bench.cables.includes('usb') ? UsbLinkState.link : UsbLinkState.noLink,
      position,
    })),

  'GET node/echo-status': ({ device }) => readEcho(device),

  'POST node/sender/capacity'(step) {
    const { capacity } = step.body;
    // Called only for its refusal: a device without sender information must be turned away now,
    // not after it has been busy for the whole duration.
    getSenderInfo(step.device);
    workFor(step, step.device, DeviceBusinessState.isCapacitySwitch, MODE_SWITCH_MS, (_, device) => {
      getSenderInfo(device).capacity = capacity;
    });
  },

  'POST node/bit/rate'({ body: { bitRate }, device, report }) {
    device.baseInfo.bitRate = bitRate;
    report(device, DeviceReportTag.bitRateTag, { bitRate });
  },

  'POST node/yuv/compatibility': setSwitch('yuvCompatibility'),

  'POST node/topology/route-mode'(step) {
    // getSenderInfo returns the object held in the record, not a copy, so this assignment changes
    // the device.
    getSenderInfo(step.device).topologyRouteMode = step.body.routeMode;
    reportBaseInfo(step, step.device);
  },
};

/**
 * Builds a handler that copies enable into one on/off field of baseInfo and reports the base
 * information. It needs no more than a step with a device and a body, which is why the request for
 * several beacons can call it directly.
 */
function setSwitch(field: 'location' | 'deviceBeacon' | 'yuvCompatibility') {
  return (step: Step & { device: DeviceState; body: { enable: OnOff } }): void => {
    step.device.baseInfo[field] = step.body.enable;
    reportBaseInfo(step, step.device);
  };
}

/** Refuses changes of a device in standby. Such a device can only be woken and switched off. */
const requireIdle = (device: DeviceState) =>
  device.baseInfo.status === DeviceBusinessState.isStandby ? device : requireFree(device);

/**
 * Hands out the live sender information for reading and changing. A device without it is refused,
 * so callers need no check of their own.
 */
const getSenderInfo = ({ baseInfo }: DeviceState) =>
  baseInfo.senderCapacityInfo ?? refuse('the device sends to no cabinets');

import * as v from 'valibot';
import { controlKind, keyCommand } from '../../../web/veskos/api/contract/desk/controls';
import { between, id, onOff } from '../../../web/veskos/api/contract/fields';
import { EthernetPort, LightType, TimecodeSourceKind } from '../../../web/veskos/foundation/enums/consoleSettings';
import { KnobPushRodIndex } from '../../../web/veskos/foundation/enums/desk';
import { BarSendState, ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { KvmRoamingState, MediaServerType, PtzSignalStatus } from '../../../web/veskos/foundation/enums/peripherals';
import { DhcpMode } from '../../../web/veskos/foundation/enums/ports';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { incident } from '../incident';
import { refuse } from '../Refusal';
import { snapshot } from '../transact';
import { getCamera } from './cameras';
import { addConfig, listConfigs } from './configs';
import { applyEthernet } from './consoleNetwork';
import { createDefaultLights } from './defaultLights';
import { findDesk, findDeskOwner } from './findDesk';
import { reportArrival } from './keyConfigHandlers';
import { readPanel } from './keys/panel';
import { moveSwitcherTbar } from './keys/workSwitcher';
import { findLever, getLever, getNextDirection, readPercent, TBAR, toLeverPosition } from './levers';
import { createMediaServer } from './mediaServers';
import { bindSwitcher } from './miniBinding';
import { changeSignal } from './timecode';

const percentage = between(0, 100);

/** What happens at the small console that is named. Any other device stands for the service's own desk. */
export const DESK_INCIDENTS = {
  /** Another console sends a copy of the default configuration of this model. */
  configArrives: incident(
    v.object({ deviceModel: v.enum(ConsoleDeviceModel), name: v.string(), sourceIP: v.string() }),
    (step, _device, { deviceModel, name, sourceIP }) => {
      const { desk } = step.state;
      const [standard] = listConfigs(desk, deviceModel);
      if (!standard) return refuse(`the desk has no configuration of ${deviceModel}`);
      reportArrival(step, [addConfig(desk, deviceModel, name, snapshot(standard))], sourceIP);
    },
  ),

  /** A key is pressed that means this command. */
  deskCommand: incident(
    v.object({ ...keyCommand.entries, isCustom: v.optional(v.boolean()) }),
    ({ state, report }, device, { isCustom, ...command }) => {
      const owner = findDeskOwner({ state, device });
      const keyTag = owner ? DeviceReportTag.miniDeskKeyTag : DeviceReportTag.deskKeyTag;
      report(owner, isCustom ? DeviceReportTag.customKeyTag : keyTag, command);
    },
  ),

  /**
   * A knob is turned by `value` steps, or by a fraction of its range. A fader is pushed to `value` per cent. Only a
   * bound one is reported. `frameValue` is the speed of a knob, which is up to 1 while it turns slowly.
   */
  moveControl: incident(
    v.object({
      type: controlKind,
      index: v.enum(KnobPushRodIndex),
      value: v.number(),
      frameValue: v.optional(v.number()),
    }),
    ({ state, report }, device, { type, index, value, frameValue }) => {
      const desk = findDesk({ state, device });
      const lever = findLever(desk, { type, index });
      if (lever) lever.percent = v.is(percentage, value) ? value : refuse('a fader goes from 0 to 100');
      if (readPanel(desk).isLocked) return;
      const read = lever ? readPercent(lever) : value;
      for (const { unique } of desk.midiBindings.filter((bound) => bound.type === type && bound.index === index)) {
        report(findDeskOwner({ state, device }), DeviceReportTag.knobMoveTag, {
          unique,
          type,
          value: read,
          frameValue,
        });
      }
    },
  ),

  /** The travel is counted from the end where the T-bar rested last. */
  moveTbar: incident(v.object({ percent: percentage }), (step, device, { percent }) => {
    const { state, report } = step;
    const desk = findDesk({ state, device });
    const tbar = getLever(desk, TBAR);
    tbar.direction = getNextDirection(tbar);
    tbar.percent = percent;
    const { isLocked, isTbarLocked } = readPanel(desk);
    if (isLocked || isTbarLocked) return;
    const owner = findDeskOwner({ state, device });
    if (owner && desk.barSendState !== BarSendState.not) moveSwitcherTbar(step, owner, percent);
    report(owner, DeviceReportTag.tBarPositionTag, {
      ...toLeverPosition(tbar),
      ...(desk.barSendState === BarSendState.not && { isNotSend: BarSendState.not }),
    });
  }),

  /** With time a lever reads its travel too short, until it is calibrated. */
  leverDrifts: incident(
    v.object({ index: id, readsShortBy: between(0, 40) }),
    ({ state }, device, { index, readsShortBy }) => {
      getLever(findDesk({ state, device }), index).readsShortBy = readsShortBy;
    },
  ),

  /** Somebody else chooses the switcher that a small console works. An empty serial number is none. */
  bindSwitcher: incident(v.object({ deviceSn: v.string() }), (step, device, { deviceSn }) =>
    bindSwitcher(step, device, deviceSn),
  ),

  /** Somebody else gives a port of the console another fixed address. */
  consoleAddress: incident(
    v.object({ port: v.enum(EthernetPort), ip: v.pipe(v.string(), v.ipv4()) }),
    ({ state, report }, _device, { port, ip }) => {
      const { mode, infos } = state.consoleSystem.ethernet;
      const entry = infos[port] ?? refuse(`no port ${port}`);
      const fixed = { ...entry, ip, gateway: ip.replace(/\d+$/, '1'), netmask: '255.255.255.0', dhcp: DhcpMode.static };
      state.consoleSystem.ethernet = applyEthernet(state, { mode, infos: [fixed] });
      report(null, DeviceReportTag.consoleNetworkTag, { ethernet: state.consoleSystem.ethernet });
    },
  ),

  /** The console is a model without timecode, or without lights of these kinds. A page asks only once. */
  consoleModel: incident(
    v.object({ hasNoTimecode: v.optional(v.boolean()), lights: v.optional(v.array(v.enum(LightType)), []) }),
    ({ state }, _device, lacking) => {
      state.consoleSystem.lacking = lacking;
      state.lights = createDefaultLights().filter(({ lightType }) => !lacking.lights.includes(lightType));
    },
  ),

  cameraStatus: incident(
    v.object({ signalId: id, status: v.enum(PtzSignalStatus) }),
    ({ state, report }, _device, { signalId, status }) => {
      getCamera(state, signalId).status = status;
      report(null, DeviceReportTag.signalStatusTag, [{ signalId, status }]);
    },
  ),

  /** A timecode comes in at LTC, MTC or USB MIDI, or stops. */
  timecodeSignal: incident(
    v.object({ source: v.enum(TimecodeSourceKind), isThere: v.boolean() }),
    (step, _device, { source, isThere }) => changeSignal(step, source, isThere),
  ),

  /** A media server comes or goes. One that is not known yet appears without programmes. */
  mediaServer: incident(
    v.object({ serverId: id, state: onOff }),
    ({ state: { mediaServers }, report }, _device, { serverId, state }) => {
      const known = mediaServers.find((server) => server.serverId === serverId);
      const server = known ?? createMediaServer(serverId, `Playback ${serverId}`, MediaServerType.media, []);
      if (!known) mediaServers.push(server);
      server.state = state;
      report(null, DeviceReportTag.mediaServerTag, [server]);
    },
  ),

  /** The mouse can roam, is told not to, or has no computer to go to. */
  roaming: incident(v.object({ state: v.enum(KvmRoamingState) }), ({ state: { kvm }, report }, _device, { state }) => {
    kvm.roaming = state;
    report(null, DeviceReportTag.mediaStateTag, { mediaState: state });
  }),
};

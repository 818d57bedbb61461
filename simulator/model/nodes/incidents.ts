import * as v from 'valibot';
import { id, listOf, onOff, recordOf } from '../../../web/veskos/api/contract/fields';
import { DanteStatus } from '../../../web/veskos/foundation/enums/audio';
import { IgmpVersion, SubcardOnlineState } from '../../../web/veskos/foundation/enums/cards';
import { BoardModelId, DeviceWorkMode } from '../../../web/veskos/foundation/enums/device';
import { SelfTestState } from '../../../web/veskos/foundation/enums/diagnostics';
import { InterfaceType, LinkState } from '../../../web/veskos/foundation/enums/interface';
import { FiberState } from '../../../web/veskos/foundation/enums/ports';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { PtpStatus, PtpSyncStatus } from '../../../web/veskos/foundation/enums/synchronisation';
import { reportBaseInfo } from '../deviceStatus';
import { incident } from '../incident';
import { setChannelCount } from '../interfaces/createInterface';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { setSignal } from '../interfaces/signal';
import { refuse } from '../Refusal';
import { runSourceBackup } from '../system/runSourceBackup';
import { ASSESS_PLUGIN_FAULT } from './assessPlugin';
import { setCascade } from './cascade';
import { DESCRIPTION_CHANGES } from './description';
import { reportEcho } from './echo';
import { setGenlock } from './genlock';
import { findCard, getCard, listSlotInterfaces } from './lookups';
import { PLUGIN_FAULTS } from './pluginHandlers';
import { checkCards } from './selfCheck';
import { stallUpgrade } from './upgrade';
import { reportVpu } from './vpu';

export const NODE_INCIDENTS = {
  /** A card is pulled out, fails or comes back. Pulling it out also pulls its cables, which stay out. */
  card: incident(v.object({ slotId: id, online: v.enum(SubcardOnlineState) }), (step, device, { slotId, online }) => {
    const card = findCard(device, slotId) ?? refuse(`no card in slot ${slotId}`);
    card.online = online;
    step.report(device, DeviceReportTag.subcardTag, [{ slotId, modelId: card.modelId, online }]);
    if (online === SubcardOnlineState.pullOut) {
      for (const record of listSlotInterfaces(device, slotId)) setSignal(record, 'none');
      reportInterfaces(step, device);
      runSourceBackup(step, device);
    }
    if (device.vpu.relations.length > 0) reportVpu(step, device);
    const { linkIOStatus = [] } = device.baseInfo;
    if (card.modelId === BoardModelId._31106 && linkIOStatus.length > 0) {
      device.baseInfo.linkIOStatus = linkIOStatus.map(() => (online === SubcardOnlineState.online ? 1 : 0));
      reportBaseInfo(step, device);
    }
  }),

  /** A card sits on top of the one in a slot, with this state. The connectors are those of the upper card. */
  daughterCard: incident(
    v.object({ slotId: id, modelId: id, online: v.enum(SubcardOnlineState) }),
    (step, device, { slotId, modelId, online }) => {
      const resourceCard = findCard(device, slotId) ?? refuse(`no card in slot ${slotId}`);
      const known = device.subcardList.find((card) => card.slotId === slotId && card.modelId === modelId);
      if (known) {
        known.online = online;
        step.report(device, DeviceReportTag.subcardTag, [{ slotId, modelId, online }]);
        return;
      }
      device.subcardList.push({ ...resourceCard, modelId, online });
      for (const record of listSlotInterfaces(device, slotId)) {
        record.modelId = modelId;
        record.auxiliaryInfo.connectorInfo.subCardModelId = modelId;
      }
      reportInterfaces(step, device);
      reportBaseInfo(step, device);
    },
  ),

  /** The Dante module fails or recovers, or is exchanged for one with other firmware or more channels. */
  danteModule: incident(
    v.object({
      danteStatus: v.optional(v.enum(DanteStatus)),
      danteVersion: v.optional(v.string()),
      channelCount: v.optional(id),
    }),
    (step, device, { channelCount, ...details }) => {
      Object.assign(device.danteInfo, details);
      if (channelCount === undefined) return;
      const ports = device.interfaceList.filter(({ type }) => type === InterfaceType.ETH);
      for (const port of ports) setChannelCount(port, channelCount);
      reportInterfaces(step, device);
    },
  ),

  /** The network's switch speaks another version. */
  igmp: incident(v.object({ slotId: id, igmpVersion: v.enum(IgmpVersion) }), ({ report }, device, details) => {
    const { slotId, modelId, igmpVersion } = Object.assign(getCard(device, details), details);
    report(device, DeviceReportTag.subcardIgmpTag, { slotId, modelId, igmpVersion });
  }),

  /** The clock of the network is lost or found again. Only a card that follows it takes notice. */
  ptpLock: incident(v.object({ slotId: id, isLocked: v.boolean() }), ({ report }, device, { slotId, isLocked }) => {
    const { ptpInfo = refuse(`the card in slot ${slotId} has no PTP clock`) } = getCard(device, { slotId });
    for (const group of ptpInfo.filter(({ syncEnable }) => syncEnable)) {
      group.syncStatus = isLocked ? PtpSyncStatus.locked : PtpSyncStatus.Unlocked;
    }
    report(device, DeviceReportTag.subcardPtpTag, { slotId, ptpInfo });
  }),

  /** One fibre port is cabled for another use than the rest, which makes all of them mixed, or no longer. */
  mixedFibres: incident(v.object({ isMixed: v.boolean() }), (step, device, { isMixed }) => {
    const { fibers = refuse('the device has no fibre ports') } = device.baseInfo;
    for (const port of fibers) port.state = isMixed ? FiberState.mix : FiberState.send;
    reportBaseInfo(step, device);
  }),

  /** Somebody sets the clock of the service, which all devices share. */
  serviceClock: incident(v.object({ shiftMs: v.number() }), ({ state }, _, { shiftMs }) => {
    state.clockShiftMs = shiftMs;
  }),

  networkLink: incident(v.object({ linkState: v.enum(LinkState) }), ({ report }, device, { linkState }) => {
    for (const port of device.baseInfo.network) port.linkState = linkState;
    report(device, DeviceReportTag.networkPortLinkTag, device.baseInfo.network);
  }),

  powerSupply: incident(v.object({ index: id, hasPower: onOff }), ({ report }, device, { index, hasPower }) => {
    const supply = device.powers[index] ?? refuse(`no power supply ${index}`);
    Object.assign(supply, { iSignal: hasPower, voltage: hasPower ? SelfTestState.normal : SelfTestState.abnormal });
    report(device, DeviceReportTag.powerSupplyTag, { powers: device.powers });
  }),

  /** The rate at the genlock input in hundredths of a hertz, or 0 for no signal. */
  genlockInput: incident(v.object({ frame: id }), (step, device, { frame }) => {
    device.genlockInfo.extGenlock.frame = frame;
    setGenlock(step, device, {});
  }),

  /**
   * The device is cabled behind another one, from which it then takes its timing, or loses that cable. Several make a
   * chain or a ring.
   */
  cascade: incident(
    v.object({ previousSn: v.nullable(v.string()), ptpStatus: v.optional(v.enum(PtpStatus), PtpStatus.locked) }),
    setCascade,
  ),

  /** The cable of a LINK port is plugged in (1), pulled out (0) or faulty. */
  linkPort: incident(v.object({ port: id, status: id }), (step, device, { port, status }) => {
    const ports = device.baseInfo.linkIOStatus ?? [];
    if (port >= ports.length) refuse(`no LINK port ${port}`);
    ports[port] = status;
    reportBaseInfo(step, device);
  }),

  /** The device checks itself as at power-on, and finds these faults: in the processor (0), the memory or the clock. */
  selfTest: incident(v.object({ faults: listOf({ slotId: id, type: id }) }), (step, device, { faults }) => {
    device.checkFaults = faults;
    step.report(device, DeviceReportTag.selfCheckTag, checkCards(device));
  }),

  /** The next change of the layer specification fails. */
  layerModeFault: incident(v.object({}), (_, device) => {
    device.failsLayerMode = true;
  }),

  /** Another controller takes the device, also away from this console, or lets it go. */
  otherController: incident(v.object({ holdsDevice: onOff }), (step, device, { holdsDevice }) => {
    device.occupant = holdsDevice ? 'otherController' : 'nobody';
    reportBaseInfo(step, device);
  }),

  /** The feature description differs until the next such incident. With a version it came with an upgrade. */
  description: incident(
    v.object({ ...DESCRIPTION_CHANGES.entries, version: v.optional(v.string()) }),
    (step, device, { version, ...changes }) => {
      device.descriptionChanges = changes;
      if (version === undefined) return;
      device.baseInfo.version = version;
      reportBaseInfo(step, device);
    },
  ),

  /** The resource assessment plug-in is gone, or its file is not what the device says. */
  assessPlugin: incident(v.object({ fault: v.nullable(ASSESS_PLUGIN_FAULT) }), (_, device, { fault }) => {
    device.assessPluginFault = fault ?? undefined;
  }),

  /**
   * The next upgrade of the companion plug-in fails in this way, from 6 for a package that the device does not support
   * to 12 for a plug-in that does not start. With 12 the next start fails too.
   */
  pluginFault: incident(v.object({ fault: v.nullable(v.picklist(PLUGIN_FAULTS)) }), (_, device, { fault }) => {
    device.pluginFault = fault ?? undefined;
  }),

  /** The preview stream moves to another address, such as "/echo/1", and the old one ends. */
  streamAddress: incident(v.object({ path: v.pipe(v.string(), v.startsWith('/')) }), (step, device, { path }) => {
    device.echoPath = path;
    reportEcho(step, device);
  }),

  /** The running upgrade, or the next one, hangs without a word. Once it is let go, it has failed. */
  upgradeStall: incident(v.object({ isStalled: v.boolean() }), (step, device, { isStalled }) =>
    stallUpgrade(step, device, isStalled),
  ),

  /** The device names this version of its own service, and this oldest console that it works with. */
  versionMatching: incident(
    v.object({ serverVersion: v.optional(v.string()), minMatchingVersion: v.optional(v.string()) }),
    (step, device, versions) => {
      Object.assign(device.baseInfo.versionMatching, versions);
      reportBaseInfo(step, device);
    },
  ),

  /** Somebody sets the work mode at the device itself. */
  workMode: incident(v.object({ workMode: v.enum(DeviceWorkMode) }), (step, device, mode) => {
    device.baseInfo.mode = mode;
    reportBaseInfo(step, device);
  }),

  /** The device is told that it makes a backup pair with others, or that it is in none. Only this one is told. */
  backupPair: incident(
    v.object({ masterSn: v.optional(v.string(), ''), slaveSn: v.optional(v.string(), '') }),
    (step, device, { masterSn, slaveSn }) => {
      device.baseInfo.deviceBackup = { master: { sn: masterSn }, slave: slaveSn ? [{ sn: slaveSn }] : [] };
      reportBaseInfo(step, device);
    },
  ),

  licence: incident(recordOf(), ({ report }, device, authorInfo) => {
    device.baseInfo.authorInfo = authorInfo;
    report(device, DeviceReportTag.nodeAuthorInfoTag, authorInfo);
  }),
};

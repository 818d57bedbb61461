/*
 * Builds the full factory record of one connector from its device, its card and a short connector
 * description. The common fields come first, because the steps after them look at the record to
 * decide whether input, output, network and sound settings are added. Setting the signal to none
 * comes last. The sound channels made here can later be replaced by a different number of
 * channels, without building the record again.
 */
import { AudioChannelState, AudioChannelType, AudioMuteState } from '../../../web/veskos/foundation/enums/audio';
import { ColorDepth, ColorSpace, HdcpMode } from '../../../web/veskos/foundation/enums/colour';
import { ConnectorBackupRole, ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { OptSendMode } from '../../../web/veskos/foundation/enums/ports';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { SourceLinkMode } from '../../../web/veskos/foundation/enums/source';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { InterfaceAudio } from '../../../web/veskos/foundation/types/interfaceAudio';
import {
  FULL_HD,
  factoryColour,
  factoryEotf,
  factoryImageQuality,
  factoryInputSettings,
  factoryTestPattern,
} from './factorySettings';
import { isInput, isOutput } from './lookups';
import { SIGNALS, setSignal } from './signal';
import { toThumbTiming, toTiming } from './timings';

/**
 * What the caller must know about a connector; all else in the record is derived from this or
 * takes a factory value. Left-out options mean a connector that is no backup, belongs to no
 * choice, shares no bandwidth and has stereo sound.
 */
export interface Connector {
  interfaceId: number;
  connectorId: number;
  type: InterfaceType;
  category: InterfaceCategory;
  alias: string;
  /** Whether this is the second port of a redundant pair. */
  isBackup?: boolean;
  /** The group of the connector, on cards that have more connectors than they can drive. */
  choice?: { groupId: number; isChosen: boolean };
  /** The id of the first connector that shares its bandwidth with this one. */
  physicalGroupId?: number;
  /**
   * Gives the connector one sound channel in place of two. It has no effect on ETH connectors,
   * which get their own count.
   */
  isMono?: boolean;
}

const NETWORK_TYPES = [InterfaceType.Fiber_25G, InterfaceType.Fiber_100G, InterfaceType.ETH];

const STEREO = 2;
const DANTE_CHANNELS = 8;
const RTP_PORT = 5004;
const DYNAMIC_PAYLOAD_TYPE = 96;

/** A connector as it leaves the factory, with nothing plugged in. */
export function createInterface(
  device: { sn: string; mac: string },
  { slotId, modelId }: { slotId: number; modelId: number },
  connector: Connector,
): InterfaceRecord {
  const {
    interfaceId,
    connectorId,
    type,
    category,
    alias,
    isBackup,
    choice,
    physicalGroupId = interfaceId,
  } = connector;
  // A connector has one role, and the order of the tests below settles it: a backup is tested
  // before a choice, and a connector without a choice is main, since only an explicit isChosen of
  // false gives none.
  const { main, backup, copy, none } = ConnectorBackupRole;
  // While the Dante module is a network switch, its second port leads to the same network as the first.
  const isCopy = isBackup && type === InterfaceType.ETH;
  // A copy points to the id just before its own, so the two ports of a pair need consecutive ids:
  // 302 copies 301. Without a choice or a shared bandwidth, both group ids fall back to the
  // connector's own id.
  const record: InterfaceRecord = {
    interfaceId,
    sn: device.sn,
    interfaceIdObj: { slotId, connectorId },
    slotId,
    modelId,
    type,
    general: { name: alias },
    auxiliaryInfo: {
      alias,
      connectorInfo: {
        type,
        interfaceType: category,
        capacity: ConnectorCapacity._4k,
        workMode: isCopy ? copy : isBackup ? backup : choice?.isChosen === false ? none : main,
        ...(isCopy && { copyInfo: { id: interfaceId - 1 } }),
        subCardModelId: modelId,
      },
      group: { id: choice?.groupId ?? interfaceId, physicalGroupId },
    },
    ...SIGNALS.none,
    timingSelect: { select: TimingSelect.presetThumbTiming },
    presetTiming: toTiming(FULL_HD),
    presetThumbTiming: toThumbTiming(toTiming(FULL_HD)),
    actualTiming: toTiming(FULL_HD),
    actualThumbTiming: toThumbTiming(toTiming(FULL_HD)),
    ...factoryColour(),
    hdcp: { enable: OnOff.off, preset: HdcpMode.off, actual: HdcpMode.off },
    crops: [],
    linkInfo: { isLink: SourceLinkMode.local, shared: OnOff.off },
  };
  // Comes after the record is built, since the test reads the record. Where the input settings
  // name a field that is already set, they replace it.
  if (isInput(record)) Object.assign(record, factoryInputSettings(interfaceId));
  if (isOutput(record)) addOutputSettings(record, connector);
  if (type === InterfaceType.OPT) record.sendMode = OptSendMode.compatible;
  if (category === InterfaceCategory.FIBERSEND) {
    record.typeString = 'OPT 10G';
    // Needs hdr to be on the record already, as only its eotf is replaced.
    record.hdr.eotf = factoryEotf();
  }
  if (NETWORK_TYPES.includes(type)) addNetworkSettings(record, device.mac, connector);
  // The backup port gets no audio, so its pair shows up in the audio matrix only through the first
  // port.
  if (!isBackup) addAudio(record, connector.isMono ? 1 : STEREO);
  setSignal(record, 'none');
  return record;
}

function addOutputSettings(record: InterfaceRecord, { type, category }: Connector): void {
  record.testPattern = factoryTestPattern();
  // A multiviewer output gets the aspect ratio lock and no image quality settings; other outputs
  // get the reverse.
  if (category === InterfaceCategory.MVR) record.aspectRatioLocked = OnOff.on;
  else record.imageQuality = factoryImageQuality();
  if (type === InterfaceType.DP_1_2) record.dpOutputDriver = { mode: 0, preEmphasisLevel: '0' };
  if (type === InterfaceType.HDMI_2_0) {
    record.hdmiOutputDriver = { outputMode: 0, mode: 0, deEmphasisLevel: 0, swingLevel: 0, resistanceLevel: 0 };
  }
}

function addNetworkSettings(record: InterfaceRecord, deviceMac: string, { type, isBackup }: Connector): void {
  // The last byte of the device's own address, which keeps the ports of different devices apart.
  const deviceByte = deviceMac.slice(-2);
  // Two host numbers per device, the even one for the main port. A last byte of 1f is 31, which
  // gives 62 and 63, and so addresses ending in 64 and 65. The remainder keeps the final number
  // between 2 and 251, clear of the gateway at 1.
  const host = (Number.parseInt(deviceByte, 16) * 2 + (isBackup ? 1 : 0)) % 250;
  const network = type === InterfaceType.ETH ? '192.168.60' : '192.168.50';
  record.netInfo = {
    mac: `02:00:00:01:0${isBackup ? 1 : 0}:${deviceByte}`,
    dhcp: 0,
    ip: `${network}.${host + 2}`,
    netmask: '255.255.255.0',
    gateway: `${network}.1`,
  };
  // ETH ports need an address only; the file and stream settings below are for the fibre types.
  if (type === InterfaceType.ETH) return;

  record.fileInfo = { fileName: '' };
  // Main and backup send to different multicast groups, so that the two streams can be told apart.
  record.streamInfo = {
    destIp: isBackup ? '239.0.20.101' : '239.0.20.1',
    port: RTP_PORT,
    srcIp: '0.0.0.0',
    colorSpace: ColorSpace.RGB444,
    colorDepth: ColorDepth.bit8,
    SSRC: 0,
    packetType: DYNAMIC_PAYLOAD_TYPE,
    packetReadSchedual: 0,
    packetMode: 0,
  };
}

/**
 * ETH is tested first and gets eight channels in each direction, whatever lineChannels says.
 * Inputs receive and outputs transmit, with lineChannels channels each. A connector that matches
 * none of the tests is left without audio.
 */
function addAudio(record: InterfaceRecord, lineChannels: number): void {
  const { RX, TX } = AudioChannelType;
  const { type, interfaceId } = record;
  if (type === InterfaceType.ETH) record.audio = createAudio(interfaceId, DANTE_CHANNELS, [RX, TX]);
  else if (isInput(record) || type === InterfaceType.audio_in)
    record.audio = createAudio(interfaceId, lineChannels, [RX]);
  else if (isOutput(record) || type === InterfaceType.audio_out)
    record.audio = createAudio(interfaceId, lineChannels, [TX]);
  if (record.audio && isInput(record)) record.audio.isAudioSource = true;
}

/** Gives the interface another number of sound channels, of the kinds that it has. */
export function setChannelCount(record: InterfaceRecord, channelCount: number): void {
  if (!record.audio) return;
  // The kinds are read from the channels present now, so the count should stay at 1 or more: an
  // empty list no longer tells whether the interface receives or transmits.
  const types = [...new Set(record.audio.channelInfo.map(({ channelType }) => channelType))];
  // Fields that createAudio does not return, such as isAudioSource, survive. Labels, mutes and
  // test tones of the old channels go back to factory values.
  record.audio = { ...record.audio, ...createAudio(record.interfaceId, channelCount, types) };
}

/**
 * Numbering starts again for each type, so a channel is identified by its type and index together.
 * Eight channels of two types make 16 entries, while actualChannelNum stays 8.
 */
function createAudio(sourceId: number, channelCount: number, channelTypes: AudioChannelType[]): InterfaceAudio {
  const channelInfo = channelTypes.flatMap((channelType) =>
    Array.from({ length: channelCount }, (_, channelIndex) => ({
      channelId: channelIndex + 1,
      channelIndex,
      channelType,
      channelLabel: `CH ${channelIndex + 1}`,
      isMute: AudioMuteState.normal,
      testAudioEnable: OnOff.off,
      state: AudioChannelState.online,
    })),
  );
  return { enable: OnOff.on, sourceId, actualChannelNum: channelCount, sampling: 48, channelInfo };
}

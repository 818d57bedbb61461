import {
  ColorDepth,
  ColorGamut,
  DynamicRangeMode,
  ThreeDSourceFormat,
} from '../../../web/veskos/foundation/enums/colour';
import { ConnectorBackupRole, ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { IpcDecoderError } from '../../../web/veskos/foundation/enums/ipCamera';
import { PlayState } from '../../../web/veskos/foundation/enums/player';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { HdrMetadataField, InterlaceMode } from '../../../web/veskos/foundation/enums/timing';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { IpCameraInput, SourceGroup } from '../../../web/veskos/foundation/types/source';
import { setChannelCount } from './createInterface';
import { isInput, isOutput } from './lookups';
import { setSignal } from './signal';
import { type TimingWish, toTiming } from './timings';

type ConnectorInfo = InterfaceRecord['auxiliaryInfo']['connectorInfo'];

interface Wiring {
  name: string;
  connector?: Partial<ConnectorInfo>;
  /** The connector that this one shares its bandwidth with. */
  groupOf?: number;
  /** What the source sends. Without it nothing is plugged in, unless the cabling says otherwise. */
  sends?: TimingWish;
  /** What else differs from the factory settings. */
  change?(record: InterfaceRecord): void;
}

const HD = { width: 1920, height: 1080, frame: 60 };
const INTERLACED = { width: 1920, height: 1080, frame: 50, interlaced: InterlaceMode.Interlaced };
const ULTRA_HD = { width: 3840, height: 2160, frame: 60 };

const copyOf = (id: number): Wiring => ({
  name: `Copy of ${id}`,
  connector: { workMode: ConnectorBackupRole.copy, copyInfo: { id } },
  groupOf: id,
});

/** Each kind of output that the show does not have, by interface id. */
const OUTPUTS: Record<number, Wiring> = {
  101: { name: 'Top left' },
  102: { name: 'Top right' },
  103: { name: 'Bottom left' },
  104: { name: 'Bottom right' },
  105: { name: 'Upper projector' },
  106: { name: 'Lower projector' },
  109: { name: 'Single link', connector: { capacity: ConnectorCapacity.SL } },
  110: { name: 'Dual link', connector: { capacity: ConnectorCapacity.DL } },
  111: { name: 'Group' },
  112: copyOf(111),
  117: { name: 'Colour 1' },
  118: { name: 'Colour 2' },
  120: { name: 'Split', connector: { workMode: ConnectorBackupRole.Split } },
  161: { name: 'Stream' },
  162: { ...copyOf(161), change: takeNextAddress },
  163: { ...copyOf(161), groupOf: undefined },
  164: { ...copyOf(161), groupOf: undefined },
  165: { ...copyOf(161), groupOf: undefined },
  166: { ...copyOf(161), groupOf: undefined },
  201: { name: 'Room monitor' },
  221: { name: 'Router monitor 1' },
  222: { name: 'Router monitor 2' },
  223: { name: 'Router monitor 3' },
  224: { name: 'Router monitor 4' },
};

/** Each kind of input that the show does not have, by interface id. */
const INPUTS: Record<number, Wiring> = {
  2: { name: 'Single link input', connector: { capacity: ConnectorCapacity.SL } },
  3: { name: '3D player', sends: HD, change: send3D },
  4: { name: 'Dual link input', connector: { capacity: ConnectorCapacity.DL } },
  21: { name: 'Camera left', sends: HD },
  22: { name: 'Camera right', sends: HD },
  31: { name: 'Slides', sends: HD },
  33: { name: 'Notes', sends: HD },
  41: { name: 'Router 1', sends: HD },
  42: { name: 'Router 2', sends: HD },
  51: { name: 'HDR player', sends: ULTRA_HD, change: sendHdr10 },
  52: { name: 'Locked DVI', sends: HD, change: lock },
  53: { name: 'Wide left', sends: HD },
  54: { name: 'Wide right', sends: HD },
  55: { name: 'Internal pattern', sends: HD },
  61: { name: 'IP input', change: moveToOwnNetwork },
  62: { name: 'IP input backup', change: moveToOwnNetwork },
  56: { name: 'USB player', sends: HD, change: loadClips },
  71: { name: 'Deck 1', sends: INTERLACED },
  72: { name: 'Deck 2', sends: INTERLACED },
  73: { name: 'Archive', sends: INTERLACED },
  74: { name: 'Relay', sends: HD },
  ...listChannels(81),
};

/** Makes small channels. If each took as much as a 4K source, they would be too much for an output card. */
function listChannels(firstId: number): Record<number, Wiring> {
  const names = [1, 2, 3, 4].flatMap((channel) => [`SDI ${channel}`, `HDMI ${channel}`]);
  const connector = { capacity: ConnectorCapacity.DL };
  const all = [...names, 'SDI 5', 'SDI 6', 'SDI 7', 'SDI 8'];
  return Object.fromEntries(all.map((name, at) => [firstId + at, { name, connector }]));
}

const camera = (sourceId: number, name: string, host: number, state: IpcDecoderError): IpCameraInput => ({
  sourceId,
  name,
  url: `rtsp://192.0.2.${host}:554/stream1`,
  state,
  firm: 1,
  ...(state === IpcDecoderError.EN_NO_ERROR ? HD : { width: 0, height: 0, frame: 0 }),
});

/** The cameras: one that works, and two that do not. */
export const MACHINE_ROOM_CAMERAS: IpCameraInput[] = [
  camera(1006, 'Gate camera', 31, IpcDecoderError.EN_NO_ERROR),
  camera(1007, 'Yard camera', 32, IpcDecoderError.EN_REQUEST_TIMEOUT),
  camera(1008, 'Store camera', 33, IpcDecoderError.EN_401_UNAUTHORISED),
];

const group = (
  [groupId, groupName, parentId]: [number, string, number],
  sources: [sourceId: number, sourceType: LayerSourceType][],
): SourceGroup => ({
  groupId,
  groupName,
  parentId,
  order: 0,
  sourceList: sources.map(([sourceId, sourceType], zorder) => ({ sourceId, sourceType, zorder })),
});

const { input, crop } = LayerSourceType;

/** Groups on three levels. The last one has parts of an input. */
export const MACHINE_ROOM_GROUPS: SourceGroup[] = [
  group([1004, 'Playback', -1], [[51, input]]),
  group(
    [1009, 'Tape decks', 1004],
    [
      [71, input],
      [72, input],
    ],
  ),
  group(
    [1010, 'Split decks', 1009],
    [
      [1001, crop],
      [1002, crop],
    ],
  ),
];

function sendHdr10(record: InterfaceRecord): void {
  record.colorDynamicRange.actual = DynamicRangeMode.HDR10;
  record.colorGamut.actual = ColorGamut.Rec2020;
  record.colorDepth.actual = ColorDepth.bit10;
  // Chromaticities are in steps of 0.00002, and the least luminance in steps of 0.0001 cd/m².
  record.metadata = [
    { type: HdrMetadataField.minDisplayMasteringLuminance, para: 50 },
    { type: HdrMetadataField.maxDisplayMasteringLuminance, para: 1000 },
    { type: HdrMetadataField.maximumContentLightLevel, para: 1000 },
    { type: HdrMetadataField.maximumFrameAverageLightLevel, para: 400 },
    { type: HdrMetadataField.whitePointX, para: 15_635 },
    { type: HdrMetadataField.whitePointY, para: 16_450 },
  ];
}

function send3D({ threeD }: InterfaceRecord): void {
  if (threeD) threeD.actualSource.sourceFormat = ThreeDSourceFormat.sideBySide;
}

/** Moves a port to the other network, that of the outputs that send streams. */
function moveToOwnNetwork({ netInfo }: InterfaceRecord): void {
  if (!netInfo) return;
  for (const field of ['ip', 'gateway'] as const) netInfo[field] = netInfo[field].replace('.50.', '.51.');
}

/** Gives a port the next address, because each port of a card is a machine of its own in the network. */
function takeNextAddress({ netInfo }: InterfaceRecord): void {
  if (!netInfo) return;
  netInfo.ip = netInfo.ip.replace(/\d+$/, (host) => String(Number(host) + 1));
  netInfo.mac = netInfo.mac.replace('01:00:', '01:01:');
}

function loadClips(record: InterfaceRecord): void {
  record.fileList = ['Welcome.mp4', 'Sponsors.mp4', 'Goodbye.mp4'].map((name, index) => ({
    index,
    name,
    playState: PlayState.stopped,
  }));
}

function lock(record: InterfaceRecord): void {
  record.disabledAttribute = true;
}

const VIDEO_CHANNELS = 8;
const DANTE_CHANNELS = 64;

/** Gives a picture more than two channels of sound, and lists Dante ports as network ports for audio. */
function widenSound(record: InterfaceRecord): void {
  const isDante = record.type === InterfaceType.ETH;
  if (isDante) record.auxiliaryInfo.connectorInfo.interfaceType = InterfaceCategory.Audio;
  if (isDante) setChannelCount(record, DANTE_CHANNELS);
  else if (isInput(record) || isOutput(record)) setChannelCount(record, VIDEO_CHANNELS);
}

export function wireMachineRoom(interfaces: InterfaceRecord[]): void {
  for (const record of interfaces) {
    widenSound(record);
    const wiring = INPUTS[record.interfaceId] ?? OUTPUTS[record.interfaceId];
    if (!wiring) continue;
    record.general.name = wiring.name;
    if (wiring.sends) setSignal(record, 'good', toTiming(wiring.sends));
    wiring.change?.(record);
    Object.assign(record.auxiliaryInfo.connectorInfo, wiring.connector);
    if (wiring.groupOf !== undefined) record.auxiliaryInfo.group.physicalGroupId = wiring.groupOf;
  }
}

/*
 * Builds the interface state that a device starts with. The connectors come from the cards, and
 * each is then given a name and a signal from a table of cabling. The serial number and the cards
 * decide between three cases: a stage device gets the show's sources, a machine room device is
 * wired over the plain cabling, and any other keeps the plain cabling alone. Crops, groups,
 * backgrounds and cameras refer to interfaces by id, so the tables must agree on these numbers.
 */
import { AudioChannelType } from '../../../web/veskos/foundation/enums/audio';
import { SubcardType } from '../../../web/veskos/foundation/enums/cards';
import { ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType, LiveBkgType } from '../../../web/veskos/foundation/enums/source';
import { InterlaceMode } from '../../../web/veskos/foundation/enums/timing';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { LiveBkgItem } from '../../../web/veskos/foundation/types/source';
import type { NodeSections } from '../nodes/sections';
import { isBesideShow } from '../nodes/seed';
import { listChannelHeaders } from './audioMatrix';
import { createInterfaces } from './cardConnectors';
import { findInterface } from './lookups';
import type { InterfaceSections } from './sections';
import { MACHINE_ROOM_CAMERAS, MACHINE_ROOM_GROUPS, wireMachineRoom } from './seedMachineRoom';
import { type Signal, setPresetTiming, setSignal } from './signal';
import { type TimingWish, toTiming } from './timings';

/** What is plugged into each connector, by interface id. */
type Cabling = Record<number, [name: string, signal: Signal, timing?: TimingWish]>;

const ULTRA_HD = { width: 3840, height: 2160, frame: 60 };

/**
 * An entry without a timing leaves it to setSignal. The ids here are used again by STAGE_CROPS and
 * addShowSources: input 5, for example, has two crops and feeds the line output 313, so a source
 * that moves to another connector must be changed there too.
 */
const STAGE_CABLING: Cabling = {
  1: ['Camera 1', 'good'],
  2: ['Camera 2', 'good'],
  3: ['Presenter laptop', 'good'],
  4: ['Camera 3', 'good', { width: 1920, height: 1080, frame: 50, interlaced: InterlaceMode.Interlaced }],
  5: ['Media server A', 'good', ULTRA_HD],
  6: ['Graphics', 'good'],
  7: ['Media server B', 'good'],
  8: ['Wireless camera', 'unstable'],
  9: ['Guest laptop', 'overloaded', { width: 2560, height: 1440, frame: 165 }],
  10: ['Remote feed', 'good', { width: 1280, height: 720, frame: 50 }],
  11: ['Lectern', 'none'],
  12: ['Spare', 'none'],
  101: ['Main wall', 'good'],
  102: ['Side screen', 'good'],
  201: ['Multiviewer', 'good'],
  211: ['Confidence monitor', 'good'],
  301: ['Dante primary', 'good'],
  302: ['Dante secondary', 'none'],
  311: ['Line in', 'good'],
  312: ['Talkback', 'none'],
  313: ['Line out', 'good'],
  314: ['Intercom', 'none'],
};

/** The capacity that the operator has set for an input, by interface id. The others stay at 4K. */
const STAGE_CAPACITIES: Record<number, ConnectorCapacity> = {
  4: ConnectorCapacity.SL,
  6: ConnectorCapacity.DL,
  8: ConnectorCapacity.SL,
  10: ConnectorCapacity.DL,
  12: ConnectorCapacity.SL,
};

/**
 * Serves the machine room as well, as the layer beneath its own wiring. Input 2 is renamed there
 * but sends nothing new, so it keeps the good signal from this table.
 */
const WALL_CABLING: Cabling = {
  1: ['Media player', 'good'],
  2: ['Sponsor loop', 'good'],
  3: ['Laptop', 'none'],
  4: ['Programme feed', 'good'],
  5: ['IP feed', 'none'],
  6: ['IP feed backup', 'none'],
};

interface SeededCrop {
  cropId: number;
  sourceId: number;
  name: string;
  /**
   * Parts of 100,000 of the picture's width or height. The close-up starts a quarter from the left
   * and 15% from the top, and is half as wide and half as high as its input.
   */
  ratios: readonly [x: number, y: number, width: number, height: number];
}

const STAGE_CROPS: SeededCrop[] = [
  { cropId: 1001, sourceId: 1, name: 'Speaker close-up', ratios: [25_000, 15_000, 50_000, 50_000] },
  { cropId: 1002, sourceId: 5, name: 'Server left half', ratios: [0, 0, 50_000, 100_000] },
  { cropId: 1003, sourceId: 5, name: 'Server right half', ratios: [50_000, 0, 50_000, 100_000] },
];

/**
 * The crop ids repeat those of the stage, which is possible because a device gets only one of the
 * two lists. The group 'Split decks' names 1001 and 1002.
 */
const MACHINE_ROOM_CROPS: SeededCrop[] = [
  { cropId: 1001, sourceId: 71, name: 'Deck 1 left half', ratios: [0, 0, 50_000, 100_000] },
  { cropId: 1002, sourceId: 71, name: 'Deck 1 right half', ratios: [50_000, 0, 50_000, 100_000] },
  { cropId: 1003, sourceId: 72, name: 'Deck 2 centre', ratios: [25_000, 0, 50_000, 100_000] },
];

/** The last id of seeded crops. It is above all interfaces, since some lists hold inputs and crops side by side. */
const LAST_SEEDED_SOURCE_ID = 1010;

export function seedInterfaces({ baseInfo, subcardList }: NodeSections): InterfaceSections {
  // The count of ids starts at 1010, the highest id that the seeded groups, crops, backgrounds and
  // cameras use, so the next source gets 1011.
  const sections: InterfaceSections = {
    interfaceList: createInterfaces(baseInfo, subcardList),
    inputSourceGroupList: [],
    liveBkgSourceList: [],
    ipCameraList: [],
    sdiMatrix: {},
    pullStreamStates: {},
    edidFiles: {},
    sdpFiles: {},
    audioRoutes: {},
    deadChannels: [],
    lastSourceId: LAST_SEEDED_SOURCE_ID,
  };
  const isMachineRoom = isBesideShow(baseInfo.sn);
  // The machine room is ruled out first, so its input cards do not bring it the cabling and
  // sources of the stage.
  const isOnStage = !isMachineRoom && subcardList.some(({ cardType }) => cardType === SubcardType.Input);
  for (const record of sections.interfaceList) {
    const { connectorInfo } = record.auxiliaryInfo;
    // An input that is not in the table keeps the capacity it was created with.
    if (isOnStage) connectorInfo.capacity = STAGE_CAPACITIES[record.interfaceId] ?? connectorInfo.capacity;
    plugIn(record, isOnStage ? STAGE_CABLING : WALL_CABLING);
  }
  if (isOnStage) addShowSources(sections, baseInfo.sn);
  if (isMachineRoom) {
    // Runs after the loop above, because it replaces names and signals that plugIn has set. The
    // other way round, the plain cabling would win.
    wireMachineRoom(sections.interfaceList);
    addCrops(sections, MACHINE_ROOM_CROPS);
    // The USB player has seven channels of sound, and the last one is empty.
    sections.deadChannels.push({ interfaceId: 56, channelIndex: 7 });
    sections.ipCameraList.push(...MACHINE_ROOM_CAMERAS);
    sections.inputSourceGroupList.push(...MACHINE_ROOM_GROUPS);
    sections.liveBkgSourceList.push(makeWallPicture(baseInfo.sn));
  }
  return sections;
}

/** A live background that spreads one source over all outputs of the first screen. */
const makeWallPicture = (sn: string): LiveBkgItem => ({
  id: 1005,
  serial: 1,
  screenGuid: `${sn}-1`,
  type: LiveBkgType.screen,
  name: 'Wall picture',
  isUsed: OnOff.off,
  sourceList: [
    {
      id: 51,
      type: LayerSourceType.input,
      outputId: 101,
      primary: { sourceId: 51, sourceType: LayerSourceType.input },
    },
  ],
});

function plugIn(record: InterfaceRecord, cabling: Cabling): void {
  // A connector that the cabling does not list keeps its name and has no signal.
  const [name, signal, timing] = cabling[record.interfaceId] ?? [record.general.name, 'none'];
  record.general.name = name;
  // Only a good signal also sets the preset timing. The guest laptop on input 9 is overloaded, so
  // its 2560 by 1440 at 165 goes to setSignal alone.
  if (timing && signal === 'good') setPresetTiming(record, toTiming(timing));
  setSignal(record, signal, timing && toTiming(timing));
}

function addCrops(sections: InterfaceSections, crops: readonly SeededCrop[]): void {
  for (const { cropId, sourceId, name, ratios } of crops) {
    const [xRatio, yRatio, widthRatio, heightRatio] = ratios;
    const crop = { xRatio, yRatio, widthRatio, heightRatio };
    // The crop is stored with its input and also names it in cropIdObj, which is how
    // findSourceInput gets back from a crop to the input. If the device lacks that input, the crop
    // is dropped.
    findInterface(sections, sourceId)?.crops.push({ cropId, cropIdObj: { sourceId }, name, crop });
  }
}

function addShowSources(sections: InterfaceSections, sn: string): void {
  // Which interfaces exist depends on the cards, so the laptop may be absent.
  const laptop = findInterface(sections, 3);
  if (laptop) laptop.reverseControl = { ip: '192.0.2.33', port: 5900, enable: OnOff.on };
  addCrops(sections, STAGE_CROPS);

  const { input } = LayerSourceType;
  // The place in the list becomes the zorder: input 1 gets 0 and input 8 gets 3.
  sections.inputSourceGroupList.push({
    groupId: 1004,
    groupName: 'Cameras',
    parentId: -1,
    order: 0,
    sourceList: [1, 2, 4, 8].map((sourceId, zorder) => ({ sourceId, sourceType: input, zorder })),
  });
  sections.liveBkgSourceList.push({
    id: 1005,
    serial: 1,
    screenGuid: `${sn}-2`,
    type: LiveBkgType.interface,
    name: 'Ambient loop',
    isUsed: OnOff.off,
    sourceList: [{ id: 7, type: input, outputId: 102, primary: { sourceId: 7, sourceType: input } }],
  });
  sections.ipCameraList.push({
    sourceId: 1006,
    name: 'Foyer camera',
    url: 'rtsp://192.0.2.21:554/stream1',
    state: 0,
    firm: 0,
    width: 1920,
    height: 1080,
    frame: 30,
  });

  // The row and the column that lead the media server's sound to the line output.
  const headersOf = (id: number, type: AudioChannelType) =>
    listChannelHeaders(
      sections.interfaceList.filter(({ interfaceId }) => interfaceId === id),
      type,
    );
  // RX headers of the media server are the rows, and TX headers of the line output are the
  // columns.
  const rows = headersOf(5, AudioChannelType.RX);
  for (const [index, column] of headersOf(313, AudioChannelType.TX).entries()) {
    // Rows and columns are paired by position, the first with the first. A column beyond the last
    // row gets no route, and rows that are left over feed nothing.
    if (rows[index]) sections.audioRoutes[column] = rows[index];
  }
}

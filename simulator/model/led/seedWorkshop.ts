/*
 * Makes two further set-ups out of the cabinets and ports of `seedWall`. The workshop is returned
 * as lists: cabinets on the cables of two cards, ports, and canvases on which nothing is placed.
 * The large wall is hung on an existing device instead, whose cabinets, ports and canvases it
 * replaces, and it is settled at once because its cabinets do have places. In both, a cabinet gets
 * its port and its turn on the cable by dividing its running number by the length of a cable.
 */
import { LinkState } from '../../../web/veskos/foundation/enums/interface';
import { NetPortMode } from '../../../web/veskos/foundation/enums/ports';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { NetPortRecord } from '../../../web/veskos/foundation/types/topology';
import { blankScreen } from '../screens/blankScreen';
import { addShare } from '../screens/screenShares';
import type { DeviceState } from '../state';
import type { Canvas, LedSections } from './sections';
import { CABINET_MODEL, createCabinet, seedPort } from './seedWall';
import { settleTopology } from './settleTopology';

/**
 * Port ids count through the cards, so slot 0 has the ports 1 to 8 and slot 1 has 9 to 16.
 */
const PORTS_PER_CARD = 8;
const CARD_SLOTS = [0, 1];
const CANVAS_SIZE = { width: 1920, height: 1080 };
const FIBRE_PORT_IDS = [1, 2];
/** The cables of cabinets. They hang on the first ports of each card, and the other ports are spare. */
const CHAINS = [
  { slot: 0, count: 4, length: 6, modelName: CABINET_MODEL, size: { width: 192, height: 180 } },
  { slot: 1, count: 2, length: 4, modelName: 'Slim 1.5', size: { width: 320, height: 180 } },
];

/**
 * A full port carries 50 cabinets of 6400 pixels. These are 320,000 pixels, which `settleTopology`
 * turns into a load of 49 per cent.
 */
const LARGE_WALL = { columns: 100, size: { width: 80, height: 80 }, perPort: 50 };
/**
 * A fixed time, so that the screen is the same in every run.
 */
const FIRST_CREATE_TIME = 1_700_000_000_000;

const count = (length: number) => Array.from({ length }, (_, index) => index);

/** Makes a sender with plug-in cards. Its cabinets are connected but not placed, and its canvases are all free. */
export function seedWorkshop(firstId: number): Pick<LedSections, 'cabinetList' | 'netPortList' | 'canvasList'> {
  const ports = CARD_SLOTS.flatMap((slot) => count(PORTS_PER_CARD).map((index) => ({ slot, index })));
  // The running number begins anew for each kind of chain, but the ids are given after all are
  // joined. The 24 cabinets of the first card come first, so the second card starts at the first
  // id plus 24.
  const cabinetList = CHAINS.flatMap(({ slot, count: portCount, length, modelName, size }) =>
    count(portCount * length).map((at): Omit<CabinetRecord, 'cabinetID'> => {
      // On the second card, for example, number 5 is the second cabinet on connector 1, and its
      // port id is 8 + 1 + 1 = 10.
      const connectorId = Math.floor(at / length);
      const place = { slotId: slot, connectorId, cabinetIndex: at % length };
      return createCabinet({ ...place, netportID: slot * PORTS_PER_CARD + connectorId + 1, modelName, size });
    }),
  ).map((cabinet, index) => withId(cabinet, firstId + index));
  return {
    cabinetList,
    netPortList: [
      ...ports.map(({ slot, index }) => {
        const netportID = slot * PORTS_PER_CARD + index + 1;
        // The link follows from the cabinets: the ports 1 to 4, 9 and 10 are linked, and the
        // others are not.
        const isUsed = cabinetList.some((cabinet) => cabinet.netportID === netportID);
        return { ...seedPort(netportID - 1), linkState: isUsed ? LinkState.normalLink : LinkState.noLink };
      }),
      ...FIBRE_PORT_IDS.map((fiberPortId, index): NetPortRecord => {
        // The fibre ports are numbered after the 16 network ports, so they get the ids 17 and 18.
        const place = seedPort(ports.length + index);
        return { ...place, fiberPortId, netPortMode: NetPortMode.fiber, linkState: LinkState.noLink };
      }),
    ],
    canvasList: count(3).map((index) => createFreeCanvas(index)),
  };
}

/** An LED screen that is full of cabinets, to measure how the console bears it. */
export function hangLargeWall(device: DeviceState, cabinetCount: number, firstId: number): void {
  const { columns, size, perPort } = LARGE_WALL;
  const { sn } = device.baseInfo;
  device.cabinetList = count(cabinetCount).map((at) => {
    const connectorId = Math.floor(at / perPort);
    const place = { slotId: 0, connectorId, cabinetIndex: at % perPort };
    return withId(createCabinet({ ...place, netportID: connectorId + 1, modelName: 'Micro 0.9', size }), firstId + at);
  });
  // Rounded up, so that the last cabinets have a port even if they do not fill it.
  device.netPortList = count(Math.ceil(cabinetCount / perPort)).map(seedPort);
  const canvas = createFreeCanvas(0);
  canvas.canvasSize.canvasWidth = columns * size.width;
  canvas.canvasSize.canvasHeight = Math.ceil(cabinetCount / columns) * size.height;
  // The cable winds: each row runs against the one above it.
  canvas.topologyList = device.cabinetList.map(({ cabinetID }, at) => {
    // Cabinet 99 ends the first row at column 99, and cabinet 100 hangs right below it. The second
    // row then runs back to column 0.
    const row = Math.floor(at / columns);
    const column = row % 2 === 0 ? at % columns : columns - 1 - (at % columns);
    const cabinetPosition = { x: column * size.width, y: row * size.height };
    return { cabinetID, cabinetPosition, cabinetSize: { ...size }, angle: 0 };
  });
  device.canvasList = [canvas];
  const identity = { screenId: 1, guid: `${sn}-1`, name: 'Large LED', type: ScreenType.LED, snList: [sn] };
  addShare(device, blankScreen({ ...identity, createTime: FIRST_CREATE_TIME }));
  // This comes last, as it reads the cabinets, ports and canvases that were set above.
  settleTopology(device);
}

/**
 * Replaces the provisional module numbers by unique ones, as the wall does: cabinet 10001 gets the
 * modules 40004 to 40007. This holds as long as all cabinets have equally many modules.
 */
const withId = (cabinet: Omit<CabinetRecord, 'cabinetID'>, cabinetID: number): CabinetRecord => ({
  ...cabinet,
  cabinetID,
  cabinetModules: cabinet.cabinetModules.map((_, at, all) => ({ moduleID: cabinetID * all.length + at })),
});

/**
 * The canvases lie side by side, at x 0, 1920 and 3840, so that none covers another.
 */
const createFreeCanvas = (canvasIndex: number): Canvas => ({
  canvasID: canvasIndex + 1,
  screenId: 0,
  slotID: canvasIndex === 0 ? 0 : 1,
  canvasIndex,
  canvasSize: {
    canvasWidth: CANVAS_SIZE.width,
    canvasHeight: CANVAS_SIZE.height,
    maxFrameRate: 60,
    isCustomResolution: OnOff.off,
  },
  canvasPosition: { x: canvasIndex * CANVAS_SIZE.width, y: 0 },
  realCabinetRect: { width: 0, height: 0 },
  correctCabinetRect: { x: 0, y: 0, width: 0, height: 0 },
  topologyList: [],
  isOnline: true,
});

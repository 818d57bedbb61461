/*
 * Builds the cabinets, ports and canvas of a finished wall, and offers the makers of single
 * cabinets and ports that the workshop uses as well. For the wall, everything follows from the
 * index of a cabinet, which counts down each column and then goes on to the next: its id, its
 * port, its turn on the cable, its place and its temperature. The extents of the cabinets and the
 * loads of the ports are left at zero, for `settleTopology` to fill in.
 */
import { CabinetDisplayMode, PrestoreImageType } from '../../../web/veskos/foundation/enums/cabinets';
import { LinkState } from '../../../web/veskos/foundation/enums/interface';
import { NetPortMode } from '../../../web/veskos/foundation/enums/ports';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { NetPortRecord, PlacedCabinet } from '../../../web/veskos/foundation/types/topology';
import { MAIN_SLOT } from '../nodes/deviceModels';
import type { Canvas, LedSections } from './sections';

export const CABINET_MODEL = 'Tile 2.6';

/**
 * Ten columns and six rows of this size make a canvas of 1920 by 1080.
 */
const CABINET_SIZE = { width: 192, height: 180 };
const COLUMNS = 10;
const ROWS = 6;
/**
 * This has to divide the number of cabinets. With 60 cabinets there are 20 ports, but 61 would
 * still give 20, and the last cabinet would name a port that does not exist.
 */
const CABINETS_PER_PORT = 3;
const MODULES_PER_CABINET = 4;
/** The cabinet with a poor cable, by which monitoring has something to show. */
const FLAWED_INDEX = 17;

const count = (length: number) => Array.from({ length }, (_, index) => index);

/** Builds a wall of ten columns with six cabinets each. A port feeds half a column, from the top down. */
export function seedWall(
  screen: DeviceScreenInfo,
  firstId: number,
): Pick<LedSections, 'cabinetList' | 'netPortList' | 'canvasList'> {
  // With 1001 as the first id, the wall has the cabinets 1001 to 1060.
  const cabinetList = count(COLUMNS * ROWS).map((index) => seedCabinet(screen, firstId + index, index));
  // `place` takes the index from the list, so the cabinets have to stay in the order in which they
  // were made.
  return {
    cabinetList,
    netPortList: count(cabinetList.length / CABINETS_PER_PORT).map(seedPort),
    canvasList: [seedCanvas(screen.screenId, cabinetList.map(place))],
  };
}

function seedCabinet(screen: DeviceScreenInfo, cabinetID: number, index: number): CabinetRecord {
  // Connectors count from 0 and port ids from 1. Index 17, for example, is the third cabinet on
  // connector 5, which is port 6.
  const portIndex = Math.floor(index / CABINETS_PER_PORT);
  const cabinet = createCabinet({
    slotId: MAIN_SLOT,
    connectorId: portIndex,
    cabinetIndex: index % CABINETS_PER_PORT,
    netportID: portIndex + 1,
    modelName: CABINET_MODEL,
    size: CABINET_SIZE,
  });
  // The brightness is copied, so that changing one cabinet leaves the screen and the other
  // cabinets alone. Multiplying the cabinet id by the number of modules gives each cabinet its own
  // range: 1001 has the modules 4004 to 4007, and 1002 begins at 4008.
  return {
    ...cabinet,
    cabinetID,
    cabinetDisplayParam: { ...cabinet.cabinetDisplayParam, brightness: { ...screen.adjustment.brightness } },
    cabinetModules: count(MODULES_PER_CABINET).map((place) => ({ moduleID: cabinetID * MODULES_PER_CABINET + place })),
    // The upper rows are the warmer ones.
    monitor: { temperature: 42 - (index % ROWS), voltage: 4.2, errorBits: index === FLAWED_INDEX ? 12 : 0 },
  };
}

/**
 * The connector is counted within its slot, while the port id counts through all slots of the
 * device. The caller has to keep the two in step.
 */
interface CabinetWish {
  slotId: number;
  connectorId: number;
  cabinetIndex: number;
  netportID: number;
  modelName: string;
  size: { width: number; height: number };
}

/** Makes a healthy cabinet, as it leaves the factory. Whoever hangs it gives ids to it and its modules. */
export function createCabinet(wish: CabinetWish): Omit<CabinetRecord, 'cabinetID'> {
  // The modules are numbered 0 to 3 here, which is the same for every cabinet, so they must be
  // renumbered once the cabinet has its id. Values with a scale are fractions: 800 of 1000 is a
  // brightness of 80 per cent, and 280 of 100 is a gamma of 2.8.
  const { slotId, connectorId, cabinetIndex, netportID, modelName, size } = wish;
  return {
    cabinetIdObj: { slotId, connectorId },
    cabinetIndex,
    slotID: slotId,
    netportID,
    ...size,
    version: 'V1.2.0',
    cabinetBaseInfo: {
      manufacturer: 'Sample Displays',
      modelName,
      receivingCardModelName: 'Receiver 8',
      fpgaVersion: 'V3.4',
      mcuVersion: 'V1.7',
      remark: '',
      functionTable: { lowGray: OnOff.on, moduleFlash: OnOff.on, brightnessOverdrive: true },
    },
    cabinetDisplayParam: {
      displayMode: CabinetDisplayMode.Normal,
      testPattern: 0,
      indicatorLightState: OnOff.on,
      brightDecayEnable: OnOff.off,
      cableDisconnected: PrestoreImageType.black,
      brightness: { ratio: 800, ratioScale: 1000, nit: 800 },
      peakBrightness: { value: 1000 },
      brightnessOverdrive: { brightnessOverdrive: OnOff.off, brightnessCorrPre: 1200, brightnessCorrAfter: 1000 },
      gamma: { gammaValue: 280, gammaValueScale: 100 },
    },
    cabinetCorrectionParam: {
      correctionEffectSwitch: { lowGraySwitchEnable: OnOff.off },
      lowGrayFlag: OnOff.off,
      factoryChroma: OnOff.on,
    },
    cabinetModules: count(MODULES_PER_CABINET).map((moduleID) => ({ moduleID })),
    monitor: { temperature: 38, voltage: 4.2, errorBits: 0 },
  };
}

/**
 * Index 17 is in column 2 and row 5, which puts it at x 384 and y 900.
 */
const place = ({ cabinetID, width, height }: CabinetRecord, index: number): PlacedCabinet => ({
  cabinetID,
  cabinetPosition: { x: Math.floor(index / ROWS) * width, y: (index % ROWS) * height },
  cabinetSize: { width, height },
  angle: 0,
});

/**
 * The index is all it needs, so it can be handed straight to `map`. The load stays 0 until the
 * topology is settled.
 */
export const seedPort = (netportIndex: number): NetPortRecord => ({
  netportID: netportIndex + 1,
  netportIndex,
  netPortMode: NetPortMode.physics,
  fiberPortId: 0,
  linkState: LinkState.normalLink,
  backupState: OnOff.off,
  useRatio: 0,
});

const seedCanvas = (screenId: number, topologyList: PlacedCabinet[]): Canvas => ({
  canvasID: 1,
  screenId,
  slotID: MAIN_SLOT,
  canvasIndex: 0,
  canvasSize: {
    canvasWidth: COLUMNS * CABINET_SIZE.width,
    canvasHeight: ROWS * CABINET_SIZE.height,
    maxFrameRate: 60,
    isCustomResolution: OnOff.off,
  },
  canvasPosition: { x: 0, y: 0 },
  realCabinetRect: { width: 0, height: 0 },
  correctCabinetRect: { x: 0, y: 0, width: 0, height: 0 },
  topologyList,
  isOnline: true,
});

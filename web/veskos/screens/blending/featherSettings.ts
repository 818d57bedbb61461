// What the operator can set at the edges of outputs: the feathers at the seams of the basic mode, and the areas of the
// advanced mode with theirs.
import type { Field } from '../../../kit/form/section';
import { getFusionModeFeature, readFusionLimits } from '../../device/capabilities/fusionFeatures';
import { section } from '../../device/settings/section';
import { EdgeFusionMode, type EdgeSide } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { Feather, FusionArea } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { isAmong, type ScreenOutput } from '../mosaic/changeOutputs';
import { readScreen } from '../stores/screenStore';
import {
  type FeatherReset,
  findFeather,
  handleAdvancedFeatherReset,
  handleFusionAreaAttrChange,
  MIN_AREA_LENGTH_PX,
  readFusionAreas,
  withFeather,
} from './areaBlending';
import { handelBasicGammaReset, handleBasicOverlapGammaChange, listSelectedSides } from './basicBlending';
import { type BorderSide, getSelectedBorderLimit, getSelectedBordersInfo } from './outputGrid';
import { type OutputSpot, outputSetting } from './outputSetting';

const { basic, advanced } = EdgeFusionMode;

interface SeamBorder extends OutputSpot {
  side: BorderSide;
  /** The widest feather that the output has room for. */
  roomPx: number;
}

export interface AreaSpot extends OutputSpot {
  areaIndex: number;
}

interface AreaBorder extends AreaSpot {
  side: BorderSide;
}

type Typed = Pick<OutputSpot, 'sn' | 'screenType'>;

const limitsIn = (mode: EdgeFusionMode) => (spot: Typed) => readFusionLimits(spot.sn, spot.screenType, mode);
const basicLimits = limitsIn(basic);
const areaLimits = limitsIn(advanced);

const describeFeather =
  (mode: EdgeFusionMode) =>
  ({ sn, screenType }: Typed) => {
    const description = readDeviceXml(sn);
    return description && (getFusionModeFeature(description, screenType, mode)?.child('Feather') ?? undefined);
  };

/** Lists both sides of each seam that is selected. */
export function listSeamBorders({ guid, type: screenType, mosaic }: ScreenRecord, side: EdgeSide): SeamBorder[] {
  const roomPx = Math.floor((getSelectedBorderLimit(getSelectedBordersInfo(mosaic.outputs, side)) ?? 0) / 2);
  return mosaic.outputs.flatMap((output) =>
    listSelectedSides(output, mosaic.outputs, side).map((own) => ({
      ...output,
      guid,
      screenType,
      side: own,
      roomPx,
      spot: String(own),
    })),
  );
}

export const toAreaSpot = (
  { guid, type: screenType }: Pick<ScreenRecord, 'guid' | 'type'>,
  output: ScreenOutput,
  areaIndex: number,
): AreaSpot => ({ ...output, guid, screenType, areaIndex, spot: `area ${areaIndex}` });

export const toAreaBorder = (area: AreaSpot, side: BorderSide): AreaBorder => ({
  ...area,
  side,
  spot: `${area.spot} ${side}`,
});

type FeatherPart = FeatherReset['resetType'];

const featherFields = <Border extends Typed>(
  limitsOf: ReturnType<typeof limitsIn>,
  roomOf: (border: Border) => number,
  findReset: (border: Border, part: FeatherPart) => Feather,
): Field<Border, Feather, MessageId>[] => [
  {
    kind: 'slider',
    path: 'gamma',
    labelId: 'screen-attribute-fusion-eclosion-gamma',
    feature: 'Gamma',
    unit: {
      toShown: (gamma, border) => Number((gamma * limitsOf(border).gamma.coefficient).toFixed(2)),
      toStored: (shown, border) => Math.round(shown / limitsOf(border).gamma.coefficient),
      step: 0.1,
    },
    // A description may leave the limits out.
    range: (_, border) => limitsOf(border).gamma,
    reset: (feather, border) => ({ ...feather, gamma: findReset(border, 'gamma').gamma }),
  },
  {
    kind: 'slider',
    path: 'width',
    labelId: 'screen-attribute-fusion-eclosion-width',
    feature: 'Width',
    range(_, border) {
      const { min, max } = limitsOf(border).width;
      return { min, max: Math.min(max, roomOf(border)) };
    },
    reset: (feather, border) => ({ ...feather, width: findReset(border, 'width').width }),
  },
];

/** Gives the feather that one border has after a reset of all selected seams. */
function findSeamReset({ guid, side, screenType, ...output }: SeamBorder, part: FeatherPart): Feather {
  const limitsOf = ({ sn }: ScreenOutput) => basicLimits({ sn, screenType });
  const outputs = readScreen(guid)?.mosaic.outputs ?? [];
  const reset = handelBasicGammaReset(outputs, side, part, limitsOf).find(isAmong([bottomInterfaceKey(output)]));
  return findFeather(reset?.feather ?? [], { type: side }, basicLimits({ sn: output.sn, screenType }));
}

/** The feathers of the basic mode, which are alike at all selected seams. */
export const seamFeatherSection = section({
  titleId: 'layer-attr-feather',
  setting: outputSetting<SeamBorder, Feather>({
    read: (border) => findFeather(border.feather, { type: border.side }, basicLimits(border)),
    write: (border, feather) => ({
      area: border.area,
      feather: withFeather(border.feather, { type: border.side }, feather, basicLimits(border)),
    }),
    // A border that has become an outer edge since it was feathered loses its feather.
    settle: (outputs, { side, screenType }) =>
      handleBasicOverlapGammaChange(outputs, side, {}, ({ sn }) => basicLimits({ sn, screenType })),
  }),
  feature: describeFeather(basic),
  switchPath: 'enable',
  fields: featherFields<SeamBorder>(basicLimits, ({ roomPx }) => roomPx, findSeamReset),
});

function readArea(spot: AreaSpot): FusionArea {
  const areas = readFusionAreas(spot, areaLimits(spot));
  const area = areas[spot.areaIndex] ?? areas[0];
  if (!area) throw new Error('an output has at least one area');
  return area;
}

function writeArea(spot: AreaSpot, change: (area: FusionArea) => FusionArea) {
  const name = { outputKey: bottomInterfaceKey(spot), areaIndex: spot.areaIndex };
  const [changed] = handleFusionAreaAttrChange([spot], name, change, () => areaLimits(spot));
  return { feather: spot.feather, area: changed?.area ?? spot.area };
}

export const areaSetting = outputSetting<AreaSpot, FusionArea>({
  read: readArea,
  write: (spot, area) => writeArea(spot, (old) => ({ ...area, feather: old.feather })),
});

const AREA_FIELDS = [
  ['x', 'width', 'aoi-x'],
  ['y', 'height', 'aoi-y'],
] as const;

/** Where one area of an output lies, from the corner of what the output shows. */
export const areaSection = section({
  titleId: 'edge-blend-area',
  setting: areaSetting,
  feature: describeFeather(advanced),
  fields: [
    // The switch is a field, not part of the header: where the area cannot be adjusted, there is no other field.
    { kind: 'switch', path: 'enable', labelId: 'screen-attribute-fusion-open-status' },
    ...AREA_FIELDS.map(
      ([at, length, labelId]): Field<AreaSpot, FusionArea, MessageId> => ({
        kind: 'number',
        path: at,
        labelId,
        isOffered: (_, spot) => areaLimits(spot).isAreaAdjustable,
        range: (area, { crop }) => ({ min: 0, max: Math.max(0, crop[length] - area[length]) }),
      }),
    ),
    ...AREA_FIELDS.map(
      ([at, length]): Field<AreaSpot, FusionArea, MessageId> => ({
        kind: 'number',
        path: length,
        labelId: length === 'width' ? 'aoi-w' : 'aoi-h',
        isOffered: (_, spot) => areaLimits(spot).isAreaAdjustable,
        range: (area, { crop }) => ({
          min: Math.min(MIN_AREA_LENGTH_PX, crop[length]),
          max: Math.max(0, crop[length] - area[at]),
        }),
      }),
    ),
  ],
});

const SIDE_TITLES: Readonly<Record<BorderSide, MessageId>> = {
  0: 'edge-blend-top-side',
  1: 'edge-blend-bottom-side',
  2: 'edge-blend-left-side',
  3: 'edge-blend-right-side',
};

const areaFeatherSetting = outputSetting<AreaBorder, Feather>({
  read: (border) =>
    findFeather(readArea(border).feather, { type: border.side, areaIndex: border.areaIndex }, areaLimits(border)),
  write: (border, feather) =>
    writeArea(border, (area) => ({
      ...area,
      feather: withFeather(area.feather, { type: border.side, areaIndex: area.index }, feather, areaLimits(border)),
    })),
});

/** Gives the room that a feather has. It may not pass the middle of its output, nor leave its area. */
function getAreaRoom(border: AreaBorder): number {
  const length = border.side < 2 ? 'height' : 'width';
  return Math.min(readArea(border)[length], Math.floor(border.crop[length] / 2));
}

function findAreaReset(border: AreaBorder, resetType: FeatherPart): Feather {
  const { side: sideType, areaIndex } = border;
  const limits = areaLimits(border);
  const name = { resetType, sideType, areaIndex };
  const [reset] = handleAdvancedFeatherReset([border], bottomInterfaceKey(border), name, () => limits);
  return findFeather(reset?.area[areaIndex]?.feather ?? [], { type: sideType, areaIndex }, limits);
}

/** The feather on one side of an area. */
export const areaFeatherSection = (side: BorderSide) =>
  section({
    titleId: SIDE_TITLES[side],
    setting: areaFeatherSetting,
    feature: describeFeather(advanced),
    switchPath: 'enable',
    fields: featherFields<AreaBorder>(areaLimits, getAreaRoom, findAreaReset),
  });

import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { readFields } from '../../../kit/form/readFields';
import type { FusionLimits } from '../../device/capabilities/fusionFeatures';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { EdgeSide, ScreenType } from '../../foundation/enums/screen';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import type { Outputs, ScreenOutput } from '../mosaic/changeOutputs';
import { resizeOutputs } from '../mosaic/syncScreenEdid';
import { handelAdvancedAreaReset, handleFusionAreaAttrChange, readFusionAreas } from './areaBlending';
import {
  handelBasicGammaReset,
  handelBasicOverlapWidthReset,
  handleBasicOverLapWidthChange,
  handleBasicOverlapGammaChange,
  readOverlapWidth,
} from './basicBlending';
import { handleSettingEdge } from './bezels';
import { areaFeatherSection, toAreaBorder, toAreaSpot } from './featherSettings';
import { getSelectedBorderLimit, getSelectedBordersInfo } from './outputGrid';
import { getSplitSeam, rotateOutput } from './rotateOutputs';

const { top, bottom, left, right, none } = EdgeSide;
const LIMITS: FusionLimits = {
  gamma: { min: 10, max: 50, value: 22, coefficient: 0.1 },
  width: { min: 0, max: 2048, value: 0 },
  areaCount: 2,
  isAreaAdjustable: true,
};
const limitsOf = () => LIMITS;

const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });
/** Makes an output. All have the same id, each on a device of its own. */
const output = (sn: string, x: number, y: number): ScreenOutput => ({
  sn,
  interfaceId: 1,
  interfaceOnline: 1,
  name: sn,
  feather: [],
  area: [],
  rotate: { enable: 0, angle: 0 },
  pos: rect(x, y, 1920, 1080),
  crop: rect(0, 0, 1920, 1080),
});
const [A, B, C, D] = [output('a', 0, 0), output('b', 1920, 0), output('c', 0, 1080), output('d', 1920, 1080)];
const SQUARE = [A, B, C, D];
const corners = (outputs: Outputs) => outputs.map(getOutputVisibleRect).map(({ x, y }) => [x, y]);
const sidesOf = (outputs: Outputs) => outputs.map(({ feather }) => feather.map(({ type }) => type));

test('an overlap moves whole columns together, is held at its limit and can be taken back', () => {
  const overlapped = handleBasicOverLapWidthChange(SQUARE, right, 200.4);
  expect(corners(overlapped)).toEqual([
    [0, 0],
    [1720, 0],
    [0, 1080],
    [1720, 1080],
  ]);
  expect(readOverlapWidth(overlapped, left)).toBe(200);
  expect(readOverlapWidth(handleBasicOverLapWidthChange(SQUARE, top, 9e9), top)).toBe(1079);
  expect(handelBasicOverlapWidthReset(overlapped, left)).toEqual(SQUARE);
  const corner = SQUARE.slice(0, 3);
  expect([handleBasicOverLapWidthChange(corner, right, 200), readOverlapWidth(corner, right)]).toEqual([corner, 0]);
});

test('a feather lies on both sides of each seam, and never on an outer edge', () => {
  const feathered = handleBasicOverlapGammaChange(SQUARE, left, { enable: 1, width: 99_999 }, limitsOf);
  expect(sidesOf(feathered)).toEqual([[right], [left], [right], [left]]);
  expect(feathered[0]?.feather).toEqual([{ type: right, enable: 1, gamma: 22, width: 960 }]);
  const differing = handleBasicOverlapGammaChange(feathered, left, { gamma: 30.4 }, limitsOf);
  expect(differing.map(({ feather }) => feather[0]?.gamma)).toEqual([30, 30, 30, 30]);
  const reset = handelBasicGammaReset(differing, left, 'gamma', limitsOf);
  expect(reset.map(({ feather }) => feather[0])).toMatchObject(Array(4).fill({ gamma: 22, width: 960, enable: 1 }));
});

test('the smaller length of the selected borders is their limit', () => {
  const info = getSelectedBordersInfo(SQUARE, left);
  expect(getSelectedBorderLimit(info)).toBe(1920);
  expect(getSelectedBorderLimit(getSelectedBordersInfo(SQUARE, none))).toBeNull();
  const both = new Map([
    ...info,
    ...[...getSelectedBordersInfo(SQUARE, top)].map(([key, one]) => [`${key}'`, one] as const),
  ]);
  expect(getSelectedBorderLimit(both)).toBe(1080);
});

test('an area and its feathers stay inside the crop of their output', () => {
  const name = { outputKey: 'b_1', areaIndex: 1 };
  const changed = handleFusionAreaAttrChange(
    SQUARE,
    name,
    (area) => ({
      ...area,
      enable: 1,
      x: 1800,
      y: -5,
      width: 300,
      height: 10,
      feather: area.feather.map((one) => ({ ...one, width: 500 })),
    }),
    limitsOf,
  );
  const areas = changed[1]?.area ?? [];
  expect([changed[0], areas[0]?.enable, areas[1]]).toMatchObject([
    SQUARE[0],
    0,
    { enable: 1, ...rect(1620, 0, 300, 64) },
  ]);
  expect(areas[1]?.feather?.map(({ type, width, areaIndex }) => [type, width, areaIndex])).toEqual([
    [top, 64, 1],
    [bottom, 64, 1],
    [left, 300, 1],
    [right, 300, 1],
  ]);
  const reset = handelAdvancedAreaReset(changed, name, limitsOf);
  expect(reset[1]?.area[1]).toMatchObject(rect(0, 0, 1920, 1080));
  const whole = { ...LIMITS, isAreaAdjustable: false, areaCount: 1 };
  expect(readFusionAreas(changed[1] ?? B, whole)).toMatchObject([rect(0, 0, 1920, 1080)]);
});

test('an area without feathers of its own has those of its output that name it', () => {
  const feather = { type: top, enable: 1, gamma: 22, width: 30 };
  const area = { index: 1, enable: 1, ...rect(0, 0, 100, 100) };
  const output = { ...B, feather: [feather, { ...feather, areaIndex: 1 }], area: [area] };
  const readOn = (one: typeof B) =>
    readFusionAreas(one, LIMITS).flatMap((read) => read.feather.filter(({ enable }) => enable));
  expect(readOn(output)).toEqual([{ ...feather, areaIndex: 1 }]);
  expect(readOn({ ...output, area: [{ ...area, feather: [] }] })).toEqual([]);
});

test('a turned output takes its crop, feathers and areas along, and comes back from any angle', () => {
  const before: ScreenOutput = {
    ...output('a', 100, 200),
    crop: rect(20, 40, 1000, 600),
    feather: [{ type: top, enable: 1, gamma: 22, width: 30 }],
    area: [{ index: 0, enable: 1, ...rect(10, 20, 300, 100), feather: [] }],
  };
  const turned = rotateOutput(before, { enable: 1, angle: 90 });
  expect(turned).toMatchObject({
    crop: rect(440, 20, 600, 1000),
    feather: [{ type: right }],
    area: [rect(480, 10, 100, 300)],
    pos: { width: 1080, height: 1920 },
  });
  const middle = (one: ScreenOutput) => {
    const { x, y, width, height } = getOutputVisibleRect(one);
    return [x + width / 2, y + height / 2];
  };
  expect(middle(turned)).toEqual(middle(before));
  const off = rotateOutput(rotateOutput(turned, { enable: 1, angle: 270 }), { enable: 0, angle: 270 });
  expect(off).toEqual({ ...before, rotate: { enable: 0, angle: 270 } });
  expect(rotateOutput(off, { enable: 1, angle: 270 }).feather[0]?.type).toBe(left);
});

test.each([90, 270])('an output of an odd size is back in its place after a turn by %i degrees and back', (angle) => {
  const before = { ...A, crop: rect(11, 20, 801, 600), rotate: { enable: 0 as const, angle } };
  const turned = rotateOutput(before, { enable: 1, angle });
  const opposite = rotateOutput(turned, { enable: 1, angle: 360 - angle });
  for (const one of [turned, opposite]) expect(rotateOutput(one, before.rotate)).toEqual(before);
});

const SPLIT: ScreenOutput = { ...A, pos: rect(100, 200, 3840, 1080), crop: rect(1000, 0, 2000, 1080) };

test.each([
  ['stand side by side', 0, SPLIT, rect(2020, 200, 0, 1080)],
  ['stand one above the other', 90, SPLIT, rect(1560, 660, 1080, 0)],
  ['stand the other way round', 270, SPLIT, rect(1560, 820, 1080, 0)],
  ['are cut down to one', 90, { ...SPLIT, crop: rect(0, 0, 1920, 1080) }, undefined],
])('the line between the halves of an output goes where they %s', (_, angle, output, seam) => {
  expect(getSplitSeam(rotateOutput(output, { enable: 1, angle }))).toEqual(seam);
});

test('outputs with another timing keep a regular grid, and an overlap that is blended as far as before', () => {
  const row = [0, 1820, 3640].map((x, at) => ({
    ...output(String(at), x, 0),
    feather: [{ type: right, enable: 1 as const, gamma: 22, width: 99 }],
  }));
  const resized = resizeOutputs(row, { width: 1280, height: 720 });
  expect(corners(resized)).toEqual([0, 1213, 2426].map((x) => [x, 0]));
  expect(resized[0]).toMatchObject({ crop: rect(0, 0, 1280, 720), feather: [{ width: 66 }] });
  expect(resizeOutputs(resized, { width: 1280, height: 720 })).toEqual(resized);
});

test('only a grid has bezels', () => {
  const edge = { enable: 1 as const, width: 12.4, height: 8 };
  expect(handleSettingEdge(SQUARE, edge)).toEqual({ enable: 1, width: 12, height: 8 });
  expect(handleSettingEdge(SQUARE.slice(1), edge)).toBeUndefined();
});

test('a feather has limits also where the description gives none', () => {
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  manager.registerDevice('a');
  const description = describedBy({
    'device/screen_2.xml': `<Device><Screens><Screen Type="2"><Features><ProjectionFusion Support="1"><FusionModes>
      <FusionMode Value="1"><Feather><Gamma Value="22" Coefficient="0.1"/><Width Value="0"/></Feather></FusionMode>
    </FusionModes></ProjectionFusion></Features></Screen></Screens></Device>`,
  });
  manager.updateDeviceStoreByKey('a', DeviceStoreKey.xml, description);
  const border = toAreaBorder(toAreaSpot({ guid: '', type: ScreenType.normal }, A, 0), left);
  expect(readFields(areaFeatherSection(left), [border])).toMatchObject([
    { min: 0, max: 5 },
    { min: 0, max: 960 },
  ]);
});

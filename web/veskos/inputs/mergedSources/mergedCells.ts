// A merged source is made of several inputs, in rows and columns of equal cells. Each device describes the layouts that
// it can merge, and how large the whole may be.
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import type { Description, DeviceXmlReader } from '../../device/utils/xml/readers';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord, MergedCell } from '../../foundation/types/interface';

/** The element of a description that describes one layout. */
export interface MergedLayoutFeature {
  PitId: number;
  Row: number;
  Column: number;
  MaxPixel: number;
  /** In pixels a second. Without it the most pixels are taken 60 times. */
  MaxBandWidth?: number;
  MaxWidth: number;
  MaxHeight: number;
  Rectangle: readonly (Record<'X' | 'Y' | 'Width' | 'Height', number> & { MinWidth?: number; MinHeight?: number })[];
}

const USUAL_RATE = 60;

const toNumber = (element: DeviceXmlReader, name: string) => element.number(name) ?? 0;

function readLayout(element: DeviceXmlReader): MergedLayoutFeature {
  const read = (name: string) => toNumber(element, name);
  return {
    PitId: read('PitId'),
    Row: read('Row'),
    Column: read('Column'),
    MaxPixel: read('MaxPixel'),
    MaxBandWidth: element.number('MaxBandWidth'),
    MaxWidth: read('MaxWidth'),
    MaxHeight: read('MaxHeight'),
    Rectangle: element.list('Rectangle').map((one) => ({
      X: toNumber(one, 'X'),
      Y: toNumber(one, 'Y'),
      Width: toNumber(one, 'Width'),
      Height: toNumber(one, 'Height'),
      MinWidth: one.number('MinWidth'),
      MinHeight: one.number('MinHeight'),
    })),
  };
}

/** The layouts that a device can merge. Most devices have none. */
export function listMergedLayouts(description: Description): MergedLayoutFeature[] {
  const feature = description?.feature()?.child('Features.MosaicSource');
  return feature?.supports() ? feature.list('Template').map(readLayout) : [];
}

/** The largest cell in each direction, while the other side stays as it is. */
export function computeMergedCellMaxSize(
  { MaxBandWidth, MaxWidth, MaxHeight }: Pick<MergedLayoutFeature, 'MaxBandWidth' | 'MaxWidth' | 'MaxHeight'>,
  { total, row, col, width, height }: Size & { total: number; row: number; col: number },
  frameRate: number,
): { maxWidth: number; maxHeight: number } {
  const bandwidth = MaxBandWidth || total * USUAL_RATE;
  return {
    maxWidth: Math.min(Math.floor(MaxWidth / col), Math.floor(bandwidth / row / col / height / frameRate)),
    maxHeight: Math.min(Math.floor(MaxHeight / row), Math.floor(bandwidth / row / col / width / frameRate)),
  };
}

/** A layout as the editor works with it. `size` is that of the cells, in place of the usual one. */
export function buildMergedSourceSlot(layout: MergedLayoutFeature, step = 1, frameRate = USUAL_RATE, size?: Size) {
  const { PitId, Row: row, Column: col, MaxPixel: total, Rectangle: rectangles } = layout;
  const [first] = rectangles;
  const { width, height } = size ?? { width: first?.Width ?? 0, height: first?.Height ?? 0 };
  return {
    id: PitId,
    point: { row, col },
    rect: {
      ...computeMergedCellMaxSize(layout, { total, row, col, width, height }, frameRate),
      minWidth: first?.MinWidth ?? 0,
      minHeight: first?.MinHeight ?? 0,
      total,
      step,
    },
    options: rectangles.map(({ X: x, Y: y, Width, Height }): Rectangle => ({ x, y, width: Width, height: Height })),
  };
}

export type MergedSourceSlot = ReturnType<typeof buildMergedSourceSlot>;

/** What a merged source is made of. */
export interface MergedSource {
  interfaceId: number;
  mosaicId: number;
  sourceName: string;
  sources: readonly MergedCell[];
}

export const listMergedSources = (interfaces: readonly InterfaceRecord[]): MergedSource[] =>
  interfaces
    .filter(({ type }) => type === InterfaceType.MosaicSource)
    .map(({ interfaceId, interfaceIdObj, general, mosaicSourceList = [] }) => ({
      interfaceId,
      mosaicId: interfaceIdObj.connectorId,
      sourceName: general.name,
      sources: mosaicSourceList,
    }));

type Timed = Pick<InterfaceRecord, 'actualThumbTiming'>;

/** The frame rate of a merged source, which is that of its slowest input. */
export const getMergedFrameRate = (sourceList: readonly Partial<Timed>[]): number =>
  sourceList.length === 0 ? 0 : Math.min(...sourceList.map((source) => source.actualThumbTiming?.frame ?? 0));

export function buildMergedSourceInfo(
  { sourceName, sources, interfaceId }: Pick<MergedSource, 'sourceName' | 'sources' | 'interfaceId'>,
  sourceList: readonly Partial<Timed>[],
  layoutConf: MergedLayoutFeature | undefined,
  capacity: ConnectorCapacity | undefined,
  timing?: Size & { frame?: number },
) {
  const cell = sources[0]?.pos;
  return {
    name: sourceName,
    sourceName,
    interfaceId,
    sourceType: LayerSourceType.splice,
    sourceList,
    layoutConf,
    width: cell?.width ?? 0,
    height: cell?.height ?? 0,
    frameRate: timing?.frame ?? getMergedFrameRate(sourceList),
    interfaceCapacity: capacity ?? ConnectorCapacity.invalid,
    timing: { width: timing?.width ?? 0, height: timing?.height ?? 0 },
  };
}

/** Gives the first item of each type. */
export const uniqueByType = <Item extends { type?: InterfaceType }>(list: readonly Item[]): Item[] =>
  list.filter((item, at) => item.type && list.findIndex(({ type }) => type === item.type) === at);

export const buildConnectorTypeOptions = (
  interfaces: readonly { type: InterfaceType }[],
  names: Readonly<Partial<Record<InterfaceType, string>>>,
  chosen: InterfaceType | undefined,
) => ({
  options: interfaces.map(({ type }) => ({ label: String(names[type] ?? ''), value: Number(type) })),
  value: chosen ?? '',
});

/** The inputs of a merged source, each with its cell. */
export const joinSubSourcesWithInterfaces = (
  [merged]: readonly Pick<MergedSource, 'sources'>[],
  interfaces: readonly InterfaceRecord[],
) =>
  (merged?.sources ?? []).flatMap((mosica) => {
    const found = interfaces.find(({ interfaceId }) => interfaceId === mosica.id);
    return found ? { ...found, mosica } : [];
  });

/** The layout that these cells lie in. */
export function findLayoutOf(cells: readonly MergedCell[], layouts: readonly MergedLayoutFeature[]) {
  const count = (side: 'x' | 'y') => new Set(cells.map(({ pos }) => pos[side])).size;
  const [row, col] = [count('y'), count('x')];
  return layouts.find(({ Row, Column }) => Row === row && Column === col);
}

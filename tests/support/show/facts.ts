// The words in which both sides of the comparison describe a thing.

import type { Rectangle } from '../../../web/common/geometry/shapes';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import type { LayerRecord, SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { PresetDetail, PresetRecord } from '../../../web/veskos/foundation/types/preset';
import type { DeviceScreenInfo, MosaicOutput } from '../../../web/veskos/foundation/types/screen';

/** Statements about the show, by what they are about. */
export type Facts = Record<string, string>;

/** Notes a fact. A thing that is there twice has both, and so differs from any single one. */
export function note(facts: Facts, key: string, fact: string): void {
  facts[key] = key in facts ? `${facts[key]} AND ${fact}` : fact;
}

export const sayScene = (region: RegionFlag) => (region === RegionFlag.PGM ? 'PGM' : 'PVW');

export const sayRectangle = ({ x, y, width, height }: Rectangle) => `${width}x${height} at ${x},${y}`;

export const sayMarks = (marks: Record<string, unknown>) => `[${Object.keys(marks).filter((mark) => marks[mark])}]`;

export const sayOutput = ({ pos, crop }: MosaicOutput) => `${sayRectangle(pos)} cropped to ${sayRectangle(crop)}`;

export const sayShare = ({ screenId, general, freeze, ftb, pgmEdit }: DeviceScreenInfo) =>
  `${screenId} "${general.name}" ${sayMarks({ FRZ: freeze, FTB: ftb.enable, pgmEdit })}`;

export const saySource = (source: SourceReference | undefined) => `source ${source?.sourceType}/${source?.sourceId}`;

export function sayLayer({ layerIdObj, serial, window, source, zorder, enable, isLock }: LayerRecord): string {
  const place = `${sayScene(layerIdObj.sceneType)} of screen ${layerIdObj.attachScreenId}`;
  const shows = saySource(source?.general);
  return `no. ${serial} in ${place}, ${sayRectangle(window)}, ${shows}, order ${zorder} ${sayMarks({ off: !enable, isLock })}`;
}

export const sayPreset = (
  { name, guid, currentRegion }: Pick<PresetRecord, 'name' | 'guid' | 'currentRegion'>,
  detail: PresetDetail | undefined,
) =>
  `"${name}" ${guid} in regions ${currentRegion} with layers ${detail?.layers.map(({ layerId }) => layerId) ?? 'unread'}`;

import type { ServiceState } from '../../../../simulator/model/state';
import { isEqual } from '../../../../web/common/isEqual';
import { isRecord } from '../../../../web/common/isRecord';
import { LayerTypeBit, type RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../../web/veskos/foundation/types/layer';
import { A, B, MAIN } from '../../showBench';
import type { Stage } from '../Stage';

type Layer = LayerRecord & { sn: string };

const NAMES: Partial<Record<LayerTypeBit, string>> = {
  [LayerTypeBit.bkg]: 'background',
  [LayerTypeBit.osd]: 'OSD',
  [LayerTypeBit.cut]: 'key',
};

/** What can be switched off, and then looks like nothing, whatever else it holds. */
const OPTIONAL = ['crop', 'mask', 'border', 'cutout', 'cutFill'] as const;

const MIDDLE = { R: 50, G: 50, B: 50, coefficient: 50 };
const NEUTRAL = { contrast: MIDDLE, brightness: MIDDLE, saturation: 50, hue: 0 };

/** Writes a value in the same way whatever order its fields have. */
const toText = (value: unknown) =>
  JSON.stringify(value, (_, part) =>
    isRecord(part) ? Object.fromEntries(Object.entries(part).sort(([a], [b]) => a.localeCompare(b))) : part,
  );

function readEffects(layer: Layer): string[] {
  const { general, imageQuality, opacity, shadow, osd } = layer;
  const { flipType, isFreeze, isInverse, isMonochrome } = general;
  const effects: Record<string, unknown> = { flipType, isFreeze, isInverse, isMonochrome, osd };
  if (opacity !== 100) effects.opacity = opacity;
  if (!isEqual(imageQuality, NEUTRAL)) effects.imageQuality = imageQuality;
  for (const key of OPTIONAL) effects[key] = layer[key]?.enable === OnOff.on && layer[key];
  // A switch first takes the cursor of a colour pick away.
  if (effects.cutout) effects.cutout = { ...layer.cutout, cursor: undefined };
  effects.shadow = shadow?.general.enable === OnOff.on && shadow;
  return Object.entries(effects).flatMap(([name, value]) => (value ? `${name} ${toText(value)}` : []));
}

/**
 * All that an audience sees of the screen "Main", one entry for each layer from back to front, with the serial number
 * of its device. Ids and names are left out, since nobody sees them on air.
 */
function readLook(layers: readonly Layer[], region: RegionFlag): string[] {
  return layers
    .filter(({ layerIdObj: { sceneType, screenGuid } }) => sceneType === region && screenGuid === MAIN)
    .filter(({ enable }) => enable === OnOff.on)
    .sort((a, b) => a.sn.localeCompare(b.sn) || a.layerIdObj.type - b.layerIdObj.type || a.zorder - b.zorder)
    .map((layer) => {
      const { sn, layerIdObj, window, source } = layer;
      const { x, y, width, height } = window;
      const { sourceId, sourceType } = source.general;
      const kind = NAMES[layerIdObj.type] ?? 'layer';
      const place = `${sn.at(-1)} ${kind} ${x},${y} ${width}x${height} source ${sourceType}:${sourceId}`;
      return [place, ...readEffects(layer)].join(', ');
    });
}

/** Several checks ask for the look after each change. */
const looks = new WeakMap<ServiceState['devices'], Partial<Record<RegionFlag, string[]>>>();

export function readStateLook({ devices }: ServiceState, region: RegionFlag): string[] {
  const known = looks.get(devices) ?? {};
  looks.set(devices, known);
  known[region] ??= readLook(
    [A, B].flatMap((sn) => devices[sn]?.layerList.map((one) => ({ ...one, sn })) ?? []),
    region,
  );
  return known[region];
}

export const readDeviceLook = ({ service }: Stage, region: RegionFlag) => readStateLook(service.state, region);

/** What two looks do not have in common. */
export const compareLooks = (shown: readonly string[], real: readonly string[]) => ({
  shown: shown.filter((one) => !real.includes(one)),
  really: real.filter((one) => !shown.includes(one)),
});

/** Lists the ids of the screens that a request of BLACK, FREEZE, CUT, TAKE or the T-bar is about. */
export function listSwitchedScreens(body: string): string[] {
  const request: { screenGuidList: string[] } | { screenGuid: string }[] = JSON.parse(body);
  return Array.isArray(request) ? request.map(({ screenGuid }) => screenGuid) : request.screenGuidList;
}

import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { isBackground } from './findLayers';

/**
 * Copies the background of a screen to its other devices. The console switches and colours it only on the first one.
 * Gives what has changed on the others.
 */
export function passOnBackgrounds(
  { state }: Step,
  first: DeviceState,
  layers: readonly LayerRecord[],
  copy: (from: LayerRecord, to: LayerRecord) => void,
): [DeviceState, LayerRecord[]][] {
  const { sn: firstSn } = first.baseInfo;
  return Object.values(state.devices).flatMap((device) => {
    if (device === first || !device.baseInfo.online) return [];
    const pairs = layers.filter(isBackground).flatMap((from) => {
      const { screenGuid, sceneType } = from.layerIdObj;
      const isSamePlace = ({ layerIdObj }: LayerRecord) =>
        layerIdObj.screenGuid === screenGuid && layerIdObj.sceneType === sceneType;
      const isFirst = listSns(state, screenGuid)[0] === firstSn;
      const to = isFirst && device.layerList.find((layer) => isBackground(layer) && isSamePlace(layer));
      return to ? [{ from, to }] : [];
    });
    for (const { from, to } of pairs) copy(from, to);
    return pairs.length > 0 ? [[device, pairs.map(({ to }) => to)]] : [];
  });
}

const listSns = ({ devices }: Step['state'], guid: string) =>
  Object.keys(devices)
    .filter((sn) => devices[sn]?.screenList.some((screen) => screen.guid === guid))
    .sort();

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

/** Lists the devices of a screen. Those without an output there come last. */
function listSns({ devices }: Step['state'], guid: string): string[] {
  const findShare = (sn: string) => devices[sn]?.screenList.find((screen) => screen.guid === guid);
  const isIdle = (sn: string) => findShare(sn)?.mosaic.outputs.length === 0;
  return Object.keys(devices)
    .filter(findShare)
    .sort()
    .sort((a, b) => Number(isIdle(a)) - Number(isIdle(b)));
}

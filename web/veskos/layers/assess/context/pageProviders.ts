// What the assessment needs to know of a device and finds in no single section of its store.
import { nameCardsWithSerial } from '../../../device/cards/cardNames';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { LedCanvasesByScreen } from '../caches/screenCache';

/** Numbers the descriptions, because comparing their whole texts at every drag step would take too long. */
const descriptionNumbers = new WeakMap<object, number>();
let descriptionCount = 0;

function numberDescription(description: object | undefined): number {
  if (!description) return 0;
  const number = descriptionNumbers.get(description) ?? ++descriptionCount;
  descriptionNumbers.set(description, number);
  return number;
}

export const readLedCanvases = (sn: string): LedCanvasesByScreen =>
  new Map(
    (deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.screenList) ?? []).flatMap(({ guid, canvasInfoList }) =>
      canvasInfoList?.length ? [[guid, { ...canvasInfoList[0], canvasInfoList }] as const] : [],
    ),
  );

/** Gives a card the name that it has everywhere else on the page. */
export const readCardName = (sn: string, slot: number): string | undefined =>
  nameCardsWithSerial(deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo)?.subcards ?? []).find(
    ({ slotId }) => slotId === slot,
  )?.name;

/**
 * Names all that a plug-in is told only at its start. When it changes, the plug-in is told everything anew: no later
 * message carries the mode of the layers, the cards or the feature description.
 */
export function readDeviceSignature(sn: string): string {
  const base = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo);
  const cards = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.subcardList) ?? [];
  const canvases = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.canvasList) ?? [];
  return JSON.stringify([
    base?.projectInfo?.identify,
    base?.mode?.workMode,
    base?.senderCapacityInfo?.capacity,
    base?.layerMode,
    cards.map(({ slotId, modelId, online, mode }) => [slotId, modelId, online, mode]),
    canvases.length > 0,
    numberDescription(deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.xml)),
  ]);
}

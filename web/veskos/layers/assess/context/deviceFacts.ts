// What the assessment needs to know of a device and finds in no single section of its store.
import { nameCardsWithSerial } from '../../../device/cards/cardNames';
import { SubcardType } from '../../../foundation/enums/cards';
import {
  readDeviceBaseInfo,
  readDeviceCanvasList,
  readDeviceScreenList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { AssessBaseInfo, InitDataMode } from '../caches/interfaceCache';
import type { LedCanvasesByScreen } from '../caches/screenCache';

const OUTPUT_SUBCARD_TYPES: readonly SubcardType[] = [SubcardType.Output, SubcardType.Sender, SubcardType.MVR];

/** Numbers the descriptions, because comparing their whole texts at every drag step would take too long. */
const descriptionNumbers = new WeakMap<object, number>();
let descriptionCount = 0;

function numberDescription(description: object | undefined): number {
  if (!description) return 0;
  const number = descriptionNumbers.get(description) ?? ++descriptionCount;
  descriptionNumbers.set(description, number);
  return number;
}

/** A project mixes devices of both modes. One that has canvases is judged by them. */
export const readInitDataMode = (sn: string): InitDataMode => (readDeviceCanvasList(sn).length > 0 ? 'canvas' : 'card');

export const readLedCanvases = (sn: string): LedCanvasesByScreen =>
  new Map(
    readDeviceScreenList(sn).flatMap(({ guid, canvasInfoList }) =>
      canvasInfoList?.length ? [[guid, { ...canvasInfoList[0], canvasInfoList }] as const] : [],
    ),
  );

/**
 * Joins the cards of the base information with those of the card list, which are newer. A card is known by slot and
 * model together.
 */
function mergeSubcards(base: readonly SubcardRecord[] = [], cards: readonly SubcardRecord[] = []): SubcardRecord[] {
  const merged = new Map<string, SubcardRecord>();
  for (const card of [...base, ...cards]) {
    if (card.slotId === undefined && card.modelId === undefined) continue;
    merged.set(`${card.slotId ?? ''}:${card.modelId ?? ''}`, card);
  }
  return [...merged.values()];
}

/** Gives the base information of a device with all its cards. */
export function readAssessBaseInfo(sn: string): AssessBaseInfo & { subcards: readonly SubcardRecord[] } {
  const base = readDeviceBaseInfo(sn);
  return { ...base, subcards: mergeSubcards(base?.subcards, readDeviceSubcardList(sn)) };
}

/**
 * Gives a card the name that it has everywhere else on the page. One without a name is called by its place among the
 * output cards, or by its slot.
 */
export function readCardName(sn: string, slotId: number): string {
  const cards = nameCardsWithSerial(readDeviceBaseInfo(sn)?.subcards ?? [], readDeviceXml(sn));
  const named = cards.find((card) => card.slotId === slotId);
  if (named?.name) return named.name;
  const stored = readDeviceSubcardList(sn);
  const slots = (stored.length > 0 ? stored : readAssessBaseInfo(sn).subcards)
    .filter(({ cardType }) => OUTPUT_SUBCARD_TYPES.includes(cardType))
    .map((card) => card.slotId)
    .sort((a, b) => a - b);
  return slots.includes(slotId) ? `Out ${slots.indexOf(slotId) + 1}` : String(slotId);
}

/**
 * Names all that a plug-in is told only at its start. When it changes, the plug-in is told everything anew: no later
 * message carries the mode of the layers, the cards or the feature description.
 */
export function readDeviceSignature(sn: string): string {
  const base = readDeviceBaseInfo(sn);
  return JSON.stringify([
    base?.projectInfo?.identify,
    base?.mode?.workMode,
    base?.senderCapacityInfo?.capacity,
    base?.layerMode,
    readDeviceSubcardList(sn).map(({ slotId, modelId, online, mode }) => [slotId, modelId, online, mode]),
    readInitDataMode(sn),
    numberDescription(readDeviceXml(sn)),
  ]);
}

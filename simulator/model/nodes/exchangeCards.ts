/*
 * Swaps the plug-in cards of a device and brings its connectors into line. Cards that are not
 * wished for leave first, and their connectors are released and removed, then the new cards are
 * plugged in with ids that are free by then. The reports come last, so that they describe the
 * finished device.
 */
import { SubcardType } from '../../../web/veskos/foundation/enums/cards';
import { reportBaseInfo } from '../deviceStatus';
import { createInterfaces } from '../interfaces/cardConnectors';
import { forgetLostSources } from '../interfaces/forgetLostSources';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { createCard, MAIN_SLOT } from './deviceModels';
import { reportEcho } from './echo';
import { findCard } from './lookups';
import { releaseInputs, releaseOutputs } from './releaseInterfaces';
import type { Subcard } from './sections';

type Wish = Pick<Subcard, 'slotId' | 'modelId' | 'cardType'>;

/** Puts other cards into a device. The main card and others that stay keep their connectors with all settings. */
export function exchangeCards(step: Step, device: DeviceState, wishes: Wish[]): void {
  // Slots 3 and 3 make a set of one for two wishes, which is refused before anything changes.
  if (new Set(wishes.map(({ slotId }) => slotId)).size < wishes.length) refuse('a slot takes one card');
  const isSame = (a: Wish, b: Wish) => a.slotId === b.slotId && a.modelId === b.modelId;
  const staying = device.subcardList.filter(
    (card) => card.slotId === MAIN_SLOT || wishes.some((wish) => isSame(wish, card)),
  );
  // A wish for a slot whose card stays adds nothing, so the main card cannot be replaced.
  const added = wishes
    .filter(({ slotId }) => !staying.some((card) => card.slotId === slotId))
    .map(({ slotId, modelId, cardType }) =>
      createCard(slotId, modelId, cardType, `${SubcardType[cardType] ?? 'Card'} ${slotId + 1}`),
    );

  device.subcardList = staying;
  // The new cards are not in the list yet, so the connectors of a slot that changes its model
  // count as leaving too.
  const leaving = device.interfaceList.filter(({ slotId }) => !findCard(device, slotId));
  releaseOutputs(step, device, leaving);
  releaseInputs(step, device, leaving);
  device.interfaceList = device.interfaceList.filter((record) => !leaving.includes(record));
  forgetLostSources(step, device);

  for (const card of added) plugIn(device, card);
  // New cards were appended at the end, so the order by slot has to be restored.
  device.subcardList.sort((a, b) => a.slotId - b.slotId);
  reportBaseInfo(step, device);
  reportInterfaces(step, device);
  reportEcho(step, device);
}

/** Puts a card in. Its ids go by its place among the cards of its kind, so it takes the first place with free ids. */
function plugIn(device: DeviceState, card: Subcard): void {
  const taken = new Set(device.interfaceList.map(({ interfaceId }) => interfaceId));
  const cards = [card];
  const create = () => createInterfaces(device.baseInfo, cards).filter(({ slotId }) => slotId === card.slotId);
  // Each placeholder moves the card one place further among its kind. If the first place gives ids
  // 0 to 3 and 2 is taken, one placeholder makes it try the second. Placeholders have slot -1, so
  // the filter drops their connectors.
  while (create().some(({ interfaceId }) => taken.has(interfaceId))) cards.unshift({ ...card, slotId: -1 });
  device.interfaceList.push(...snapshot(create()));
  device.subcardList.push(card);
}

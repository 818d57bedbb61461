import { useMemo } from 'react';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { SubcardRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { PanelLayout } from './layout/panelLayout';
import { getSlotCardStatus, REPLACED_CARD_TIPS, type SlotStatus } from './slotStatus';

type SlotNote = Pick<SlotStatus, 'subCardErrorTips'> & { slotId: number };

const NORMAL: MessageId = 'device-subcard-err-normal';

function listNotes(cards: readonly SubcardRecord[]): SlotNote[] {
  const firstInSlot = cards.filter(({ slotId }, at) => cards.findIndex((one) => one.slotId === slotId) === at);
  return firstInSlot.flatMap((card) => {
    const { subCardErrorTips } = getSlotCardStatus({ subcards: cards }, card);
    const isWorthANote = subCardErrorTips.some((tip) => tip !== NORMAL);
    return isWorthANote ? { slotId: card.slotId, subCardErrorTips } : [];
  });
}

/** The notes below the panel that say what is wrong with the cards, and what the operator can do about it. */
export function SlotNotes({ sn, layout }: { sn: string; layout: PanelLayout }) {
  const formatMessage = useFormatMessage();
  // The faults are read as a text, so that a signal that comes or goes does not draw this again.
  const found = useDeviceValue(sn, DeviceStoreKey.subcardList, (cards = []) => JSON.stringify(listNotes(cards)));
  const notes = useMemo(() => JSON.parse(found) as SlotNote[], [found]);
  if (notes.length === 0) return null;
  return (
    <ul className="slot-notes">
      {notes.map(({ slotId, subCardErrorTips }) => (
        <li key={slotId} data-note={slotId}>
          <strong>{layout.elements.find((slot) => slot.slotId === slotId)?.label ?? slotId + 1}</strong>
          {subCardErrorTips[0] === REPLACED_CARD_TIPS[0] ? (
            <SubcardTips />
          ) : (
            subCardErrorTips.map((id) => <p key={id}>{formatMessage({ id })}</p>)
          )}
        </li>
      ))}
    </ul>
  );
}

/** The advice for a card that was replaced by one of another type. */
export function SubcardTips() {
  const formatMessage = useFormatMessage();
  return REPLACED_CARD_TIPS.map((id) => <p key={id}>{formatMessage({ id })}</p>);
}

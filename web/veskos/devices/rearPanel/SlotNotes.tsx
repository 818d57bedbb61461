import { useContext, useMemo } from 'react';
import { getSubcardDisplayName } from '../../device/cards/describedCardNames';
import { LocaleContext } from '../../foundation/instances/localeContext';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { SubcardRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getSlotCardStatus, REPLACED_CARD_TIPS, type SlotStatus } from './slotStatus';

type SlotNote = Pick<SlotStatus, 'subCardErrorTips'> & Pick<SubcardRecord, 'slotId' | 'modelId'>;

const NORMAL: MessageId = 'device-subcard-err-normal';

function listNotes(cards: readonly SubcardRecord[]): SlotNote[] {
  const firstInSlot = cards.filter(({ slotId }, at) => cards.findIndex((one) => one.slotId === slotId) === at);
  return firstInSlot.flatMap((card) => {
    const { subCardErrorTips } = getSlotCardStatus({ subcards: cards }, card);
    const isWorthANote = subCardErrorTips.some((tip) => tip !== NORMAL);
    return isWorthANote ? { slotId: card.slotId, modelId: card.modelId, subCardErrorTips } : [];
  });
}

/** The notes below the panel that say what is wrong with the cards, and what the operator can do about it. */
export function SlotNotes({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  // The faults are read as a text, so that a signal that comes or goes does not draw this again.
  const found = useDeviceValue(sn, DeviceStoreKey.subcardList, (cards = []) => JSON.stringify(listNotes(cards)));
  const notes = useMemo(() => JSON.parse(found) as SlotNote[], [found]);
  if (notes.length === 0) return null;
  return (
    <ul className="slot-notes">
      {notes.map(({ slotId, modelId, subCardErrorTips }) => (
        <li key={slotId} data-note={slotId}>
          <strong>{getSubcardDisplayName({ slotId, modelId }, description, locale)}</strong>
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

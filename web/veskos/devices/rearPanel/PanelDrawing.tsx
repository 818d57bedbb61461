/*
 * Draws the panel as one SVG whose viewBox is the size of the layout, with one group for each
 * slot. The layout first goes through applyPanelConfigTweaks, which may lock some connectors of a
 * main card. Each slot then reads its card from the device store and hands the connectors of its
 * customElement to PanelElements, along with the shared picture that holds their signal states.
 * Pressing a card's name writes its click to lastDeviceClickAtom, and the slot reads the same atom
 * back to show itself as chosen.
 */
import { useContext, useMemo } from 'react';
import { getCardModelName } from '../../device/cards/describedCardNames';
import { BoardModelId } from '../../foundation/enums/device';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { toCardClick } from '../attributes/cardClick';
import { isSameClick, lastDeviceClickAtom } from '../attributes/deviceClick';
import { applyPanelConfigTweaks, isTweakedYorv1 } from './applyPanelConfigTweaks';
import { drawnButton } from './drawnButton';
import type { PanelLayout, PanelSlotElement } from './layout/panelLayout';
import { PanelElements } from './PanelElements';
import type { PanelPicture } from './panelPicture';
import { getSlotCardStatus, type SlotStatus } from './slotStatus';
import { useBorrowedOutSlots } from './useBorrowedOutSlots';

interface PanelDrawingProps {
  sn: string;
  layout: PanelLayout;
  picture: PanelPicture;
}

/** The drawing of the panel's slots, cards and connectors, each with what is known of it now. */
export function PanelDrawing({ sn, layout, picture }: PanelDrawingProps) {
  const formatMessage = useFormatMessage();
  const isTweaked = useDeviceValue(sn, DeviceStoreKey.baseInfo, isTweakedYorv1);
  // Locking makes new element objects, so without the memo a locked connector would get a new
  // element at each render and the memo of PanelConnector would not hold for it.
  const { size, elements } = useMemo(
    () => applyPanelConfigTweaks({ panelConfig: layout, isYorv1WithSwitchAndLargeLoadParam: isTweaked }),
    [layout, isTweaked],
  );
  const lending = useBorrowedOutSlots(sn);
  return (
    <div className="panel-scroller">
      <svg
        viewBox={`0 0 ${size.width} ${size.height}`}
        // Drawn smaller, its letters could not be read.
        style={{ minWidth: `max(${size.width}px, var(--least-width))` }}
        role="toolbar"
        aria-label={formatMessage({ id: 'device-home-rear-panel' })}
      >
        <rect className="frame" width={size.width} height={size.height} rx={6} />
        {elements.map((element) => (
          <PanelSlot
            key={element.slotId}
            sn={sn}
            element={element}
            picture={picture}
            isLending={lending.has(element.slotId)}
          />
        ))}
      </svg>
    </div>
  );
}

/** The names of slots that are left out, because they say no more than that of their card. */
const PLAIN_SLOTS = ['', 'MainControl', 'MixCard'];

interface PanelSlotProps {
  sn: string;
  element: PanelSlotElement;
  picture: PanelPicture;
  isLending: boolean;
}

/**
 * Only the bar with the name is a button. The connectors lie beside it in the group and not inside
 * it, so a press on one of them does not also open the card.
 */
function PanelSlot({ sn, element, picture, isLending }: PanelSlotProps) {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  // A slot without a subType counts as BoardModelId._100000, which is taken below for an empty
  // slot.
  const { slotId, subType: modelId = BoardModelId._100000, position, size, label = '', customElement } = element;
  // The states are read as a text, so that a signal that comes or goes does not draw this again.
  const status = useDeviceValue(sn, DeviceStoreKey.subcardList, (cards = []) => {
    const card = cards.find((one) => one.slotId === slotId && one.modelId === modelId);
    const found = card && getSlotCardStatus({ subcards: cards }, card);
    return JSON.stringify(found ?? { subCardClassName: 'pulled-out', subCardErrorTips: [] });
  });
  // The same text gives the same object again, so the parsing is repeated only when the status has
  // changed.
  const { subCardClassName, subCardErrorTips } = useMemo(() => JSON.parse(status) as SlotStatus, [status]);
  // Slot and model must both match, so a card of another model in this slot does not lend its
  // name.
  const reportedName = useDeviceValue(
    sn,
    DeviceStoreKey.subcardList,
    (cards) => cards?.find((one) => one.slotId === slotId && one.modelId === modelId)?.name,
  );
  const isEmpty = modelId === BoardModelId._100000;
  // For an empty slot the click serves no press, as such a slot gets no button.
  const click = toCardClick(sn, { slotId, modelId }, isEmpty ? undefined : description);
  const isChosen = isSameClick(useAtomValue(lastDeviceClickAtom), click);

  // The number of the model is the last resort, so a card that nothing names is still told apart
  // from an empty slot.
  const cardName = isEmpty
    ? formatMessage({ id: 'panel-slot-empty' })
    : (getCardModelName(modelId, description, locale) ?? element.cardName ?? reportedName ?? String(modelId));
  // A slot "A" with a card "B" reads "A · B". When both names are equal, or the slot's is a plain
  // one, the card's name stands alone.
  const title = PLAIN_SLOTS.includes(label) || cardName === label ? cardName : `${label} · ${cardName}`;
  const open = () => lastDeviceClickAtom.set(click);
  const { width = 0, height = 0 } = size ?? {};
  return (
    <g
      className="panel-slot"
      transform={`translate(${position?.left ?? 0} ${position?.top ?? 0})`}
      data-slot={slotId}
      data-state={isEmpty ? 'empty' : subCardClassName}
    >
      <rect className="card" width={width} height={height} rx={4} />
      <g className="card-name" {...(!isEmpty && { 'aria-pressed': isChosen, ...drawnButton(open) })} aria-label={title}>
        <title>{[title, ...subCardErrorTips.map((id) => formatMessage({ id }))].join('\n')}</title>
        <rect className="ring" x={2} y={2} width={width - 4} height={16} rx={3} />
        <text x={8} y={14}>
          {shorten(title, isLending ? width - 110 : width)}
        </text>
      </g>
      {isLending && (
        <text className="lending" x={width - 8} y={14} textAnchor="end">
          {formatMessage({ id: 'panel-slot-lends' })}
        </text>
      )}
      {customElement && <PanelElements sn={sn} elements={customElement.elements} picture={picture} />}
    </g>
  );
}

/** Shortens a name, as the text of a drawing has no ellipsis of its own. The whole name stands in the tooltip. */
function shorten(text: string, width: number): string {
  // A width of 380 has room for 58 letters, so a longer name keeps 57 and the ellipsis. While the
  // slot lends, 110 less is passed in, which leaves 40 letters beside the note on the right.
  const room = Math.floor((width - 16) / 6.2);
  return text.length > room ? `${text.slice(0, room - 1)}…` : text;
}

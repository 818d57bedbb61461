import { GripVertical } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../kit/controls/modals';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { beginDrag, DropTarget, SelectWithSuffix } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { hostListDrags } from '../../../kit/gestures/trackListDrag';
import { ConsoleFunctionType, ConsoleKeyCode } from '../../foundation/enums/desk';
import type { MessageId } from '../../foundation/messages/lookup';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { FunctionGroup } from '../areas/functionGroups';
import { isPageKeyMode } from '../keys/definitions';
import { FunctionList } from '../panel/FunctionList';
import { type DeskItem, ItemDropTarget, onStopDrag, showInDragBox } from '../panel/itemDrag';
import { CustomConfigStore } from '../stores/customConfigStore';
import { formatCommand, formateData } from './keyEventFormat';
import { addCard, changeCard, deleteCard, type MacroCard, moveCard, placeCard } from './macroCards';
import './macroEditor.css';

interface MacroEditorProps {
  operations: readonly MacroCard[];
  onSave(cards: readonly MacroCard[]): void;
  onCancel(): void;
}

const WIDTH_PX = 974;

/** The editor of a macro: its commands, and beside them the functions from which more can be taken. */
export function MacroEditor({ operations, onSave, onCancel }: MacroEditorProps) {
  const formatMessage = useFormatMessage();
  const [cards, setCards] = useState(operations);
  const funcPanelList = useStore(CustomConfigStore, (state) => state.funcPanelList);
  // A function that was picked for the macro is dropped when the editor closes, so that the key that is pressed next
  // does not get it.
  useEffect(() => onStopDrag, []);
  return (
    <KitModal
      open
      centered
      className="macro-editor"
      width={WIDTH_PX}
      title={formatMessage({ id: 'multi-oper-setting' })}
      mask={{ closable: false }}
      okText={formatMessage({ id: 'common-action-confirm' })}
      cancelText={formatMessage({ id: 'common-action-cancel' })}
      okButtonProps={{ disabled: isEqual(cards, operations) }}
      onOk={() => onSave(cards)}
      onCancel={onCancel}
    >
      <CardList cards={cards} onChange={setCards} />
      <div className="functions">
        {funcPanelList?.map(leaveOut).map((group) => (
          <FoldingSection key={group.type} titleId={group.name}>
            <FunctionList group={group} />
          </FoldingSection>
        ))}
      </div>
    </KitModal>
  );
}

/** Leaves out of a group what no macro can do: it turns no pages, and runs no other macro. */
const leaveOut = (group: FunctionGroup): FunctionGroup =>
  group.type === ConsoleFunctionType.system
    ? { ...group, list: group.list.filter(({ keyMode }) => !isLeftOut(keyMode)) }
    : group;

const isLeftOut = (keyMode: ConsoleKeyCode) => isPageKeyMode(keyMode) || keyMode === ConsoleKeyCode.multipleOperations;

const MACRO_CARD = 'macro-card';
/**
 * A card that is dropped beside the others comes first if it was less than this below the top of the window, and
 * otherwise last.
 */
const TOP_PX = 200;

interface CardListProps {
  cards: readonly MacroCard[];
  onChange(cards: readonly MacroCard[]): void;
}

function CardList({ cards, onChange }: CardListProps) {
  const formatMessage = useFormatMessage();
  const [waiting] = useStore(CustomConfigStore, (state) => state.waitBindList);
  const [pointerY, setPointerY] = useState<number>();
  const [overCard, setOverCard] = useState<number>();
  const [isOverList, setOverList] = useState(false);
  const isAtTop = pointerY !== undefined && pointerY < TOP_PX;
  /** The place of the card before which the dragged one would come. */
  const hint = overCard ?? (isOverList ? (isAtTop ? 0 : cards.length) : undefined);

  const add = (item: DeskItem | undefined) =>
    item && 'keyMode' in item && !isLeftOut(item.keyMode)
      ? addCard(cards, item, CustomConfigStore.getState().draftConfig)
      : cards;
  const accepts = (item: DeskItem | undefined) => add(item) !== cards;
  /** Notes which card the pointer is over. The card that was left may say so after the next one has been entered. */
  const hoverCard = (place: number, isOver: boolean) =>
    setOverCard((over) => (isOver ? place : over === place ? undefined : over));

  function drag(event: PointerEvent, from: number, name: string): void {
    const box = showInDragBox(name);
    beginDrag(
      event.nativeEvent,
      { type: MACRO_CARD, source: from },
      {
        onDragMove(position) {
          setPointerY(position.y);
          box.onDragMove(position);
        },
        onDragEnd(result) {
          setPointerY(undefined);
          box.onDragEnd(result);
        },
      },
      { scrolls: 'both' },
    );
  }

  return (
    <div className="macro-cards">
      <ItemDropTarget target="macro" accepts={accepts} onDrop={(item) => onChange(add(item))}>
        {(isWelcoming) => (
          <div className="list" data-welcome={isWelcoming}>
            {cards.length === 0 && <p className="quiet">{formatMessage({ id: 'desk-macro-empty' })}</p>}
            <DropTarget<number, string>
              type={MACRO_CARD}
              target="list"
              onHover={setOverList}
              onDrop={(from) => onChange(placeCard(cards, isAtTop ? 0 : cards.length - 1, from))}
            >
              <ol ref={hostListDrags}>
                {cards.map((card, place) => (
                  <DropTarget<number, number>
                    // The place is the key, since a card has no id and the same command may come several times.
                    key={place}
                    type={MACRO_CARD}
                    target={place}
                    onHover={(isOver) => hoverCard(place, isOver)}
                    onDrop={(from) => onChange(moveCard(cards, place, from))}
                  >
                    <li
                      data-hint={hint === place ? 'before' : hint === place + 1 && !cards[hint] ? 'after' : undefined}
                    >
                      <Card
                        card={card}
                        onDrag={(event, name) => drag(event, place, name)}
                        onMove={(by) => onChange(placeCard(cards, place + by, place))}
                        onChange={(change) => onChange(changeCard(cards, place, change))}
                        onDelete={() => onChange(deleteCard(cards, place))}
                      />
                    </li>
                  </DropTarget>
                ))}
              </ol>
            </DropTarget>
          </div>
        )}
      </ItemDropTarget>
      <KitButton disabled={!accepts(waiting)} onClick={() => onChange(add(waiting))}>
        {[formatMessage({ id: 'common-add' }), accepts(waiting) && waiting?.name].filter(Boolean).join(' ')}
      </KitButton>
    </div>
  );
}

interface CardProps {
  card: MacroCard;
  onDrag(event: PointerEvent, name: string): void;
  /** Moves the card by one place, for those who work without a pointer. */
  onMove(by: 1 | -1): void;
  onChange(change: Partial<Pick<MacroCard, 'command' | 'delayTime'>>): void;
  onDelete(): void;
}

const ARROWS: Readonly<Record<string, 1 | -1 | undefined>> = { ArrowUp: -1, ArrowDown: 1 };

function Card({ card, onDrag, onMove, onChange, onDelete }: CardProps) {
  const formatMessage = useFormatMessage();
  const { command, delayTime, functionType, title } = card;
  const choices = formateData(card.eventCmdList);
  const name = title
    ? [functionType as MessageId, title].map((id) => formatMessage({ id })).join(' / ')
    : formatCommand(command, formatMessage);
  function moveByKey(event: KeyboardEvent): void {
    const by = ARROWS[event.key];
    if (!by) return;
    event.preventDefault();
    onMove(by);
    // The rows stay where they are and exchange their content, so the focus goes along with the card.
    const row = event.currentTarget.closest('li');
    const next = by > 0 ? row?.nextElementSibling : row?.previousElementSibling;
    next?.querySelector<HTMLElement>('.handle')?.focus();
  }
  return (
    <>
      <button
        type="button"
        className="handle"
        title={name}
        onPointerDown={(event) => onDrag(event, name)}
        onKeyDown={moveByKey}
      >
        <GripVertical size={16} aria-hidden />
        <span className="ellipsis">{name}</span>
      </button>
      {choices.length > 1 && (
        <SelectWithSuffix
          size="small"
          aria-label={formatMessage({ id: 'command' })}
          value={command}
          options={choices.map((action) => ({
            value: action.command,
            label: formatCommand(action.command, formatMessage),
          }))}
          onChange={(choice) => onChange({ command: choice })}
        />
      )}
      <KitInputNumber
        size="small"
        min={0}
        prefix={formatMessage({ id: 'action-delay-time' })}
        suffix="ms"
        aria-label={formatMessage({ id: 'action-delay-time' })}
        value={delayTime}
        onComplete={(next) => next !== delayTime && onChange({ delayTime: next })}
      />
      <IconButton size="small" icon="icon-shanchu" label={formatMessage({ id: 'delete' })} onClick={onDelete} />
    </>
  );
}

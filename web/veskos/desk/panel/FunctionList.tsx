import { Tooltip } from 'antd';
import { type MouseEvent, useEffect, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { isKitIconName, KitIcon } from '../../../kit/controls/iconFont';
import { ActionDialog } from '../../api/changes/ActionDialog';
import type { Failure } from '../../api/client/serviceReply';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { LayerSourceType } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { FunctionItem } from '../areas/functionGroups';
import { CustomConfigStore } from '../stores/customConfigStore';
import { type DeskItem, dragItem } from './itemDrag';
import './functionList.css';

/** An entry of the list. */
export type ListedItem = DeskItem & { bindNumber?: number; icon?: string };

export interface ListedGroup<Type> {
  /** A message id. */
  name: string;
  type: Type;
  clearBtnDisabled?: boolean;
  clearAllBtnDisabled?: boolean;
  rebindBtnDisabled?: boolean;
  list: readonly ListedItem[];
}

/** The outcome of a button. A failure keeps the question open and is shown there. */
type Outcome = Promise<Failure | undefined> | undefined;

interface FunctionListProps<Type> {
  group: ListedGroup<Type>;
  /**
   * Clears the chosen functions. Each of these functions has a button, which is shown only if the function is given.
   */
  onClear?(type: Type, items: ListedItem[]): Outcome;
  onClearAll?(type: Type): Outcome;
  onRebind?(type: Type): Outcome;
  /** The text of the question before that, where the button does something else. */
  rebindTextId?: MessageId;
}

const toFunction = (item: DeskItem): Partial<FunctionItem> => ('keyMode' in item ? item : {});

const isUnbindItem = (item: DeskItem) => toFunction(item).keyMode === ConsoleKeyCode.unbind;

function isSameItem(a: DeskItem, b: DeskItem): boolean {
  const [one, other] = [toFunction(a), toFunction(b)];
  if (one.keyMode !== undefined || other.keyMode !== undefined) {
    return one.keyMode === other.keyMode && one.midiPreCondition === other.midiPreCondition;
  }
  return a.id === b.id && a.areaType === b.areaType && Reflect.get(a, 'type') === Reflect.get(b, 'type');
}

const isOfGroup = (item: DeskItem, type: unknown) => item.areaType === type || toFunction(item).functionType === type;

interface Question {
  titleId: MessageId;
  textId: MessageId;
  /** The kind of functions that the question is about. */
  areaType: string;
  isOffered: unknown;
  isDisabled: boolean | undefined;
  act(): Outcome;
}

/** The most rows that a list shows at once. A longer one scrolls by itself, and draws only what is in view. */
const MOST_ROWS = 12;
/** The height of a row, as the style sheet has it. A finger needs more. */
const ROW_HEIGHT = 'max(32px, var(--touch-area))';

/**
 * A list of what can be laid on keys, knobs or faders. An item is dragged to its place, or clicked and then the place
 * is clicked. The buttons take items off again.
 */
export function FunctionList<Type>(props: FunctionListProps<Type>) {
  const { group, onClear, onClearAll, onRebind, rebindTextId = 'rebind-confirm' } = props;
  const formatMessage = useFormatMessage();
  const waiting = useStore(CustomConfigStore, ({ waitBindList }) => waitBindList);
  const [question, setQuestion] = useState<'clear' | 'clearAll' | 'rebind'>();
  const { type, list } = group;
  if (list.length === 0) return null;

  const title = formatMessage({ id: group.name as MessageId });
  const isBound = list.some(({ bindNumber = 0 }) => bindNumber > 0);
  const chosen = list.filter(
    (item) => !isUnbindItem(item) && isOfGroup(item, type) && waiting.some((one) => isSameItem(one, item)),
  );
  const questions: Record<'clear' | 'clearAll' | 'rebind', Question> = {
    clear: {
      titleId: 'command-clear',
      textId: 'clear-confirm',
      isOffered: onClear,
      isDisabled: group.clearBtnDisabled || chosen.length === 0 || !isBound,
      areaType: chosen.map(({ name }) => name).join(',') || title,
      act: () => onClear?.(type, chosen),
    },
    clearAll: {
      titleId: 'command-clear-all',
      textId: 'clear-confirm',
      isOffered: onClearAll,
      isDisabled: group.clearAllBtnDisabled || !isBound,
      areaType: title,
      act: () => onClearAll?.(type),
    },
    rebind: {
      titleId: 'device-info-network-reset',
      textId: rebindTextId,
      isOffered: onRebind,
      isDisabled: group.rebindBtnDisabled,
      areaType: title,
      act: () => onRebind?.(type),
    },
  };
  const offered = (['clear', 'clearAll', 'rebind'] as const).filter((name) => questions[name].isOffered);
  // The question would turn to the whole kind once the chosen function is gone.
  if (question && questions[question].isDisabled) setQuestion(undefined);
  const asked = question && questions[question];

  return (
    <div className="function-list">
      <Virtuoso
        style={{ height: `calc(${Math.min(list.length, MOST_ROWS)} * ${ROW_HEIGHT})` }}
        initialItemCount={Math.min(list.length, MOST_ROWS)}
        data={list}
        computeItemKey={(_, item) => `${item.id}/${Reflect.get(item, 'type')}`}
        itemContent={(_, item) => <Row item={item} isWaiting={waiting.some((one) => isSameItem(one, item))} />}
      />
      {offered.length > 0 && (
        <div className="buttons">
          {offered.map((name) => (
            <KitButton key={name} size="small" disabled={questions[name].isDisabled} onClick={() => setQuestion(name)}>
              {formatMessage({ id: questions[name].titleId })}
            </KitButton>
          ))}
        </div>
      )}
      {asked && (
        <ActionDialog
          titleId={asked.titleId}
          okId="common-action-yes"
          cancelId="common-action-no"
          act={asked.act}
          onClose={() => setQuestion(undefined)}
        >
          <p>{formatMessage({ id: asked.textId }, { areaType: asked.areaType })}</p>
        </ActionDialog>
      )}
    </div>
  );
}

const TIP_MS = 3000;

function Row({ item, isWaiting }: { item: ListedItem; isWaiting: boolean }) {
  const formatMessage = useFormatMessage();
  const [isTold, setTold] = useState(false);
  if (isTold && !isWaiting) setTold(false);
  useEffect(() => {
    if (!isTold) return undefined;
    const timer = setTimeout(() => setTold(false), TIP_MS);
    return () => clearTimeout(timer);
  }, [isTold]);

  const name = isUnbindItem(item) ? formatMessage({ id: 'common-unbind' }) : item.name;
  const { icon, bindNumber = 0 } = item;
  function choose({ detail }: MouseEvent): void {
    // The second click of a double click would take the choice back.
    if (detail > 1) return;
    CustomConfigStore.getState().setWaitBindList(isWaiting ? [] : [item]);
    setTold(!isWaiting);
  }
  return (
    <Tooltip title={name} open={isTold}>
      <button
        type="button"
        className="desk-item"
        aria-pressed={isWaiting}
        title={name}
        onClick={choose}
        onPointerDown={(event) => dragItem(event, item, name)}
      >
        {icon && isKitIconName(icon) && <KitIcon type={icon} />}
        {Reflect.get(item, 'type') === LayerSourceType.IPCSplice && <abbr>G</abbr>}
        <span className="ellipsis">{name}</span>
        {bindNumber > 0 && <small>x {bindNumber}</small>}
      </button>
    </Tooltip>
  );
}

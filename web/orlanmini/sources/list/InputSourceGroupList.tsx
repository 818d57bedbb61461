import {
  Fragment,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { Point } from '../../../common/geometry/shapes';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { useConfirmModal } from '../../../kit/controls/modals';
import { pressTile } from '../../../kit/gestures/pressTile';
import { useFormatMessage } from '../../messages/lookup';
import type { CustomGroupModalProps, GroupSubmit } from '../editor/CustomGroupModal';
import { findGroup } from '../model/groupSets';
import {
  CLOSED_EDITOR_STATE,
  DEFAULT_PANEL_STYLE,
  INITIAL_BULK_EXPAND_STATE,
  type SignalRecord,
  SourceDisplay,
} from '../model/records';
import type { SignalMenuSlot } from '../model/signalRecords';
import { groupTreeKey } from '../model/sourceKeys';
import type { SourceListStore } from '../model/sourceListStore';
import { followStructure } from './followStructure';
import { GROUP_LIST_TOOLTIP_CLASS, GroupActions } from './GroupActions';
import { GroupEditor, type GroupEditorState } from './GroupEditor';
import { readVisibleList, type VisibleListData } from './readVisibleList';
import { CONSOLE_PANEL_STYLE, DOUBLE_ROW_PANEL_STYLE, ShownGroups } from './ShownGroups';
import type { SourceCellOptions } from './SourceCell';
import { SourceListViewToolbar } from './SourceListViewToolbar';
import { clearSelected } from './sourceSelection';
import './inputSourceGroupList.css';

/** What the operator chooses for the list. It keeps each of these itself, unless the page gives the value. */
interface ViewChoices {
  searchValue?: string;
  defaultSearchValue?: string;
  /** Called at once for every change of the search text. The list itself waits until the operator pauses. */
  onSearchChange?(text: string): void;
  /** Whether only sources with a signal are shown. */
  signalFilterActive?: boolean;
  defaultSignalFilterActive?: boolean;
  onSignalFilterChange?(isActive: boolean): void;
  sourceDisplay?: SourceDisplay;
  defaultSourceDisplay?: SourceDisplay;
  onSourceDisplayChange?(display: SourceDisplay): void;
}

/** What the page can ask the list. */
export interface SourceListHandle {
  getVisibleListData(): VisibleListData;
}

export interface InputSourceGroupListProps
  extends Omit<SourceCellOptions, 'signalMenuSlot' | 'onSignalPress' | 'isNotSupportEcho'>,
    ViewChoices,
    Pick<CustomGroupModalProps, 'maxCustomGroupLevel' | 'maxCustomGroupSiblingCount'> {
  ref?: Ref<SourceListHandle>;
  store: SourceListStore;
  /** The style: "big" has two columns, and "console" has rows for a finger. */
  panelStyle?: string;
  defaultPanelStyle?: string;
  showToolbar?: boolean;
  /** Whether the operator can make, edit and delete groups. */
  supportGroupManage?: boolean;
  /** Whether all groups are open at first, or these. Otherwise the first one is. */
  defaultAllExpanded?: boolean;
  defaultExpandedGroupIds?: readonly number[];
  /** Makes a new list whenever it changes, at its top and with its first groups open. */
  updateKey?: string | number;
  /** Whether the list scrolls with a container of the page, together with other lists. */
  outerScroll?: boolean;
  className?: string;
  /** Names what the groups belong to. Once it changes, an id may mean another group, so open dialogs close. */
  projectKey?: string;
  /** Makes the menu of a source. */
  children?: SignalMenuSlot<ReactNode>;
  /** Called with each place of the pointer while a source is dragged. Without it no source can be. */
  onSignalDrag?(point: Point, signal: SignalRecord): void;
  /** Called at the end of a drag. Without a point it was given up. */
  onSignalDragStop?(point: Point | undefined, signal: SignalRecord): void;
  onAddGroupClick?(): void;
  /** Saves a group. If that fails, the editor stays open with the reason and all that was entered. */
  onCreateGroupConfirm?(submit: GroupSubmit): unknown;
  onEditGroupConfirm?(submit: GroupSubmit): unknown;
  /** Called when the operator wants to delete a group. It leaves the list once the page says so. */
  onGroupDelete?(groupId: number): void;
  /** Called with a higher number each time after groups or their members have come, gone, moved or got other names. */
  onStructureRevision?(revision: number): void;
}

const SEARCH_PAUSE_MS = 150;
const TOOLBAR_MARKS = {
  search: 'nAlkeTL',
  filter: 'nKZsCdW',
  filterIcon: 'q7lwZjV',
  display: 'siFjS6K',
  displayCardIcon: '3giAdYt',
  displayListIcon: 'iSPULlk',
};

/** Keeps a value, unless the owner does. */
function useOwnable<Value>(owned: Value | undefined, initial: Value, onChange?: (value: Value) => void) {
  const [own, setOwn] = useState(initial);
  function change(value: Value): void {
    setOwn(value);
    onChange?.(value);
  }
  return [owned ?? own, change] as const;
}

/** Gives the text once it has stood for a moment, so that a long list is not searched at every key. */
function useSettledText(text: string): string {
  const [settled, setSettled] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), SEARCH_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return settled;
}

/**
 * Shows the sources of the page's switcher in their groups: to search, to select and to drag out. It changes no group
 * by itself. The page is told what the operator wants, and answers with other groups.
 */
export function InputSourceGroupList(props: InputSourceGroupListProps) {
  const { inputSourceListDisabled: isDisabled = false, showToolbar = true, supportGroupManage = true, store } = props;
  const { defaultPanelStyle = DEFAULT_PANEL_STYLE, panelStyle = defaultPanelStyle } = props;
  const formatMessage = useFormatMessage();

  const [search, setSearch] = useOwnable(props.searchValue, props.defaultSearchValue ?? '', props.onSearchChange);
  const [signalOnly, setSignalOnly] = useOwnable(
    props.signalFilterActive,
    props.defaultSignalFilterActive ?? false,
    props.onSignalFilterChange,
  );
  const [sourceDisplay, setSourceDisplay] = useOwnable(
    props.sourceDisplay,
    props.defaultSourceDisplay ?? SourceDisplay.card,
    props.onSourceDisplayChange,
  );
  const body = useRef<HTMLDivElement>(null);
  useImperativeHandle(props.ref, () => ({
    getVisibleListData: () => readVisibleList(body.current, store.getState().groups, props.outerScroll),
  }));
  const searchKeyword = useSettledText(search);
  useEffect(() => clearSelected, []);

  const [editor, setEditor] = useState<GroupEditorState>(CLOSED_EDITOR_STATE);
  useEffect(() => {
    void props.projectKey;
    setEditor(CLOSED_EDITOR_STATE);
  }, [props.projectKey]);
  const [bulk, setBulk] = useState(INITIAL_BULK_EXPAND_STATE);
  const [question, questionHolder] = useConfirmModal();

  function toggleAll(): void {
    const keys = bulk.allExpanded ? [] : store.getState().groups.map(({ groupId }) => groupTreeKey(groupId));
    setBulk({ allExpanded: !bulk.allExpanded, revision: bulk.revision + 1, keys });
  }

  async function confirmGroup(submit: GroupSubmit): Promise<void> {
    await (editor.open && editor.mode === 'edit' ? props.onEditGroupConfirm : props.onCreateGroupConfirm)?.(submit);
    // The editor is closed only if the operator has not opened another one meanwhile.
    setEditor((shown) => (shown === editor ? CLOSED_EDITOR_STATE : shown));
  }

  function askToDelete(groupId: number): void {
    const find = () => findGroup(store.getState().groups, groupId);
    const name = find()?.groupName ?? '';
    function deleteIfSame(): void {
      const { props, askToDelete } = latest.current;
      // After the import of a project, for one, another group may have this id.
      const isOther = (find()?.groupName ?? name) !== name;
      if (isOther) askToDelete(groupId);
      else props.onGroupDelete?.(groupId);
    }
    question.open(
      {
        tips: formatMessage({ id: 'input-source-group-list-delete-group-confirm' }, { name }),
        descColorW: 'color-w',
        confirmText: 'common-action-yes',
        cancelText: 'common-action-no',
        handleOk: deleteIfSame,
      },
      { wrapClassName: 'input-source-group-list-delete-modal' },
    );
  }

  const latest = useRef({ props, askToDelete });
  useLayoutEffect(() => {
    latest.current = { props, askToDelete };
  });
  // These functions stay the same, so that a view is drawn anew only for what it shows.
  const [calls] = useState(() => ({
    onSignalSelect: (signal: SignalRecord) => latest.current.props.onSignalSelect?.(signal),
    onGroupEdit(groupId: number) {
      if (findGroup(latest.current.props.store.getState().groups, groupId))
        setEditor({ open: true, mode: 'edit', groupId });
    },
    onGroupDelete: (groupId: number) => latest.current.askToDelete(groupId),
    onSignalPress(press: PointerEvent, signal: SignalRecord) {
      const { onSignalDrag, onSignalDragStop } = latest.current.props;
      pressTile(press, {
        move: (point) => onSignalDrag?.(point, signal),
        drop: (point) => onSignalDragStop?.(point, signal),
        end: () => onSignalDragStop?.(undefined, signal),
        isScrolledAfterRest: true,
      });
    },
  }));

  const isStructureWanted = props.onStructureRevision !== undefined;
  useEffect(() => {
    const tell = (revision: number) => latest.current.props.onStructureRevision?.(revision);
    return isStructureWanted ? followStructure(store, tell) : undefined;
  }, [store, isStructureWanted]);

  const view = {
    store,
    panelStyle,
    searchKeyword,
    signalOnly,
    sourceDisplay,
    onSignalSelect: calls.onSignalSelect,
    onSignalPress: props.onSignalDrag && calls.onSignalPress,
    ...(supportGroupManage && { onGroupEdit: calls.onGroupEdit, onGroupDelete: calls.onGroupDelete }),
    seedAllGroups: props.defaultAllExpanded,
    initialExpandedGroupIds: props.defaultExpandedGroupIds,
    outerScroll: props.outerScroll,
    disabledCloseKeys: props.disabledCloseKeys,
    bulkExpandCommand: bulk.revision > 0 ? bulk : undefined,
    // A list that begins with rows has no pictures to show in its cards either.
    isNotSupportEcho: props.defaultSourceDisplay === SourceDisplay.list,
    inputEchoParams: props.inputEchoParams,
    showBackup: props.showBackup,
    supportSelectedInterfaceType: props.supportSelectedInterfaceType,
    signalMenuSlot: props.children,
    inputSourceListDisabled: isDisabled,
  };
  return (
    <div
      className={joinClasses(
        'input-source-group-list',
        (panelStyle === CONSOLE_PANEL_STYLE || panelStyle === DOUBLE_ROW_PANEL_STYLE) &&
          'input-source-group-list--console',
        isDisabled && 'input-source-group-list--disabled',
        props.outerScroll && 'input-source-group-list--outer-scroll',
        props.className,
      )}
    >
      {showToolbar && (
        <SourceListViewToolbar
          disabled={isDisabled}
          searchValue={search}
          onSearchChange={setSearch}
          signalFilterActive={signalOnly}
          onSignalFilterToggle={() => setSignalOnly(!signalOnly)}
          sourceDisplay={sourceDisplay}
          onSourceDisplayToggle={() =>
            setSourceDisplay(sourceDisplay === SourceDisplay.card ? SourceDisplay.list : SourceDisplay.card)
          }
          tooltipOverlayClassName={GROUP_LIST_TOOLTIP_CLASS}
          testerIds={TOOLBAR_MARKS}
        />
      )}
      {supportGroupManage && (
        <GroupActions
          disabled={isDisabled}
          isAllExpanded={bulk.allExpanded}
          onToggleAll={toggleAll}
          onAdd={() => {
            props.onAddGroupClick?.();
            setEditor({ open: true, mode: 'create' });
          }}
        />
      )}
      <div ref={body} className="input-source-group-list__body">
        {/* With another style or key, the view is made anew. */}
        <ShownGroups {...view} key={`${panelStyle}-${props.updateKey}`} />
      </div>
      {editor.open && (
        <GroupEditor
          mode={editor.mode}
          groupId={editor.groupId}
          key={editor.mode === 'edit' ? `edit-${editor.groupId}` : 'create'}
          store={store}
          maxCustomGroupLevel={props.maxCustomGroupLevel}
          maxCustomGroupSiblingCount={props.maxCustomGroupSiblingCount}
          onCancel={() => setEditor(CLOSED_EDITOR_STATE)}
          onConfirm={confirmGroup}
        />
      )}
      <Fragment key={props.projectKey}>{questionHolder}</Fragment>
    </div>
  );
}

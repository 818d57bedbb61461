import { Fragment, type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { useConfirmModal } from '../../../kit/controls/modals';
import { useFormatMessage } from '../../messages/lookup';
import { SourceGroupDoubleRow } from '../doubleRow/SourceGroupDoubleRow';
import type { SignalDragOptions } from '../drag/SignalDragBridge';
import { useSignalDragBridge } from '../drag/useSignalDragBridge';
import type { CustomGroupModalProps, GroupSubmit } from '../editor/CustomGroupModal';
import {
  CardStyle,
  CLOSED_EDITOR_STATE,
  DEFAULT_PANEL_STYLE,
  INITIAL_BULK_EXPAND_STATE,
  type SignalRecord,
  SourceDisplay,
} from '../model/records';
import type { SignalMenuSlot } from '../model/signalRecords';
import { groupTreeKey } from '../model/sourceKeys';
import type { ViewportSnapshot } from '../rows/visibleRange';
import { DOUBLE_ROW_PANEL_STYLE, type SourceGroupController } from '../store/SourceGroupController';
import type { SourceGroupListProxy } from '../store/SourceGroupListProxy';
import { GROUP_LIST_TOOLTIP_CLASS, GroupActions } from './GroupActions';
import { GroupEditor, type GroupEditorState } from './GroupEditor';
import type { SourceCellOptions } from './SourceCell';
import { SourceGroupControllerContext } from './SourceGroupControllerContext';
import { SourceListViewToolbar } from './SourceListViewToolbar';
import { clearSelected } from './sourceSelection';
import { SingleTreeGroupList } from './tree/SingleTreeGroupList';
import { useGroupListHandle, useListController } from './useListController';
import './inputSourceGroupList.css';

export interface InputSourceGroupListProps
  extends Omit<SourceCellOptions, 'signalMenuSlot' | 'isNotSupportEcho'>,
    Pick<SignalDragOptions, 'onSignalDrag' | 'onSignalDragStop'>,
    Pick<CustomGroupModalProps, 'maxCustomGroupLevel' | 'maxCustomGroupSiblingCount'> {
  /** The handle by which the page hands in its groups and sources, once the list is mounted. The first one counts. */
  controller?: SourceGroupListProxy;
  store?: SourceGroupController;
  /** The style: "big" has two columns, and "console" has rows for a finger. */
  panelStyle?: string;
  defaultPanelStyle?: string;
  sourceDisplay?: SourceDisplay;
  defaultSourceDisplay?: SourceDisplay;
  onSourceDisplayChange?(display: SourceDisplay): void;
  searchValue?: string;
  defaultSearchValue?: string;
  /** Called at once for every change of the search text. The list itself waits until the operator pauses. */
  onSearchChange?(text: string): void;
  signalFilterActive?: boolean;
  defaultSignalFilterActive?: boolean;
  onSignalFilterChange?(isActive: boolean): void;
  showToolbar?: boolean;
  /** Whether the operator can make, edit and delete groups. */
  supportGroupManage?: boolean;
  defaultAllExpanded?: boolean;
  defaultExpandedGroupIds?: readonly number[];
  /** Makes a new list whenever it changes, at its top and with its first groups open. */
  updateKey?: string | number;
  /** Names what the groups belong to. Once it changes, an id may mean another group, so open dialogs close. */
  projectKey?: string;
  /** Whether the list scrolls with a container of the page, together with other lists. */
  outerScroll?: boolean;
  className?: string;
  /** Makes the menu of a source. */
  children?: SignalMenuSlot<ReactNode>;
  onSignalSelect?(signal: SignalRecord): void;
  onAddGroupClick?(): void;
  /** Saves a group. If that fails, the editor stays open with the reason and all that was entered. */
  onCreateGroupConfirm?(submit: GroupSubmit): unknown;
  onEditGroupConfirm?(submit: GroupSubmit): unknown;
  /** Called when the operator wants to delete a group. It leaves the list once the page says so. */
  onGroupDelete?(groupId: number): void;
  onStructureRevision?(revision: number): void;
}

const CONSOLE_PANEL_STYLE = 'console';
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
 * by itself. The page is told what the operator wants, and answers by its handle.
 */
export function InputSourceGroupList(props: InputSourceGroupListProps) {
  const { inputSourceListDisabled: isDisabled = false, showToolbar = true, supportGroupManage = true } = props;
  const { defaultPanelStyle = DEFAULT_PANEL_STYLE, panelStyle = defaultPanelStyle, updateKey, children } = props;
  const { defaultSourceDisplay = SourceDisplay.card, defaultExpandedGroupIds } = props;
  const formatMessage = useFormatMessage();
  const { handle, controller, revisions } = useListController(props);
  // This comes first, because all that reaches the controller from now on is meant for this layout.
  controller.setPanelStyle(panelStyle);
  const isDoubleRow = panelStyle === DOUBLE_ROW_PANEL_STYLE;
  const isConsole = panelStyle === CONSOLE_PANEL_STYLE;

  const [search, setSearch] = useOwnable(props.searchValue, props.defaultSearchValue ?? '', props.onSearchChange);
  const [signalOnly, setSignalOnly] = useOwnable(
    props.signalFilterActive,
    props.defaultSignalFilterActive ?? false,
    props.onSignalFilterChange,
  );
  const [display, setDisplay] = useOwnable(props.sourceDisplay, defaultSourceDisplay, props.onSourceDisplayChange);
  const searchKeyword = useSettledText(search);
  useEffect(() => {
    handle.applyViewFilter({ searchKeyword, signalOnly });
  }, [handle, controller, searchKeyword, signalOnly]);
  useEffect(() => clearSelected, []);

  const [editor, setEditor] = useState<GroupEditorState>(CLOSED_EDITOR_STATE);
  useEffect(() => {
    void props.projectKey;
    setEditor(CLOSED_EDITOR_STATE);
  }, [props.projectKey]);
  const [bulk, setBulk] = useState(INITIAL_BULK_EXPAND_STATE);
  const [question, questionHolder] = useConfirmModal();
  const dragBridge = useSignalDragBridge({
    onSignalDrag: props.onSignalDrag,
    onSignalDragStop: props.onSignalDragStop,
    disabled: isDisabled,
  });

  function toggleAll(): void {
    const groupIds = bulk.allExpanded ? [] : controller.protocol.getRootGroupIds();
    setBulk({
      allExpanded: !bulk.allExpanded,
      revision: bulk.revision + 1,
      groupIds,
      treeKeys: groupIds.map(groupTreeKey),
    });
  }

  async function confirmGroup(submit: GroupSubmit): Promise<void> {
    await (editor.open && editor.mode === 'edit' ? props.onEditGroupConfirm : props.onCreateGroupConfirm)?.(submit);
    // The editor is closed only if the operator has not opened another one meanwhile.
    setEditor((shown) => (shown === editor ? CLOSED_EDITOR_STATE : shown));
  }

  function askToDelete(groupId: number): void {
    const name = controller.getGroupRecord(groupId)?.groupName ?? '';
    function deleteIfSame(): void {
      const { props, controller, askToDelete } = latest.current;
      // After the import of a project, for one, another group may have this id.
      const isOther = (controller.getGroupRecord(groupId)?.groupName ?? name) !== name;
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

  const latest = useRef({ props, controller, askToDelete });
  useLayoutEffect(() => {
    latest.current = { props, controller, askToDelete };
  });
  // These functions stay the same, so that a view is drawn anew only for what it shows.
  const [calls] = useState(() => ({
    onSignalSelect(signal: SignalRecord) {
      const { inputSourceListDisabled, onSignalSelect } = latest.current.props;
      if (!inputSourceListDisabled && !signal.sourceDisabled) onSignalSelect?.(signal);
    },
    onGroupEdit(groupId: number) {
      if (latest.current.controller.getGroupRecord(groupId)) setEditor({ open: true, mode: 'edit', groupId });
    },
    onGroupDelete: (groupId: number) => latest.current.askToDelete(groupId),
    onSyncDoubleRowViewport: (snapshot: ViewportSnapshot) =>
      latest.current.controller.setViewport({ ...snapshot, layout: 'doubleRow' }),
    onSyncSingleTreeViewport: (snapshot: ViewportSnapshot) =>
      latest.current.controller.setViewport({ ...snapshot, layout: 'singleTree' }),
  }));
  const commands = useMemo(
    () =>
      bulk.revision > 0
        ? {
            tree: { revision: bulk.revision, keys: bulk.treeKeys },
            doubleRow: { revision: bulk.revision, groupIds: bulk.groupIds },
          }
        : {},
    [bulk],
  );
  const defaultExpandedKeys = useMemo(() => defaultExpandedGroupIds?.map(groupTreeKey), [defaultExpandedGroupIds]);

  /** With another style or key, the view is made anew. */
  const viewKey = `${panelStyle}-${updateKey}`;
  const view = {
    ...revisions,
    sourceDisplay: display,
    seedAllGroups: props.defaultAllExpanded,
    // A list that begins with rows has no pictures to show in its cards either.
    isNotSupportEcho: defaultSourceDisplay === SourceDisplay.list,
    inputEchoParams: props.inputEchoParams,
    showBackup: props.showBackup,
    selectedSignalKey: props.selectedSignalKey,
    supportSelectedInterfaceType: props.supportSelectedInterfaceType,
    disabledCloseKeys: props.disabledCloseKeys,
    signalMenuSlot: children,
    inputSourceListDisabled: isDisabled,
    dragBridge,
    onSignalSelect: calls.onSignalSelect,
    ...(supportGroupManage && { onGroupEdit: calls.onGroupEdit, onGroupDelete: calls.onGroupDelete }),
  };
  return (
    <div
      className={joinClasses(
        'input-source-group-list',
        (isConsole || isDoubleRow) && 'input-source-group-list--console',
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
          sourceDisplay={display}
          onSourceDisplayToggle={() =>
            setDisplay(display === SourceDisplay.card ? SourceDisplay.list : SourceDisplay.card)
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
      <div className="input-source-group-list__body">
        <SourceGroupControllerContext store={controller}>
          {isDoubleRow ? (
            <SourceGroupDoubleRow
              {...view}
              key={viewKey}
              onSyncDoubleRowViewport={calls.onSyncDoubleRowViewport}
              columns={2}
              initialExpandedGroupIds={defaultExpandedGroupIds}
              bulkGroupExpandCommand={commands.doubleRow}
            />
          ) : (
            <SingleTreeGroupList
              {...view}
              key={viewKey}
              onSyncSingleTreeViewport={calls.onSyncSingleTreeViewport}
              cardStyle={isConsole ? CardStyle.console : CardStyle.pc}
              outerScroll={props.outerScroll}
              defaultExpandedKeys={defaultExpandedKeys}
              bulkTreeExpandCommand={commands.tree}
            />
          )}
        </SourceGroupControllerContext>
      </div>
      {editor.open && (
        <GroupEditor
          mode={editor.mode}
          groupId={editor.groupId}
          key={editor.mode === 'edit' ? `edit-${editor.groupId}` : 'create'}
          store={controller}
          groupRevision={`${revisions.structureRevision}/${revisions.groupDataRevision}`}
          visibleRevision={revisions.visibleRevision}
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

/** Gives a page the handle for its list. */
InputSourceGroupList.useController = useGroupListHandle;

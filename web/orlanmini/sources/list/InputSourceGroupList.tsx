import { Fragment, type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useStore } from 'zustand';
import type { Point } from '../../../common/geometry/shapes';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { useConfirmModal } from '../../../kit/controls/modals';
import { useSteady } from '../../../kit/form/useSteady';
import { pressTile } from '../../../kit/gestures/pressTile';
import { useFormatMessage } from '../../messages/lookup';
import { SourceGroupDoubleRow } from '../doubleRow/SourceGroupDoubleRow';
import type { CustomGroupModalProps, GroupSubmit } from '../editor/CustomGroupModal';
import { describeMembers, findGroup } from '../model/groupSets';
import { perGroup } from '../model/perGroup';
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
import type { SourceListStore } from '../model/sourceListStore';
import { filterDisplayGroups, isViewFilterActive, type ViewFilter } from '../rows/filterGroups';
import { GROUP_LIST_TOOLTIP_CLASS, GroupActions } from './GroupActions';
import { GroupEditor, type GroupEditorState } from './GroupEditor';
import type { SourceCellOptions } from './SourceCell';
import { SourceListViewToolbar } from './SourceListViewToolbar';
import { clearSelected } from './sourceSelection';
import { SingleTreeGroupList, type SourceGroupListProps } from './tree/SingleTreeGroupList';
import './inputSourceGroupList.css';

export interface InputSourceGroupListProps
  extends Omit<SourceCellOptions, 'signalMenuSlot' | 'onSignalPress'>,
    Pick<CustomGroupModalProps, 'maxCustomGroupLevel' | 'maxCustomGroupSiblingCount'> {
  store: SourceListStore;
  /** The style: "big" has two columns, and "console" has rows for a finger. */
  panelStyle?: string;
  /** Names what the groups belong to. Once it changes, an id may mean another group, so open dialogs close. */
  projectKey?: string;
  /** Makes the menu of a source. */
  children?: SignalMenuSlot<ReactNode>;
  /** Called with each place of the pointer while a source is dragged. Without it no source can be. */
  onSignalDrag?(point: Point, signal: SignalRecord): void;
  /** Called at the end of a drag. Without a point it was given up. */
  onSignalDragStop?(point: Point | undefined, signal: SignalRecord): void;
  /** Saves a group. If that fails, the editor stays open with the reason and all that was entered. */
  onCreateGroupConfirm?(submit: GroupSubmit): unknown;
  onEditGroupConfirm?(submit: GroupSubmit): unknown;
  /** Called when the operator wants to delete a group. It leaves the list once the page says so. */
  onGroupDelete?(groupId: number): void;
}

/** The panel style whose list has two columns. In all others the list has one. */
const DOUBLE_ROW_PANEL_STYLE = 'big';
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
  const { inputSourceListDisabled: isDisabled = false, panelStyle = DEFAULT_PANEL_STYLE, store } = props;
  const formatMessage = useFormatMessage();

  const [search, setSearch] = useState('');
  const [signalOnly, setSignalOnly] = useState(false);
  const [sourceDisplay, setSourceDisplay] = useState(SourceDisplay.card);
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

  const view = {
    ...{ store, panelStyle, searchKeyword, signalOnly, sourceDisplay },
    ...calls,
    onSignalPress: props.onSignalDrag && calls.onSignalPress,
    bulkExpandCommand: bulk.revision > 0 ? bulk : undefined,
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
      )}
    >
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
      <GroupActions
        disabled={isDisabled}
        isAllExpanded={bulk.allExpanded}
        onToggleAll={toggleAll}
        onAdd={() => setEditor({ open: true, mode: 'create' })}
      />
      <div className="input-source-group-list__body">
        {/* With another style, the view is made anew. */}
        <ShownGroups {...view} key={panelStyle} />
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

interface ShownGroupsProps extends Omit<SourceGroupListProps, 'groups' | 'found' | 'members'>, ViewFilter {
  store: SourceListStore;
  panelStyle: string;
}

/** Shows what the search and the filter leave of the groups. Only this is drawn when the switcher tells something. */
function ShownGroups({ store, panelStyle, searchKeyword, signalOnly, ...view }: ShownGroupsProps) {
  // A group in which nothing has changed stays the same record, so that nothing is laid out anew for it.
  const all = useSteady(useStore(store, ({ groups }) => groups));
  const isSearch = isViewFilterActive({ searchKeyword, signalOnly });
  const filter = useMemo(
    () => perGroup((group) => filterDisplayGroups([group], { searchKeyword, signalOnly })),
    [searchKeyword, signalOnly],
  );
  const groups = useMemo(() => filter(all), [all, filter]);
  const shown = {
    ...{ ...view, groups },
    members: useMemo(() => describeMembers(all), [all]),
    found: useMemo(() => (isSearch ? describeMembers(groups) : undefined), [groups, isSearch]),
  };
  if (panelStyle === DOUBLE_ROW_PANEL_STYLE) return <SourceGroupDoubleRow {...shown} />;
  const cardStyle = panelStyle === CONSOLE_PANEL_STYLE ? CardStyle.console : CardStyle.pc;
  return <SingleTreeGroupList {...shown} cardStyle={cardStyle} />;
}

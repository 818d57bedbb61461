import { Alert } from 'antd';
import { useMemo, useState, useSyncExternalStore } from 'react';
import { createLogger } from '../../../common/logging/logger';
import { KitInput } from '../../../kit/controls/textInputs';
import { toast } from '../../../kit/toast/toast';
import { nextUniqueName } from '../../../veskos/device/texts/names';
import { useFormatMessage } from '../../messages/lookup';
import { CustomGroupFormRow } from '../cards/CustomGroupFormRow';
import type { SourceThumb } from '../model/records';
import type { SourceListStore } from '../model/sourceListStore';
import { CustomGroupSelection } from './CustomGroupSelection';
import { EditorFrame } from './EditorFrame';
import { type CustomGroup, excludePlace, type HierarchyNode, resolveParentId } from './groupHierarchy';
import { HierarchyTreeSelect } from './HierarchyTreeSelect';
import { findGroupFlaw, type GroupEditorMode, MAX_GROUP_NAME_LENGTH, resolveGroupLimits } from './reviewGroup';
import { SelectedSourcesPane } from './SelectedSourcesPane';
import { SignalSourcePane } from './SignalSourcePane';
import { buildSelectionBundle, type SignalGroupOption } from './sourceChoices';
import { useSaving } from './useSaving';
import './customGroupModal.css';

/** A group as the operator wants it. */
export interface GroupSubmit {
  /** The id of the group. A new one has none. */
  groupId?: number;
  groupName: string;
  /** The group around this one, or -1 at the top level. */
  parentId: number;
  sourceList: (Required<Pick<SourceThumb, 'sourceId' | 'sourceType'>> & { zorder: number })[];
}

/** Saves the group. It rejects with the reason when that fails, and the editor then shows this and stays as it is. */
type Confirm<Submit> = (submit: Submit) => unknown;

export interface CustomGroupModalProps {
  mode?: GroupEditorMode;
  /** The offered sources. Later changes do not reach an open editor. */
  signalGroups: readonly SignalGroupOption[];
  hierarchyTree: readonly HierarchyNode[];
  defaultExpandedHierarchyKeys?: readonly string[];
  /** The groups that show their sources at first. Without a list all do. */
  defaultExpandedGroupKeys?: readonly string[];
  defaultHierarchyValue?: string;
  initialGroupName?: string;
  /** All custom groups, as they are now. */
  existingGroups?: readonly CustomGroup[];
  initialCheckedLeafKeys?: readonly string[];
  groupId?: number;
  /** Knows the present names of the sources. */
  store: SourceListStore;
  onCancel?(): void;
  onCreateConfirm?: Confirm<GroupSubmit>;
  onEditConfirm?: Confirm<GroupSubmit & { groupId: number }>;
  maxCustomGroupLevel?: number;
  maxCustomGroupSiblingCount?: number;
  /** Whether the editor is a panel of the page, and no dialog. */
  embedded?: boolean;
  className?: string;
  /** Whether the list of levels is open at first. */
  hierarchyOpen?: boolean;
  /** The id by which styles find the parts of the editor. */
  nodeId?: string;
}

const logger = createLogger();
/** The level that looks as if it were under the pointer, where the list of levels is open at first. */
const HOVERED_LEVEL_KEY = 'area-a';

/**
 * The editor for a custom group: its name, its level and its sources. It changes no group itself. The owner draws it
 * for one opening, and takes it away once it is cancelled or what it has handed over is saved.
 */
export function CustomGroupModal(props: CustomGroupModalProps) {
  const { mode = 'create', hierarchyTree, existingGroups, groupId, store, nodeId, hierarchyOpen = false } = props;
  const formatMessage = useFormatMessage();
  const isEdit = mode === 'edit';
  const title = formatMessage({ id: isEdit ? 'custom-group-modal.edit-title' : 'custom-group-modal.title' });

  const hierarchy = useMemo(
    () => (isEdit && groupId !== undefined ? excludePlace(hierarchyTree, String(groupId)) : hierarchyTree),
    [isEdit, groupId, hierarchyTree],
  );

  const [name, setName] = useState(() => {
    if (props.initialGroupName || isEdit) return props.initialGroupName ?? '';
    const prefix = formatMessage({ id: 'custom-group-modal.default-name-prefix' });
    return nextUniqueName(existingGroups ?? [], 'groupName', prefix, ' ');
  });
  const [levelKey, setLevelKey] = useState(() => props.defaultHierarchyValue ?? hierarchy[0]?.key ?? '');
  const [initialLevelKey] = useState(props.defaultHierarchyValue);
  const [isLevelOpen, setLevelOpen] = useState(hierarchyOpen);
  const [expandedLevels, setExpandedLevels] = useState<ReadonlySet<string>>(
    () => new Set(props.defaultExpandedHierarchyKeys),
  );
  const [expandedGroupKeys] = useState(
    () => props.defaultExpandedGroupKeys ?? props.signalGroups.map(({ groupKey }) => groupKey),
  );
  // The selection is made once, so that the operator's choice outlasts every change of the groups.
  const [selection] = useState(() => new CustomGroupSelection(buildSelectionBundle(props.signalGroups), props));
  useSyncExternalStore(selection.subscribe, selection.getChanges);

  const { isSaving, refusal, save } = useSaving(title);

  function confirm(): Promise<void> | undefined {
    if (isEdit && groupId === undefined) logger.warn('[CustomGroupModal] edit 模式需要传入 groupId');
    const limits = resolveGroupLimits({
      maxLevel: props.maxCustomGroupLevel,
      maxSiblingCount: props.maxCustomGroupSiblingCount,
    });
    const entries = { mode, groupId, name, levelKey, initialLevelKey };
    const flaw = findGroupFlaw(entries, { hierarchy, existingGroups, limits });
    if (flaw) {
      toast.warning(formatMessage({ id: flaw }));
      return undefined;
    }
    const submit: GroupSubmit = {
      groupName: name.trim(),
      parentId: resolveParentId(hierarchy, levelKey),
      sourceList: selection
        .collectSelectedLeaves()
        .map(({ sourceId, sourceType }, zorder) => ({ sourceId, sourceType, zorder })),
    };
    return save(() =>
      isEdit && groupId !== undefined ? props.onEditConfirm?.({ ...submit, groupId }) : props.onCreateConfirm?.(submit),
    );
  }

  const markOf = (part: string) => nodeId && `${nodeId}-${part}`;
  const panes = { selection, selectionRevision: selection.selectionRevision, store };
  const hierarchyLabel = formatMessage({ id: 'custom-group-modal.hierarchy' });
  const nameLabel = formatMessage({ id: 'custom-group-modal.name' });
  return (
    <EditorFrame
      title={title}
      isSaving={isSaving}
      confirm={confirm}
      embedded={props.embedded}
      className={props.className}
      nodeId={nodeId}
      onCancel={props.onCancel}
      headerId={markOf('header')}
    >
      <div className="custom-group-editor">
        <CustomGroupFormRow
          required
          label={nameLabel}
          testerId="create-custom-group-name-row"
          nodeId={markOf('name-row')}
        >
          <KitInput
            autoFocus
            // A proposed name is there to be typed over.
            onFocus={({ target }) => target.select()}
            aria-label={nameLabel}
            data-tester-id="create-custom-group-name-input"
            data-figma-node-id={markOf('name-input')}
            maxLength={MAX_GROUP_NAME_LENGTH}
            placeholder={formatMessage({ id: 'custom-group-modal.name-placeholder' })}
            value={name}
            onChange={({ target }) => setName(target.value)}
            onPressEnter={() => void confirm()}
          />
        </CustomGroupFormRow>
        <CustomGroupFormRow
          label={hierarchyLabel}
          testerId="create-custom-group-hierarchy-row"
          nodeId={markOf('hierarchy-row')}
          controlTesterId="create-custom-group-hierarchy-control"
          controlNodeId={markOf('hierarchy-control')}
        >
          <HierarchyTreeSelect
            tree={hierarchy}
            value={levelKey}
            open={isLevelOpen}
            onOpenChange={setLevelOpen}
            onChange={setLevelKey}
            expandedKeys={expandedLevels}
            onExpandedKeysChange={setExpandedLevels}
            hoverKey={hierarchyOpen ? HOVERED_LEVEL_KEY : undefined}
            noneLabel={formatMessage({ id: 'layer-attr-none' })}
            label={hierarchyLabel}
            nodeId={markOf('hierarchy-select')}
          />
        </CustomGroupFormRow>
        <div className="panes" data-figma-node-id={markOf('transfer')}>
          <SignalSourcePane {...panes} defaultExpandedGroupKeys={expandedGroupKeys} />
          <SelectedSourcesPane {...panes} rightCheckedSet={selection.rightCheckedSet} />
        </div>
        {refusal && <Alert type="error" showIcon title={refusal} />}
      </div>
    </EditorFrame>
  );
}

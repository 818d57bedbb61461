import { useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { mergeEdited } from '../../../common/mergeEdited';
import { useFormatMessage } from '../../messages/lookup';
import { CustomGroupModal, type CustomGroupModalProps, type GroupSubmit } from '../editor/CustomGroupModal';
import { collectBranchKeys, pruneHierarchyForEdit } from '../editor/groupHierarchy';
import type { GroupEditorMode } from '../editor/reviewGroup';
import { appendEditedGroupSources } from '../editor/sourceChoices';
import { findCustomParentId, findGroup } from '../model/groupSets';
import type { CLOSED_EDITOR_STATE, GroupNode } from '../model/records';
import { HIERARCHY_NONE_KEY, makeSourceKey, parseSourceKey } from '../model/sourceKeys';
import type { SourceListStore } from '../model/sourceListStore';
import { buildGroupHierarchyOptions, buildSignalGroupOptions, listCustomGroups } from './groupOptions';

/** One opening of the editor. */
interface OpenEditor {
  open: true;
  mode: GroupEditorMode;
  /** The group that is edited. */
  groupId?: number;
}

export type GroupEditorState = OpenEditor | typeof CLOSED_EDITOR_STATE;

interface GroupEditorProps
  extends Omit<OpenEditor, 'open'>,
    Pick<CustomGroupModalProps, 'maxCustomGroupLevel' | 'maxCustomGroupSiblingCount' | 'onCancel'> {
  store: SourceListStore;
  /** Saves the group. If this fails, the editor stays open with all that was entered. */
  onConfirm(submit: GroupSubmit): Promise<void>;
}

/** Reads what a new editor begins with. Changes by others do not touch that afterwards. */
function readEntries(groups: readonly GroupNode[], groupId: number | undefined) {
  const signalGroups = buildSignalGroupOptions(groups);
  const group = findGroup(groups, groupId);
  if (!group) return { signalGroups };
  const parentId = findCustomParentId(groups, group.groupId);
  return {
    signalGroups: appendEditedGroupSources(signalGroups, group),
    initialGroupName: group.groupName,
    initialCheckedLeafKeys: keysOf(group),
    defaultHierarchyValue: parentId === undefined ? HIERARCHY_NONE_KEY : String(parentId),
    groupId: group.groupId,
  };
}

const keysOf = ({ sourceList = [] }: GroupNode) => sourceList.map(makeSourceKey);

/**
 * Makes the group that is saved. What the operator has left as it was stays as it is now, because somebody else may have
 * changed that while the editor was open.
 */
const keepNewest = (submit: GroupSubmit, before: GroupNode, now: GroupNode): GroupSubmit => ({
  ...submit,
  groupName: submit.groupName === before.groupName.trim() ? now.groupName : submit.groupName,
  parentId: submit.parentId === before.parentId ? now.parentId : submit.parentId,
  sourceList: mergeEdited(submit.sourceList.map(makeSourceKey), keysOf(before), keysOf(now))
    .flatMap((key) => parseSourceKey(key) ?? [])
    .map((source, zorder) => ({ ...source, zorder })),
});

/** Returns the focus to the button that opened the dialog, which goes too suddenly for the framework to do so. */
function useFocusReturn(): void {
  const [opener] = useState(() => document.activeElement);
  useEffect(
    () => () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    },
    [opener],
  );
}

/** Lets the operator make a group of the list, or change one. */
export function GroupEditor({ mode, groupId, store, onConfirm, ...others }: GroupEditorProps) {
  const noneTitle = useFormatMessage()({ id: 'layer-attr-none' });
  const { groups, sources } = useStore(store);
  const [entries] = useState(() => readEntries(groups, groupId));
  const [before] = useState(() => findGroup(groups, groupId));
  useFocusReturn();
  const places = useMemo(() => {
    const all = buildGroupHierarchyOptions(groups, noneTitle);
    const hierarchyTree = groupId === undefined ? all : pruneHierarchyForEdit(all, groupId, groups);
    return {
      hierarchyTree,
      defaultExpandedHierarchyKeys: collectBranchKeys(hierarchyTree),
      existingGroups: listCustomGroups(groups),
    };
  }, [groups, noneTitle, groupId]);
  return (
    <CustomGroupModal
      {...others}
      {...entries}
      {...places}
      nodeId="input-source-group-list-create-modal"
      mode={mode}
      sources={sources}
      onCreateConfirm={onConfirm}
      onEditConfirm={(submit) => {
        const now = findGroup(groups, submit.groupId);
        return onConfirm(before && now ? keepNewest(submit, before, now) : submit);
      }}
    />
  );
}

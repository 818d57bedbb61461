import { useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { keepIfEqual } from '../../../common/isEqual';
import { mergeEdited } from '../../../common/mergeEdited';
import { useFormatMessage } from '../../messages/lookup';
import { CustomGroupModal, type CustomGroupModalProps, type GroupSubmit } from '../editor/CustomGroupModal';
import { type CustomGroup, collectBranchKeys } from '../editor/groupHierarchy';
import type { GroupEditorMode } from '../editor/reviewGroup';
import { appendEditedGroupSources } from '../editor/sourceChoices';
import { findGroup } from '../model/groupSets';
import { type CLOSED_EDITOR_STATE, type GroupNode, ROOT_PARENT_ID } from '../model/records';
import { HIERARCHY_NONE_KEY, makeSourceKey, parseSourceKey } from '../model/sourceKeys';
import type { ListedSources, SourceListStore } from '../model/sourceListStore';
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
  return {
    signalGroups: appendEditedGroupSources(signalGroups, group),
    initialGroupName: group.groupName,
    initialCheckedLeafKeys: keysOf(group),
    defaultHierarchyValue: group.parentId === ROOT_PARENT_ID ? HIERARCHY_NONE_KEY : String(group.parentId),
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

/** Gives the groups that the operator has made. While only signals change, the editor is not drawn anew for it. */
function useCustomGroups(store: SourceListStore): readonly CustomGroup[] {
  const [select] = useState(() => {
    let known: readonly CustomGroup[] | undefined;
    return ({ groups }: ListedSources) => {
      known = keepIfEqual(known, listCustomGroups(groups));
      return known;
    };
  });
  return useStore(store, select);
}

/** Lets the operator make a group of the list, or change one. */
export function GroupEditor({ mode, groupId, store, onConfirm, ...others }: GroupEditorProps) {
  const noneTitle = useFormatMessage()({ id: 'layer-attr-none' });
  const find = (id?: number) => findGroup(store.getState().groups, id);
  const [entries] = useState(() => readEntries(store.getState().groups, groupId));
  const [before] = useState(() => find(groupId));
  useFocusReturn();
  const existingGroups = useCustomGroups(store);
  const hierarchyTree = useMemo(
    () => buildGroupHierarchyOptions(existingGroups, noneTitle),
    [existingGroups, noneTitle],
  );
  return (
    <CustomGroupModal
      {...others}
      {...entries}
      existingGroups={existingGroups}
      hierarchyTree={hierarchyTree}
      store={store}
      defaultExpandedHierarchyKeys={collectBranchKeys(hierarchyTree)}
      nodeId="input-source-group-list-create-modal"
      mode={mode}
      onCreateConfirm={onConfirm}
      onEditConfirm={(submit) => {
        const now = find(submit.groupId);
        return onConfirm(before && now ? keepNewest(submit, before, now) : submit);
      }}
    />
  );
}

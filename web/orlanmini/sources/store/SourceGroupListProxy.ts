/*
 * Forwards a page's list operations to a controller through a handle that can exist before the
 * controller does. The handle's function fields look up their target in a shared table at the
 * moment of the call, and bindGroupListProxy fills that table with functions that call one
 * controller. Results travel back the same way. Changes to whole groups can also report the
 * controller's structure revision through an optional callback.
 */
import type { SourceGroupController } from './SourceGroupController';

/** What the page can do with its source list. */
export interface GroupListOperations
  extends Pick<
    SourceGroupController,
    | 'appendGroups'
    | 'deleteGroups'
    | 'updateGroups'
    | 'patchSources'
    | 'patchSource'
    | 'classifySourceThumbMapDiff'
    | 'syncSourceThumbChanges'
    | 'syncSourceThumbMap'
    | 'updateSourcesChange'
    | 'applySourceThumbFieldChanges'
    | 'setViewport'
    | 'getVisibleRevision'
    | 'getStructureRevision'
    | 'getTreeRevision'
    | 'materializeDisplayGroups'
    | 'getViewFilter'
    | 'getVisibleListData'
  > {
  /** Starts anew with these groups. */
  initGroups: SourceGroupController['replaceAll'];
  deleteSource(groupId: number, sourceKey: string): void;
  /**
   * Declared without parameters, so a page cannot pass options through the handle.
   */
  materializeNestedGroups(): ReturnType<SourceGroupController['materializeNestedGroups']>;
  applyViewFilter: SourceGroupController['setViewFilter'];
}

/**
 * The handle by which a page drives its source list. It can be made before the list is mounted, but until then nothing
 * answers: every operation gives null and changes nothing. The page hands in its groups afterwards.
 */
export class SourceGroupListProxy {
  /**
   * Read afresh at each call, so a function taken from the handle before binding works once the
   * table is set.
   */
  private proxy: GroupListOperations | undefined;

  /**
   * These initializers run while the table is still unset, which is fine because pass only stores
   * the name. Each field is an arrow function tied to its handle, so a page may detach it, as in
   * const { patchSource } = handle, and call it later.
   */
  readonly initGroups = this.pass('initGroups');
  readonly appendGroups = this.pass('appendGroups');
  readonly deleteGroups = this.pass('deleteGroups');
  readonly deleteSource = this.pass('deleteSource');
  readonly updateGroups = this.pass('updateGroups');
  readonly patchSources = this.pass('patchSources');
  readonly patchSource = this.pass('patchSource');
  readonly classifySourceThumbMapDiff = this.pass('classifySourceThumbMapDiff');
  readonly syncSourceThumbChanges = this.pass('syncSourceThumbChanges');
  readonly syncSourceThumbMap = this.pass('syncSourceThumbMap');
  readonly updateSourcesChange = this.pass('updateSourcesChange');
  readonly applySourceThumbFieldChanges = this.pass('applySourceThumbFieldChanges');
  readonly setViewport = this.pass('setViewport');
  readonly getVisibleRevision = this.pass('getVisibleRevision');
  readonly getStructureRevision = this.pass('getStructureRevision');
  readonly materializeNestedGroups = this.pass('materializeNestedGroups');
  readonly materializeDisplayGroups = this.pass('materializeDisplayGroups');
  readonly applyViewFilter = this.pass('applyViewFilter');
  readonly getViewFilter = this.pass('getViewFilter');
  readonly getVisibleListData = this.pass('getVisibleListData');
  readonly getTreeRevision = this.pass('getTreeRevision');

  /** Connects the handle with a mounted list. */
  __setProxy(table: GroupListOperations): void {
    // Replaces the whole table. After a second binding, calls reach only the newer controller.
    this.proxy = table;
  }

  private pass<Name extends keyof GroupListOperations>(name: Name) {
    type Operation = GroupListOperations[Name];
    return (...args: Parameters<Operation>): ReturnType<Operation> | null => {
      // The cast ties the arguments and result to this one operation, since TypeScript cannot work
      // that out from a generic name.
      const operation = this.proxy?.[name] as ((...args: Parameters<Operation>) => ReturnType<Operation>) | undefined;
      // The operation is called without its table as "this", so table entries must not rely on
      // "this". A bound appendGroups gives undefined, whereas an unbound one gives null.
      return operation ? operation(...args) : null;
    };
  }
}

/** Lets a handle change the groups and sources of a controller. */
export function bindGroupListProxy(
  handle: SourceGroupListProxy,
  controller: SourceGroupController,
  { onStructureRevision }: { onStructureRevision?: (revision: number) => void } = {},
): void {
  // Without a callback the revision is not even read, because the optional call skips its
  // argument.
  const announce = () => onStructureRevision?.(controller.getStructureRevision());
  handle.__setProxy({
    initGroups: (groups) => {
      // The change comes before the announcement, so a revision that goes from 4 to 5 is reported
      // as 5. If the change throws, nothing is announced.
      controller.replaceAll(groups);
      announce();
    },
    appendGroups: (groups) => {
      controller.appendGroups(groups);
      announce();
    },
    deleteGroups: (groupIds) => {
      controller.deleteGroups(groupIds);
      announce();
    },
    updateGroups: (patches) => {
      controller.updateGroups(patches);
      announce();
    },
    deleteSource: (groupId, sourceKey) => {
      controller.deleteSourceFromGroup(groupId, sourceKey);
    },
    // From here on the controller's own result is handed back unchanged.
    patchSources: (patches) => controller.patchSources(patches),
    patchSource: (key, partial) => controller.patchSource(key, partial),
    classifySourceThumbMapDiff: (previous, next) => controller.classifySourceThumbMapDiff(previous, next),
    syncSourceThumbChanges: (changes) => controller.syncSourceThumbChanges(changes),
    syncSourceThumbMap: (map) => controller.syncSourceThumbMap(map),
    updateSourcesChange: (diff, next) => controller.updateSourcesChange(diff, next),
    applySourceThumbFieldChanges: (previous, next) => controller.applySourceThumbFieldChanges(previous, next),
    setViewport: (snapshot) => controller.setViewport(snapshot),
    getVisibleRevision: () => controller.getVisibleRevision(),
    getStructureRevision: () => controller.getStructureRevision(),
    getTreeRevision: () => controller.getTreeRevision(),
    getViewFilter: () => controller.getViewFilter(),
    getVisibleListData: () => controller.getVisibleListData(),
    materializeDisplayGroups: () => controller.materializeDisplayGroups(),
    materializeNestedGroups: () => controller.materializeNestedGroups(),
    applyViewFilter: (filter) => controller.setViewFilter(filter),
  });
}

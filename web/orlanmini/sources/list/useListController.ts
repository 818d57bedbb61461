import { useEffect, useState } from 'react';
import { SourceGroupController } from '../store/SourceGroupController';
import { bindGroupListProxy, SourceGroupListProxy } from '../store/SourceGroupListProxy';

/** Gives the handle of one list, which lasts as long as the component that asks for it. */
export function useGroupListHandle(given?: SourceGroupListProxy): SourceGroupListProxy {
  const [handle] = useState(() => given ?? new SourceGroupListProxy());
  return handle;
}

interface ListControllerOptions {
  controller?: SourceGroupListProxy;
  store?: SourceGroupController;
  onStructureRevision?(revision: number): void;
}

/** Gives the controller of a mounted list, and the counters that tell views to read it again. */
export function useListController({ controller: given, store, onStructureRevision }: ListControllerOptions) {
  const handle = useGroupListHandle(given);
  const [own] = useState(() => store ?? new SourceGroupController());
  const controller = store ?? own;
  const [structureRevision, setStructureRevision] = useState(0);
  const [groupDataRevision, setGroupDataRevision] = useState(0);
  const [visibleRevision, setVisibleRevision] = useState(0);
  const [viewFilterRevision, setViewFilterRevision] = useState(0);
  useEffect(() => {
    controller.setOnVisibleRevision(setVisibleRevision);
    controller.setOnGroupDataRevision(setGroupDataRevision);
    controller.setOnViewFilterRevision(setViewFilterRevision);
    return () => {
      controller.setOnVisibleRevision();
      controller.setOnGroupDataRevision();
      controller.setOnViewFilterRevision();
    };
  }, [controller]);
  useEffect(() => {
    bindGroupListProxy(handle, controller, {
      onStructureRevision(revision) {
        setStructureRevision(revision);
        onStructureRevision?.(revision);
      },
    });
  }, [handle, controller, onStructureRevision]);
  const revisions = { structureRevision, groupDataRevision, visibleRevision, viewFilterRevision };
  return { handle, controller, revisions };
}

// The plan for laying many objects on many keys at once: where each would lie, and what lies there now.
import { MAX_KEY_POSITION } from '../../api/contract/desk/keyPositions';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { bindingOriginId, getAreaBindingRange } from '../areas/bindableItems';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { getSourceArea, listAreaBindings } from './followBusinessLists';
import type { PlacedObject } from './habitEdits';

export interface BatchBindValues {
  /** The device whose sources are laid out. */
  device: string | undefined;
  /** The kind of the objects. For sources it is followed by their tab. */
  areaType: readonly [CommandCategory, Tab?];
  /** The place of the first object in the list, from 1. `end` is that of the last. */
  begin: number;
  end: number;
  /** The first key. */
  beginPos: number;
  /** The free keys between two objects. */
  interval: number;
}

export const MAX_INTERVAL = 7;

interface BatchPlan {
  /** The number of objects to choose from. */
  size: number;
  areaType: CommandCategory;
  originId: string;
  placed: PlacedObject[];
  /** The number of keys that hold something. */
  takenCount: number;
  isPossible: boolean;
}

export function planBatchBind(values: BatchBindValues): BatchPlan {
  const { begin, end, beginPos, interval, device } = values;
  const [category, tab = Tab.InputSource] = values.areaType;
  const isOfSources = category === CommandCategory.input;
  const isMini = useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini;
  const originId = (isOfSources && !isMini && device) || bindingOriginId(category);

  const { list = [] } = getAreaBindingRange([category, tab], 'batch-bind');
  // If the device has just been chosen, its sources may still be on their way.
  const offered = isOfSources ? list.filter(({ deviceSn }) => deviceSn === originId) : list;
  const placed = offered
    .slice(begin - 1, end)
    .map((item, at) => ({ item, keyPosition: beginPos + at * (interval + 1) }));

  const taken = new Set(listAreaBindings(category, tab, originId).flatMap(({ positions }) => positions ?? []));
  const lastPosition = placed.at(-1)?.keyPosition ?? Number.POSITIVE_INFINITY;
  return {
    size: offered.length,
    areaType: isOfSources ? getSourceArea(tab) : category,
    originId,
    placed,
    takenCount: placed.filter(({ keyPosition }) => taken.has(keyPosition)).length,
    isPossible: lastPosition <= MAX_KEY_POSITION,
  };
}

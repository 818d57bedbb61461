// Many objects on many keys at once: where each would lie, and what lies there now.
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
  /** The kind of the objects. That of sources is followed by their tab. */
  areaType: readonly [CommandCategory, Tab?];
  /** The places of the first and the last object in their list, from 1. */
  begin: number;
  end: number;
  /** The first key. */
  beginPos: number;
  /** The free keys between two objects. */
  interval: number;
}

export const MAX_INTERVAL = 7;

interface BatchPlan {
  /** How many objects there are to choose from. */
  size: number;
  areaType: CommandCategory;
  originId: string;
  placed: PlacedObject[];
  /** How many of the keys hold something. */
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
  // The sources of a device that has just been chosen may still be on their way.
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

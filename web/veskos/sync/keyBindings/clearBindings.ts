import { RegionFlag } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { DataChangeManager } from '../DataChangeManager';
import type { CutScreens } from '../dataChangeCommands';
import { dropHabitBindings } from './changeHabit';
import { getLayerOriginId } from './layerOriginId';

export interface BoundObject {
  id: string;
  originId: string;
}

/**
 * Takes objects off their keys, here at once and then at the service: an object that gets the same id meanwhile must
 * not lose its key with the answer.
 */
export async function emptyBizBind(
  manager: DataChangeManager,
  areaType: CommandCategory,
  objects: readonly BoundObject[],
): Promise<void> {
  if (objects.length === 0 || !manager.projectId) return;
  deletePresetBindData(manager, areaType, objects);
  await manager.bindingRequests.clear(areaType, objects);
}

/**
 * Takes objects of any area off their keys, only in the worker's copy of the habit. Where ids repeat, the origin must
 * match too.
 */
export function deletePresetBindData(
  manager: DataChangeManager,
  areaType: CommandCategory,
  objects: readonly BoundObject[],
): void {
  const needsOrigin = areaType === CommandCategory.layer || areaType === CommandCategory.input;
  dropHabitBindings(
    manager,
    ({ businessType, businessId, originId }) =>
      businessType === areaType &&
      objects.some((object) => object.id === String(businessId) && (!needsOrigin || object.originId === originId)),
  );
}

/**
 * Takes the layers of both regions off their keys after a cut, since both hold other layers now. These get their keys
 * with the page's list, which may be here already.
 */
export function dropKeysOfCut(manager: DataChangeManager, { sn, guids }: CutScreens): void {
  const originIds = guids.flatMap((attachScreenUid) =>
    [RegionFlag.PVW, RegionFlag.PGM].map((region) => getLayerOriginId({ attachScreenUid, region, deviceSn: sn })),
  );
  manager.appLogger('info', `dropKeysOfCut ${JSON.stringify(originIds)}`);
  dropHabitBindings(manager, ({ originId }) => originIds.includes(originId));
  manager.startDataChange();
}

import { CommandCategory } from '../../foundation/enums/keyArea';
import { OnOff } from '../../foundation/enums/screen';
import type { DataChangePayload } from '../../foundation/types/businessSnapshot';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { DataChangeManager } from '../DataChangeManager';
import type { NewKey } from './BindingRequests';
import { dropHabitBindings, replaceHabitBindings } from './changeHabit';
import { readKeyLayout } from './KeyLayout';
import { isSameRegion } from './layerOriginId';
import { placeByCustomHabit, placeByDefaultHabit } from './placeOnKeys';
import { setTemporaryBindingData } from './temporaryBindings';

export const PRESET_DETAIL_TYPE = 1;

/**
 * Fills in the key positions. A key that the default habit gives away is noted in the worker's copy of the habit at
 * once, so it is bound only once, and no object slides to another key when its neighbour goes.
 */
export function assignKeys(manager: DataChangeManager, bare: DataChangePayload): DataChangePayload {
  const { model, state, projectId, bindingRequests } = manager;
  const habit = model.getActiveHabitConfig();
  const layout = readKeyLayout(manager);
  if (!habit?.defaultHabit || !projectId) return placeByCustomHabit(bare, layout).snapshot;

  const { snapshot, newKeys } = placeByDefaultHabit(bare, layout);
  // The guid of the screen that is being created may not be known yet.
  const unborn = newKeys.find(({ id }) => id === state.emptyScreenInfo?.uid);
  if (unborn) setTemporaryBindingData(manager, [toChoice(unborn)]);

  const keys = newKeys.filter((key) => key !== unborn);
  const bindings = keys.map((key) => ({
    ...toChoice(key),
    businessDetailType: key.areaType === CommandCategory.preset ? PRESET_DETAIL_TYPE : 0,
    habitId: habit.id,
    projectId,
    hide: OnOff.off,
  }));
  // A layer or background that is switched off loses its key here, or it would share it with the new owner on its
  // return.
  const displaced = (habit.keyPositions ?? []).filter((old) => keys.some((key) => takesKeyOf(key, old)));
  dropHabitBindings(manager, (old) => displaced.includes(old));
  replaceHabitBindings(manager, bindings);

  const displacedLayers = displaced
    .filter(({ businessType }) => businessType === CommandCategory.layer)
    .map(({ businessId, originId }) => ({ id: String(businessId), originId }));
  // The service may still have a layer with a new key on its old one, as after a cut. It would then lie on both.
  const dealtLayers = keys.filter(({ areaType }) => areaType === CommandCategory.layer);
  void bindingRequests.clear(CommandCategory.layer, [...dealtLayers, ...displacedLayers]);
  for (const area of [CommandCategory.layer, CommandCategory.screen, CommandCategory.preset]) {
    void bindingRequests.bind(keys.filter(({ areaType }) => areaType === area));
  }
  return snapshot;
}

export const takesKeyOf = (
  { areaType, keyPosition, originId }: Pick<NewKey, 'areaType' | 'keyPosition' | 'originId'>,
  old: KeyPositionBinding,
) =>
  old.businessType === areaType &&
  old.positions?.includes(keyPosition) &&
  (areaType === CommandCategory.layer ? isSameRegion(old.originId, originId) : old.originId === originId);

const toChoice = ({ areaType, id, originId, keyPosition }: NewKey) => ({
  businessType: areaType,
  businessId: id,
  originId,
  positions: [keyPosition],
});

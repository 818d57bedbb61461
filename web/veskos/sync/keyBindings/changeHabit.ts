// Changes of the worker's copy of the active habit. The copy follows what the worker asks of the service, without
// waiting for the page to send the habit again.
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { DataChangeManager } from '../DataChangeManager';

export type BindingName = Pick<KeyPositionBinding, 'businessType' | 'businessId' | 'originId'>;

/** Whether two bindings name the same object. Ids may come as numbers or as texts. */
export const isSameObject = (a: BindingName, b: BindingName) =>
  a.businessType === b.businessType && String(a.businessId) === String(b.businessId) && a.originId === b.originId;

export function dropHabitBindings(
  { model }: DataChangeManager,
  isDropped: (binding: KeyPositionBinding) => boolean,
  added: readonly KeyPositionBinding[] = [],
): void {
  const habit = model.getActiveHabitConfig();
  if (!habit) return;
  const all = habit.keyPositions ?? [];
  const kept = all.filter((binding) => !isDropped(binding));
  if (kept.length === all.length && added.length === 0) return;
  model.setActiveHabitConfig({ ...habit, keyPositions: [...kept, ...added] }, true);
}

export function replaceHabitBindings(manager: DataChangeManager, bindings: readonly KeyPositionBinding[]): void {
  if (bindings.length === 0) return;
  dropHabitBindings(manager, (old) => bindings.some((binding) => isSameObject(old, binding)), bindings);
}

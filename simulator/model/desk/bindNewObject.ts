import type { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import type { ServiceState } from '../state';
import { bindKey, unbindKeys } from './keyPositions';

/** The key on which the operator created something. */
export interface CreationKey {
  keyPosition: number;
  habitId?: number | string;
  projectId?: number | string;
}

/** Puts a new screen or preset on the key. Where the habit is unknown, the object lies on no key. */
export function bindNewObject(
  { desk }: ServiceState,
  areaType: CommandCategory,
  id: string | number,
  key: CreationKey | null | undefined,
): void {
  const habit = desk.habits.find((candidate) => candidate.id === Number(key?.habitId));
  if (!habit || !key?.keyPosition) return;
  const projectId = String(key.projectId ?? '');
  const range = { habitId: habit.id, projectId, areaType };
  // Ids are used again, and a new object must not inherit the keys of an old one.
  unbindKeys(desk, range, { id });
  bindKey(desk, range, { id, originId: projectId }, key.keyPosition);
}

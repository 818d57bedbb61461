import { ScreenListOperationType } from '../../../web/veskos/foundation/enums/screen';
import { refuse } from '../Refusal';

export interface MemberChange {
  operationType: ScreenListOperationType;
  members: string[];
}

/** The members after the changes, the old ones first. The last one cannot leave, since that would be a deletion. */
export function changeMembers(before: string[], changes: MemberChange[]): string[] {
  const named = (operation: ScreenListOperationType) =>
    changes.filter(({ operationType }) => operationType === operation).flatMap(({ members }) => members);
  const removed = named(ScreenListOperationType.remove);
  const after = [
    ...new Set([...before.filter((member) => !removed.includes(member)), ...named(ScreenListOperationType.add)]),
  ];
  return after.length > 0 ? after : refuse('a screen needs a member');
}

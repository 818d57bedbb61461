// The deletion of screens, which follows the same rules on the page and on the desk.
import type { Failure } from '../../api/client/serviceReply';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { ScreenListItem } from '../../foundation/types/screenRecord';

export interface DeletableScreen extends Pick<ScreenListItem, 'id' | 'isSuperScreen' | 'allowDelete' | 'state'> {
  /** Whether the screen is a placeholder that no device knows. */
  isPlaceholder: boolean;
  /** Whether one of the screen's devices is busy. */
  isBusy: boolean;
}

export interface ScreenDeleteHost {
  deleteNormalScreen(body: { guidList: string[] }): Promise<Failure | undefined>;
  deleteSuperScreen(body: { guidList: string[] }): Promise<Failure | undefined>;
  /** Removes screens from the lists and the keys. It is called only for screens that are really deleted. */
  forget(guids: string[]): void;
}

export const canDeleteNow = ({ allowDelete, state }: DeletableScreen) => allowDelete && !state;

/**
 * Deletes the screens that may be deleted, and gives the first refusal. The other kind of screens is deleted all the
 * same, unless the deletion itself was given up.
 */
export async function removeScreens(
  host: ScreenDeleteHost,
  screens: readonly DeletableScreen[],
): Promise<Failure | undefined> {
  const guidsOf = (isMeant: (screen: DeletableScreen) => boolean) =>
    screens.filter((screen) => canDeleteNow(screen) && isMeant(screen)).map(({ id }) => id);
  const placeholders = guidsOf(({ isPlaceholder }) => isPlaceholder);
  if (placeholders.length > 0) host.forget(placeholders);

  // Super screens are deleted first, because they vanish with their last member and could not be named after that.
  const steps = [
    ['deleteSuperScreen', guidsOf(({ isSuperScreen }) => isSuperScreen)],
    ['deleteNormalScreen', guidsOf((screen) => !screen.isSuperScreen && !screen.isPlaceholder)],
  ] as const;
  let refusal: Failure | undefined;
  for (const [request, guidList] of steps) {
    if (guidList.length === 0) continue;
    const failure = await host[request]({ guidList });
    if (failure?.code === ReplyCode.cancelled) return failure;
    if (failure) refusal ??= failure;
    else host.forget(guidList);
  }
  return refusal;
}

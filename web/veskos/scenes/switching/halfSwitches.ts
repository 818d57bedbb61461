// Switches that only some devices of a screen have followed. Where preview and programme were exchanged, no further switch
// brings the devices together: each would put the old picture of some on air.
import { ownedBy } from '../../api/stores/owners';
import { formatMessage } from '../../foundation/messages/lookup';
import type { EditorLayer } from '../../layers/editorTypes';
import { readScreenLayers } from '../../layers/screenLayers';
import { listLeftBehind } from './noteLook';
import type { SwitchRun } from './SwitchRun';
import { namesOf } from './tellOperator';

/** The layers of screens before their last switch, where that was not confirmed. */
const unconfirmed = ownedBy('project', new Map<string, readonly EditorLayer[]>());

/** Notes what the screens of a switch show before its request leaves. */
export function noteSwitch({ guids, outcome }: SwitchRun): void {
  const before = guids.map((guid) => {
    const [noted, now] = [unconfirmed.get(guid) ?? [], readScreenLayers(guid)];
    // A match that is refused leaves the screens as the half-done switch before has left them.
    return [guid, listLeftBehind(noted, now).length > 0 ? noted : now] as const;
  });
  void outcome.then((isConfirmed) => {
    for (const [guid, layers] of before) isConfirmed ? unconfirmed.delete(guid) : unconfirmed.set(guid, layers);
  });
}

/** Why screens cannot go on air: they are as a half-done switch has left them. Any change of their layers ends that. */
export function findHalfSwitchObstacle(guids: readonly string[]): string | undefined {
  const snList = guids.flatMap((guid) => listLeftBehind(unconfirmed.get(guid) ?? [], readScreenLayers(guid)));
  if (snList.length === 0) return undefined;
  return formatMessage({ id: 'switching-half-done' }, { name: namesOf([...new Set(snList)]) });
}

import type { FormatMessage } from '../../foundation/messages/lookup';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { leftBehindAtom } from '../../scenes/switching/leftBehind';
import { findSwitchObstacle } from '../../scenes/switching/switchObstacles';
import { getHoldTargets, getSwitchTargets } from '../../scenes/switching/switchTargets';
import { namesOf } from '../../scenes/switching/tellOperator';
import { useSwitchingFact } from '../../scenes/switching/useSwitchingFact';

/** Whether freeze and black have targets, and cut and take have none. */
const canOnlyHold = () => getHoldTargets().length > 0 && getSwitchTargets().length === 0;

/**
 * Names the targets of freeze and black, among which are those of all other keys. Their count comes first, since the line
 * may be too short for all names.
 */
function describeTargets(formatMessage: FormatMessage): string {
  const targets = getHoldTargets();
  const names = targets.map(({ name }) => name).join(', ');
  const id = targets.length > 1 ? 'switching-several-targets' : 'switching-targets';
  return formatMessage({ id }, { count: targets.length, names });
}

/** Names the screens that the keys act on, or says what a take waits for. */
export function SwitchStatus() {
  const formatMessage = useFormatMessage();
  const isMidWay = useEditorStore(({ isTBarStart }) => isTBarStart);
  const obstacle = useSwitchingFact(() => (canOnlyHold() ? undefined : findSwitchObstacle('take')));
  const targets = useSwitchingFact(() => describeTargets(formatMessage));
  const left = useAtomValue(leftBehindAtom).find(({ guid }) =>
    getSwitchTargets().some((screen) => screen.guid === guid),
  );
  const text =
    obstacle ?? (left && formatMessage({ id: 'switching-left-behind' }, { name: namesOf([left.sn]) })) ?? targets;
  return (
    <p className="status" role="status" data-attention={isMidWay} title={text}>
      {text}
    </p>
  );
}

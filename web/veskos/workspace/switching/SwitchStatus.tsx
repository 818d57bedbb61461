import { ScreenLoadingType } from '../../foundation/enums/screen';
import type { FormatMessage } from '../../foundation/messages/lookup';
import { screenFuncStatusStore } from '../../foundation/stores/screenFuncStatusStore';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { findSwitchObstacle } from '../../scenes/switching/switchObstacles';
import { getHoldTargets, getSelectedScreens, getSwitchTargets } from '../../scenes/switching/switchTargets';
import { useSwitchingFact } from '../../scenes/switching/useSwitchingFact';

/**
 * Whether freeze and black act on the screens in view. They do so without a selection, on a device that is no switcher.
 */
const holdsScreensInView = () => getSelectedScreens().length === 0 && getHoldTargets().length > 0;

/** Names the targets of the switching keys. Their count comes first, since the line may be too short for all names. */
function describeTargets(formatMessage: FormatMessage): string {
  const targets = holdsScreensInView() ? getHoldTargets() : getSwitchTargets();
  const names = targets.map(({ name }) => name).join(', ');
  const id = targets.length > 1 ? 'switching-several-targets' : 'switching-targets';
  return formatMessage({ id }, { count: targets.length, names });
}

/** Names the screens that a take would switch, or says what it waits for. */
export function SwitchStatus() {
  const formatMessage = useFormatMessage();
  const isMidWay = screenFuncStatusStore((status) => status.tbarShow);
  const obstacle = useSwitchingFact(() =>
    holdsScreensInView() ? undefined : findSwitchObstacle(ScreenLoadingType.take),
  );
  const targets = useSwitchingFact(() => describeTargets(formatMessage));
  const text = obstacle ?? targets;
  return (
    <p className="status" role="status" data-attention={isMidWay} title={text}>
      {text}
    </p>
  );
}

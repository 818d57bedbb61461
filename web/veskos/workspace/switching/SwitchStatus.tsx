import { ScreenLoadingType } from '../../foundation/enums/screen';
import { screenFuncStatusStore } from '../../foundation/stores/screenFuncStatusStore';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { findSwitchObstacle } from '../../scenes/switching/switchObstacles';
import { getHoldTargets, getSelectedScreens, getSwitchTargets } from '../../scenes/switching/switchTargets';
import { useSwitchingFact } from './useSwitchingFact';

/** Without a selection, freeze and black act on the screens in view of a device that is no switcher. */
const holdsScreensInView = () => getSelectedScreens().length === 0 && getHoldTargets().length > 0;

const nameTargets = () =>
  (holdsScreensInView() ? getHoldTargets() : getSwitchTargets()).map(({ general }) => general.name).join(', ');

/** Names the screens that a take would switch, or says what it waits for. */
export function SwitchStatus() {
  const formatMessage = useFormatMessage();
  const isMidWay = screenFuncStatusStore((status) => status.tbarShow);
  const obstacle = useSwitchingFact(() =>
    holdsScreensInView() ? undefined : findSwitchObstacle(ScreenLoadingType.take),
  );
  const names = useSwitchingFact(nameTargets);
  const text = obstacle ?? formatMessage({ id: 'switching-targets' }, { names });
  return (
    <p className="status" role="status" data-attention={isMidWay} title={text}>
      {text}
    </p>
  );
}

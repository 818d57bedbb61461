import { RegionFlag } from '../../foundation/enums/deviceData';
import type { FormatMessage } from '../../foundation/messages/lookup';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { leftBehindAtom } from '../../scenes/switching/leftBehind';
import { findSwitchObstacle } from '../../scenes/switching/switchObstacles';
import { getHoldTargets, getSwitchTargets, guidsOf } from '../../scenes/switching/switchTargets';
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

/** Names the devices of the targets that have missed a switch, and says how they come back. The tip has room for more. */
function describeLeftBehind(
  formatMessage: FormatMessage,
  id: 'switching-left-behind' | 'switching-left-behind-tip',
): string | undefined {
  const guids = guidsOf(getSwitchTargets());
  const left = leftBehindAtom.get().filter(({ guid }) => guids.includes(guid));
  const name = namesOf([...new Set(left.map(({ sn }) => sn))]);
  const differing = left.flatMap(({ regions }) => regions);
  const regions = [RegionFlag.PVW, RegionFlag.PGM].filter((region) => differing.includes(region));
  const regionNames = regions.map((region) => RegionFlag[region]).join(', ');
  return left.length > 0 ? formatMessage({ id }, { name, regions: regionNames }) : undefined;
}

/**
 * Names the screens that the keys act on. Beside them stands what a take waits for, and above them, as long as it lasts,
 * which device has missed one.
 */
export function SwitchStatus() {
  const formatMessage = useFormatMessage();
  const obstacle = useSwitchingFact(() => (canOnlyHold() ? undefined : findSwitchObstacle('take')));
  const targets = useSwitchingFact(() => (getHoldTargets().length > 0 ? describeTargets(formatMessage) : undefined));
  useAtomValue(leftBehindAtom);
  const leftBehind = describeLeftBehind(formatMessage, 'switching-left-behind');
  const tip = describeLeftBehind(formatMessage, 'switching-left-behind-tip');
  return (
    <p className="status" role="status" title={[targets, obstacle, tip].filter(Boolean).join('\n')}>
      {leftBehind && <span className="left-behind ellipsis">{leftBehind}</span>}
      {targets && <strong className="ellipsis">{targets}</strong>}
      {obstacle && <span className="obstacle ellipsis">{obstacle}</span>}
    </p>
  );
}

import { KitIcon } from '../../../kit/controls/iconFont';
import { leaveFocus } from '../../../kit/controls/leaveFocus';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { chooseLoadTarget } from '../load/loadObstacles';

interface LoadTargetToggleButtonProps {
  target: RegionFlag;
  /** Whether there is nothing to choose, because no device has a preview. */
  isFixed: boolean;
}

/** The button that shows where a preset goes when it is pressed. A click turns it to the other target. */
export function LoadTargetToggleButton({ target, isFixed }: LoadTargetToggleButtonProps) {
  const formatMessage = useFormatMessage();
  const isOnAir = target === RegionFlag.PGM;
  const targetName = isOnAir ? 'PGM' : 'PVW';
  const tipId = isOnAir ? 'preset-target-pgm-tip' : 'preset-target-pvw-tip';
  const caption = formatMessage({ id: 'load-to' });
  return (
    <>
      <span className="load-caption quiet">{caption}</span>
      <button
        type="button"
        className="load-target"
        data-target={targetName}
        aria-label={`${caption} ${targetName}`}
        title={formatMessage({ id: isFixed ? 'preset-target-fixed' : tipId })}
        disabled={isFixed}
        // The button takes no focus from a click: the space bar must not turn the target round long after it.
        onMouseDown={leaveFocus}
        onClick={() => chooseLoadTarget(isOnAir ? RegionFlag.PVW : RegionFlag.PGM)}
      >
        <KitIcon type="icon-genghuan" />
        <strong>{targetName}</strong>
      </button>
    </>
  );
}

import { KitIcon } from '../../../kit/controls/iconFont';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';

interface LoadTargetToggleButtonProps {
  target: RegionFlag;
  /** No device has a preview. */
  isFixed: boolean;
}

export function LoadTargetToggleButton({ target, isFixed }: LoadTargetToggleButtonProps) {
  const formatMessage = useFormatMessage();
  const isOnAir = target === RegionFlag.PGM;
  const tipId = isOnAir ? 'preset-target-pgm-tip' : 'preset-target-pvw-tip';
  return (
    <button
      type="button"
      className="load-target"
      role="switch"
      aria-checked={isOnAir}
      aria-label={`${formatMessage({ id: 'load-to' })} PGM`}
      title={formatMessage({ id: isFixed ? 'preset-target-fixed' : tipId })}
      disabled={isFixed}
      // The space bar must not turn the target round long after the click.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => useEditorStore.getState().setLoadToState(isOnAir ? RegionFlag.PVW : RegionFlag.PGM)}
    >
      <KitIcon type="icon-genghuan" />
      <span className="ellipsis">{formatMessage({ id: 'load-to' })}</span>
      <strong>{isOnAir ? 'PGM' : 'PVW'}</strong>
    </button>
  );
}

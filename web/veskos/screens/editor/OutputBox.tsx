import { RotateCw, TriangleAlert, X } from 'lucide-react';
import type { CSSProperties, MouseEvent } from 'react';
import type { Rectangle } from '../../../common/geometry/shapes';
import { toggleEntry } from '../../../common/toggleEntry';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { formatSize } from '../../foundation/utils/formatTiming';
import { describeLoss } from '../air/describeLoss';
import { useAir } from '../air/useAir';
import { getSplitSeam } from '../blending/rotateOutputs';
import type { ScreenOutput } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { readSelectedKeys, selectOutputs } from './outputSelection';
import { removeOutputs } from './removeOutputs';
import { addsToSelection } from './useOutputPointer';

interface OutputBoxProps {
  guid: string;
  output: ScreenOutput;
  style: CSSProperties;
  isSelected: boolean;
  isNotDrag: boolean;
  /** Whether the device is named. The outputs of a screen with several devices may have the same names. */
  showsDevice: boolean;
}

/**
 * An output in a screen view. The stored rectangles of a turned output are already turned, so it is only marked at the
 * edge that is its top.
 */
export function OutputBox({ guid, output, style, isSelected, isNotDrag, showsDevice }: OutputBoxProps) {
  const formatMessage = useFormatMessage();
  const { sn, interfaceId, name, rotate } = output;
  const key = bottomInterfaceKey(output);
  const deviceName = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName);
  const deviceIp = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.ip);
  const port = useDeviceValue(
    sn,
    DeviceStoreKey.interfaceList,
    (list) => list?.find((record) => record.interfaceId === interfaceId)?.auxiliaryInfo,
  );
  const { x, y, width, height } = getOutputVisibleRect(output);
  const angle = rotate?.enable ? ((rotate.angle % 360) + 360) % 360 : 0;
  const warning = output.interfaceOnline === OnOff.off && formatMessage({ id: 'output-editor-card-out' });
  const origin = [showsDevice && deviceName, port?.alias !== name && port?.alias].filter(Boolean).join(' · ');
  const measures = formatSize({ width, height });
  const seam = port?.connectorInfo.workMode === ConnectorBackupRole.Split ? getSplitSeam(output) : undefined;

  /**
   * Selects the output on a press of Enter or the space bar, which the browser tells as a click with a count of 0. A
   * pointer has selected on its press already.
   */
  function selectByKey(event: MouseEvent): void {
    if (event.detail === 0) selectOutputs(guid, addsToSelection(event) ? toggleEntry(readSelectedKeys(), key) : [key]);
  }

  return (
    <div
      className={joinClasses('output-box', isNotDrag ? 'dragBorderBox' : undefined)}
      style={seam ? { ...style, ...toSeamStyle(seam, { x, y, width, height }) } : style}
      data-output={key}
      data-selected={isSelected}
      data-missing={Boolean(warning)}
      data-split={seam !== undefined}
      data-angle={angle}
    >
      <button
        type="button"
        className="face"
        aria-pressed={isSelected}
        title={[name, origin, showsDevice && deviceIp, measures, `X ${x}, Y ${y}`, warning].filter(Boolean).join('\n')}
        onClick={selectByKey}
      >
        <b>{name}</b>
        {warning && (
          <em>
            <TriangleAlert size={12} aria-hidden /> {warning}
          </em>
        )}
        {origin && <span>{origin}</span>}
        <span className="detail">{measures}</span>
        <span className="detail">{`X ${x}, Y ${y}`}</span>
        {angle !== 0 && (
          <span>
            <RotateCw size={11} aria-hidden /> {angle}°
          </span>
        )}
      </button>
      {isSelected && !isNotDrag && <OutputDeleteButton guid={guid} output={output} />}
    </div>
  );
}

/** Tells the style sheet how far the line between the two halves is from the left edge of the box, or from the top. */
function toSeamStyle(seam: Rectangle, box: Rectangle): CSSProperties & { '--seam': string } {
  const share = seam.width === 0 ? (seam.x - box.x) / box.width : (seam.y - box.y) / box.height;
  return { '--seam': `${100 * share}%` };
}

/**
 * The button that takes an output off its screen. Only a selected output has it, so that one stray touch cannot take a
 * part of the wall away.
 */
function OutputDeleteButton({ guid, output }: Pick<OutputBoxProps, 'guid' | 'output'>) {
  const label = useFormatMessage()({ id: 'output-editor-delete' }, { name: output.name });
  const screen = useScreenStore(({ allScreen }) => findScreenByGuid(guid, allScreen));
  const loss = useAir(screen, () => screen && describeLoss(screen, output));
  return (
    <button
      type="button"
      className="delete-output"
      aria-label={label}
      title={[label, loss].filter(Boolean).join('\n')}
      // The surface must not hear of the press: it would pan the view with the button, and the button would then be
      // clicked.
      onPointerDownCapture={(event) => event.stopPropagation()}
      onClick={() => void removeOutputs(guid, [bottomInterfaceKey(output)])}
    >
      <X size={14} aria-hidden />
    </button>
  );
}

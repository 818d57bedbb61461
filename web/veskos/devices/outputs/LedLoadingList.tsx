/*
 * Draws one bar per network port of a device from the port list in its store, and draws nothing
 * while that list is unknown or empty.
 */
import { FoldingSection } from '../../../kit/form/SettingSection';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import './netPorts.css';

/**
 * The load in per cent at which a bar is full. More is possible: at 130 the bar stops at 100, the
 * text still says 130 % and data-full is set. At exactly 100 data-full is not set, but the meter
 * already counts as high, since its limit is 99.
 */
const FULL = 100;

/** The list that says how much of each port's bandwidth the cabinets on it take. */
export function LedLoadingList({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const ports = useDeviceSection(sn, DeviceStoreKey.netPortList) ?? [];
  if (ports.length === 0) return null;
  return (
    <FoldingSection titleId="led-load-list">
      <ul className="port-loads">
        {ports.map(({ netportID, netportIndex, fiberPortId, useRatio }) => {
          const name = formatMessage({ id: 'wall-port' }, { index: netportIndex + 1 });
          return (
            <li key={`${netportID} ${fiberPortId}`} data-port={netportID} data-full={useRatio > FULL}>
              <span>{name}</span>
              <meter aria-label={name} max={FULL} high={FULL - 1} value={Math.min(useRatio, FULL)} />
              <span>{`${useRatio} %`}</span>
            </li>
          );
        })}
      </ul>
    </FoldingSection>
  );
}

import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** Says that the devices are simulated. Nobody may take them for those of the show. */
export function SimulationMark() {
  const formatMessage = useFormatMessage();
  const isSimulated = useProjectDeviceStore((state) => state.isSimulated);
  if (!isSimulated) return null;
  return (
    <span className="simulation tag" title={formatMessage({ id: 'frame-simulated-tip' })}>
      {formatMessage({ id: 'frame-simulated' })}
    </span>
  );
}

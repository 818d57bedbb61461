import { StateMark } from '../../../../kit/controls/smallControls';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { CONDITION_TONES } from './deviceCondition';
import './condition.css';
import { useDeviceActivity } from './useDeviceCondition';

/** What a device is doing, with a bar for work whose progress is known. */
export function DeviceActivity({ sn }: { sn: string }) {
  const { condition, textId, percent } = useDeviceActivity(sn);
  const text = useFormatMessage()({ id: textId });
  return (
    <span className="device-activity" data-condition={condition}>
      <StateMark tone={CONDITION_TONES[condition]} title={text}>
        {text}
      </StateMark>
      {percent !== undefined && (
        <>
          <progress aria-label={text} value={percent} max={100} />
          <span className="percent">{percent} %</span>
        </>
      )}
    </span>
  );
}

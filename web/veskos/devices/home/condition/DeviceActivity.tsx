import { StateMark } from '../../../../kit/controls/smallControls';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import './condition.css';
import { useConditionTone } from './deviceSign';
import { useDeviceActivity } from './useDeviceCondition';

/** The text for what a device is doing, with a bar for work whose progress is known. */
export function DeviceActivity({ sn }: { sn: string }) {
  const { condition, textId, percent } = useDeviceActivity(sn);
  const text = useFormatMessage()({ id: textId });
  const tone = useConditionTone(sn, condition);
  return (
    <span className="device-activity" data-condition={condition}>
      <StateMark tone={tone} title={text}>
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

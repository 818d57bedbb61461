import { StateMark } from '../../../../kit/controls/smallControls';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { WallSchedule } from '../useWallSchedule';

/** The panel with the light sensors of a wall and what they read. */
export function LightProbePanel({ wall: { sensors, describeEmpty } }: { wall: WallSchedule }) {
  const formatMessage = useFormatMessage();
  return (
    <section className="plan-panel" aria-label={formatMessage({ id: 'plan-guang-tan-tou' })}>
      <h2>{formatMessage({ id: 'plan-guang-tan-tou' })}</h2>
      {sensors.length === 0 && <p className="quiet">{describeEmpty('plan-sensor-empty')}</p>}
      {sensors.map(({ sn, id, place, lux, isFailed }) => (
        <dl key={`${sn} ${id}`}>
          <dt>{formatMessage({ id: 'plan-guang-tan-tou-channel' })}</dt>
          <dd>{place}</dd>
          <dt>{formatMessage({ id: 'plan-guang-tan-tou-brightness' })}</dt>
          <dd data-field="lux">
            {isFailed ? (
              <StateMark tone="error" title={formatMessage({ id: 'plan-log-error-lightProbeInvalid' })}>
                —
              </StateMark>
            ) : (
              `${lux} lux`
            )}
          </dd>
        </dl>
      ))}
    </section>
  );
}

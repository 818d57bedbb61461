/*
 * Shows the name, serial number and firmware version of the desk as plain facts, and puts the
 * network form below them. Desk and obstacle are passed on unchanged, so the form alone decides
 * what an obstacle disables.
 */
import { useFormatMessage } from '../../messages/lookup';
import { BaseDescItem } from '../BaseDescItem';
import type { DeskTabProps } from '../deskTab';
import { DeskNetwork } from './DeskNetwork';
import '../deskSections.css';

/** The tab in which the small desk gets its name and its network settings. */
export function DeviceInfoTab(props: DeskTabProps) {
  const formatMessage = useFormatMessage();
  const { deviceName, sn, version } = props.desk;
  // With `as const` the ids keep their literal types, which formatMessage needs to accept them as
  // message ids.
  const facts = [
    ['device-info-base-name', deviceName],
    ['device-info-base-sn', sn],
    ['device-info-base-firmwareVersion', version],
  ] as const;
  return (
    <div className="desk-sections">
      <div className="facts">
        {facts.map(([id, value]) => (
          <BaseDescItem key={id} label={formatMessage({ id })} value={value} />
        ))}
      </div>
      <section>
        <h2>{formatMessage({ id: 'device-info-network-title' })}</h2>
        <DeskNetwork {...props} />
      </section>
    </div>
  );
}

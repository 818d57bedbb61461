import { Calendar, Checkbox } from 'antd';
import dayjs from 'dayjs';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelSection } from '../../../foundation/ui/PanelSection';
import { type CardChannelRef, isSameCardChannel, type PlanFilter } from './planEvents';

interface LeftCalendarProps {
  date: Date;
  onDateChange(date: Date): void;
  channels: readonly (CardChannelRef & { label: string })[];
  filter: PlanFilter;
  onFilterChange(filter: PlanFilter): void;
}

/** The small calendar beside the large one, with the choice of the plans that are shown there. */
export function LeftCalendar({ date, onDateChange, channels, filter, onFilterChange }: LeftCalendarProps) {
  const formatMessage = useFormatMessage();
  const { relay } = filter;
  const isShown = (channel: CardChannelRef) =>
    relay.indeterminate ? relay.channelKeys.some((key) => isSameCardChannel(key, channel)) : relay.checked;

  function toggle(channel: CardChannelRef): void {
    const channelKeys = channels.filter((one) => isShown(one) !== isSameCardChannel(one, channel));
    const checked = channelKeys.length === channels.length;
    const indeterminate = channelKeys.length > 0 && !checked;
    onFilterChange({ ...filter, relay: { checked, indeterminate, channelKeys: indeterminate ? channelKeys : [] } });
  }

  return (
    <PanelSection className="left-calendar" title={formatMessage({ id: 'left-calendar-title' })}>
      <Calendar
        fullscreen={false}
        value={dayjs(date.toISOString().slice(0, 10))}
        headerRender={() => null}
        onSelect={(day) => onDateChange(new Date(`${day.format('YYYY-MM-DD')}T00:00:00Z`))}
      />
      <div className="kinds">
        <Checkbox
          checked={filter.brightness}
          onChange={({ target }) => onFilterChange({ ...filter, brightness: target.checked })}
        >
          {formatMessage({ id: 'brightness' })}
        </Checkbox>
        <Checkbox
          checked={relay.checked}
          indeterminate={relay.indeterminate}
          onChange={({ target }) =>
            onFilterChange({ ...filter, relay: { checked: target.checked, indeterminate: false, channelKeys: [] } })
          }
        >
          {formatMessage({ id: 'relay' })}
        </Checkbox>
        <div className="channels">
          {channels.map((channel) => (
            <Checkbox
              key={`${channel.sn} ${channel.multiCardId}-${channel.index}`}
              checked={isShown(channel)}
              onChange={() => toggle(channel)}
            >
              {channel.label}
            </Checkbox>
          ))}
        </div>
      </div>
    </PanelSection>
  );
}

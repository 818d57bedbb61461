import type { MessageId } from '../messages/lookup';
import { useFormatMessage } from './PageLanguage';
import './settingNotes.css';

/** A heading, and under it what the settings are for. */
export function SettingNotes({ ids: [headingId, ...ids] }: { ids: readonly [MessageId, ...MessageId[]] }) {
  const formatMessage = useFormatMessage();
  return (
    <div className="setting-notes">
      <strong>{formatMessage({ id: headingId })}</strong>
      {ids.map((id) => (
        <p key={id}>{formatMessage({ id })}</p>
      ))}
    </div>
  );
}

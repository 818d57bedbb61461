import type { MessageId } from '../messages/lookup';
import { useFormatMessage } from './PageLanguage';
import './settingNotes.css';

interface SettingNotesProps {
  headingId?: MessageId;
  ids: readonly MessageId[];
}

/** The notes above the settings of a section, which explain their purpose. */
export function SettingNotes({ headingId, ids }: SettingNotesProps) {
  const formatMessage = useFormatMessage();
  return (
    <div className="setting-notes">
      {headingId && <strong>{formatMessage({ id: headingId })}</strong>}
      {ids.map((id) => (
        <p key={id}>{formatMessage({ id })}</p>
      ))}
    </div>
  );
}

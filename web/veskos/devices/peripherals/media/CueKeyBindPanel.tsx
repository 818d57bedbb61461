import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { tellUnder } from '../../../api/changes/tellRefusal';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { unbindAllCues } from './bindCue';
import { CueKeyPanel, type PresetKeys } from './CueKeyPanel';

/**
 * The panel that shows what lies on the preset keys of the desk, and frees all that have a programme of this server.
 */
export function CueKeyBindPanel({ serverId, keys }: { serverId: number; keys: PresetKeys }) {
  const formatMessage = useFormatMessage();
  const [isWaiting, setWaiting] = useState(false);
  const label = formatMessage({ id: 'media-cue-unbind-all' });

  async function unbindAll(): Promise<void> {
    setWaiting(true);
    const failure = await unbindAllCues(serverId);
    setWaiting(false);
    if (failure) tellUnder('media-cue-unbind-all')(failure);
  }

  return (
    <section className="cue-keys">
      <KitButton data-command="unbind-cues" loading={isWaiting} onClick={unbindAll}>
        {label}
      </KitButton>
      <CueKeyPanel keys={keys} />
    </section>
  );
}

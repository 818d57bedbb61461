import { Volume2, VolumeX } from 'lucide-react';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { getScreenPgmAudioLabel } from '../../../screens/settings/screenAudioOptions';
import type { ViewWindow } from '../scene/canvasScene';

/** Names what is heard on air, since the sound of a switcher is chosen in the preview. */
export function ProgrammeAudio({ audio }: { audio: NonNullable<ViewWindow['programmeAudio']> }) {
  const formatMessage = useFormatMessage();
  // A layer is named by its number, which may change, so the store is followed.
  const source = useEditorStore(() => getScreenPgmAudioLabel(audio, formatMessage));
  if (!source) return null;
  const Icon = audio.isMuted ? VolumeX : Volume2;
  return (
    <span className="programme-audio" title={formatMessage({ id: 'screen-audio-on-air' }, { source })}>
      <Icon size={12} aria-hidden />
      <span className="ellipsis">{source}</span>
    </span>
  );
}

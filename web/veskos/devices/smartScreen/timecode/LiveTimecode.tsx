import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { TimecodePlayState, TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import { OnOff } from '../../../foundation/enums/screen';
import { timecodeLiveState, timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PreviewTime } from './PreviewTime';

/** The running time as the console has it. Nothing else is drawn anew with it. */
export function LiveTimecode() {
  const formatMessage = useFormatMessage();
  const isLost = useAtomValue(serviceConnectionAtom).state === 'lost';
  const live = useAtomValue(timecodeLiveState);
  const { selectedSource, state, fps, isFrameDisplay } = useAtomValue(timecodeSettingsState);
  // It would seem to run on by itself.
  if (isLost) return <p className="preview-time no-signal">{formatMessage({ id: 'service-connection-lost' })}</p>;
  return (
    <PreviewTime
      {...live}
      fps={fps}
      noFps={isFrameDisplay === OnOff.off}
      stop={selectedSource === TimecodeSourceKind.GEN && state === TimecodePlayState.PAUSE}
    />
  );
}

import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { TimecodePlayState, TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import { OnOff } from '../../../foundation/enums/screen';
import { timecodeLiveState, timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PreviewTime } from './PreviewTime';

/** The running time as the console has it. It is a view of its own, so that nothing else is drawn anew with it. */
export function LiveTimecode() {
  const formatMessage = useFormatMessage();
  const isLost = useAtomValue(serviceConnectionAtom).state === 'lost';
  const live = useAtomValue(timecodeLiveState);
  const { selectedSource, state, fps, isFrameDisplay } = useAtomValue(timecodeSettingsState);
  // Without a connection no time is shown, because it would seem to run on.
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

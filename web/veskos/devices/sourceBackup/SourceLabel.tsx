import { StateMark, type Tone } from '../../../kit/controls/smallControls';
import { SignalState } from '../../foundation/enums/interface';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

function describeState(state: SignalState): {
  tone: Tone;
  textId: 'device-panel-title-name-hint-state-have-signal' | 'device-signal-overloaded' | 'device-io-nosignal';
} {
  const { haveSignal, haveSignalCopy, superLoad } = SignalState;
  if (state === haveSignal || state === haveSignalCopy) {
    return { tone: 'good', textId: 'device-panel-title-name-hint-state-have-signal' };
  }
  return state === superLoad
    ? { tone: 'attention', textId: 'device-signal-overloaded' }
    : { tone: 'quiet', textId: 'device-io-nosignal' };
}

interface SourceLabelProps {
  name: string;
  state: SignalState;
  /** Whether the source comes from another device. */
  isLinked: boolean;
}

/** A source in a backup pair, with its signal. */
export function SourceLabel({ name, state, isLinked }: SourceLabelProps) {
  const formatMessage = useFormatMessage();
  const { tone, textId } = describeState(state);
  return (
    <StateMark tone={tone} title={`${name} · ${formatMessage({ id: textId })}`}>
      {isLinked && (
        <abbr className="linked-source" title={formatMessage({ id: 'device.source.global' })}>
          G
        </abbr>
      )}
      {name}
    </StateMark>
  );
}

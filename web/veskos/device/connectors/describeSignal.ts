import type { Tone } from '../../../kit/controls/smallControls';
import { InterfaceCategory, SignalState } from '../../foundation/enums/interface';
import type { MessageId } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';

export interface SignalDescription {
  tone: Tone;
  textId: MessageId;
  /** The size and frame rate of a good signal, such as "1920×1080 · 60 Hz". Absent when they are not known. */
  timing?: string;
}

export function describeSignal({ state, actualThumbTiming, auxiliaryInfo }: InterfaceRecord): SignalDescription {
  switch (state) {
    case SignalState.haveSignal:
    case SignalState.haveSignalCopy:
    case SignalState.haveSignalBackup: {
      const { width, height, frame } = actualThumbTiming ?? {};
      const timing = width && height && frame ? `${width}×${height} · ${frame} Hz` : undefined;
      return { tone: 'good', textId: 'device-panel-title-name-hint-state-have-signal', timing };
    }
    case SignalState.astableSignal:
    case SignalState.astableSignalCopy:
    case SignalState.astableSignalBackup:
      return { tone: 'attention', textId: 'device-panel-title-name-hint-state-unstable' };
    case SignalState.superLoad:
    case SignalState.superLoadCopy:
    case SignalState.superLoadBackup:
      return { tone: 'attention', textId: 'device-signal-overloaded' };
    case SignalState.disabled:
      return { tone: 'quiet', textId: 'device-panel-title-name-hint-state-disabled' };
    default: {
      const isInput = auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Input;
      return { tone: 'quiet', textId: isInput ? 'device-io-nosignal' : 'monitor-no-link' };
    }
  }
}

/*
 * Turns the signal state of a connector into a tone and a message id for showing it. The state
 * alone decides both, except in the default case, where the direction of the connector picks the
 * text.
 */
import type { Tone } from '../../../kit/controls/smallControls';
import { SignalState } from '../../foundation/enums/interface';
import type { MessageId } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { formatTiming } from '../../foundation/utils/formatTiming';
import { isInputConnector } from './connectorDirection';

/**
 * Only a good signal carries a timing; the other results leave the field out.
 */
export interface SignalDescription {
  tone: Tone;
  textId: MessageId;
  /** The size and frame rate of a good signal, such as "1920 × 1080 · 60 Hz". Empty when they are not known. */
  timing?: string;
}

export function describeSignal(record: InterfaceRecord): SignalDescription {
  const { state, actualThumbTiming } = record;
  switch (state) {
    // The plain, copy and backup forms of a state share one result, so the text does not tell them
    // apart.
    case SignalState.haveSignal:
    case SignalState.haveSignalCopy:
    case SignalState.haveSignalBackup: {
      const timing = formatTiming(actualThumbTiming);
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
    // Takes every state not named above. Any connector that is not an input gets the text about a
    // missing link.
    default: {
      return { tone: 'quiet', textId: isInputConnector(record) ? 'device-io-nosignal' : 'monitor-no-link' };
    }
  }
}

import { buildUniformProtocolFrame, createFrameSequence } from '../../../common/frames/index';
import { GlobalInstances } from '../../foundation/instances/globalInstances';

/** The command bytes with which each kind of frame begins. */
export const MIDI_COMMAND_BYTES = {
  KNOB: [0, 20, 144, 0],
  PUSH_ROD: [1, 20, 144, 0],
  /** The frames of device pages other than those of the desk. */
  DEVICE: [18, 19, 144, 0],
} as const;

const HEADER = { seq: 0, sn: '', source: '' };

/**
 * Sends the movements of knobs and faders on the screen to the service: each is one frame on the page's own socket, and
 * nothing waits for an answer. The frames of each caller are counted by themselves.
 */
export function wsPresenter() {
  const nextSequence = createFrameSequence();
  return {
    onMIDIUpdate(movement: object, command: readonly number[]): void {
      const frame = buildUniformProtocolFrame({ ...movement }, command, HEADER, nextSequence());
      if (frame) GlobalInstances.getInstance().getWsWorker().sendFrame(frame);
    },
  };
}

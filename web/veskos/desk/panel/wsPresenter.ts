import { buildUniformProtocolFrame, createFrameSequence } from '../../../common/frames/index';
import { GlobalInstances } from '../../foundation/instances/globalInstances';

/** What a frame of the desk is about, as its four command bytes. */
export const MIDI_COMMAND_BYTES = {
  KNOB: [0, 20, 144, 0],
  PUSH_ROD: [1, 20, 144, 0],
  /** For device pages other than those of the desk. */
  DEVICE: [18, 19, 144, 0],
} as const;

const HEADER = { seq: 0, sn: '', source: '' };

/**
 * The way of knobs and faders on the screen to the service: each movement is one frame on the page's own socket, and
 * nothing waits for an answer. Whoever calls this gets frames that are counted by themselves.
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

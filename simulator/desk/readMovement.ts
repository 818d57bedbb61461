import * as v from 'valibot';
import { parseUniformProtocol } from '../../web/common/frames/index';
import { ControlKind, KnobPushRodIndex } from '../../web/veskos/foundation/enums/desk';

const KNOB_COMMAND = 0x901400;
const FADER_COMMAND = 0x901401;

/** The number by which the frame of a fader means its upper end. */
const FADER_TRAVEL = 4096;

const index = v.enum(KnobPushRodIndex);
const knob = v.object({ index, adcValue: v.number(), direction: v.picklist([0, 1]), tick: v.number() });
const fader = v.object({ index, adcValue: v.pipe(v.number(), v.minValue(0), v.maxValue(FADER_TRAVEL)) });

export interface Movement {
  type: ControlKind.knob | ControlKind.pushRod;
  index: KnobPushRodIndex;
  value: number;
}

/**
 * Gives the movement of a knob or fader that a page has drawn, and nothing for a damaged frame or any other message.
 */
export function readMovement(message: Uint8Array): Movement | undefined {
  const { commandCode, jsonData } = readBody(message) ?? {};
  if (commandCode === KNOB_COMMAND) {
    const { success, output } = v.safeParse(knob, jsonData);
    if (!success) return undefined;
    const value = output.direction ? output.tick : -output.tick;
    return { type: ControlKind.knob, index: output.index, value };
  }
  const { success, output } = v.safeParse(fader, jsonData);
  if (commandCode !== FADER_COMMAND || !success) return undefined;
  return { type: ControlKind.pushRod, index: output.index, value: Math.round((output.adcValue * 100) / FADER_TRAVEL) };
}

function readBody(message: Uint8Array) {
  try {
    return parseUniformProtocol(message, { logJSONParseErrors: false }).tlv2;
  } catch {
    return undefined;
  }
}

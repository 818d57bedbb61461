/*
 * Builds the lights that a desk starts with, by turning a table of kinds into one record per
 * index. `DESK_INCIDENTS` calls it again when the console model changes, and filters out the kinds
 * that are missing.
 */
import { LightType } from '../../../web/veskos/foundation/enums/consoleSettings';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LightRecord } from '../../../web/veskos/foundation/types/consoleSettings';

/**
 * Records of one colour share this object, so give a light a new object to recolour it.
 */
const WHITE = { R: 255, G: 255, B: 255 };
const BLUE = { R: 0, G: 0, B: 255 };

/** The lights by kind. The faders count from 1, because lever 0 is the T-bar. */
const LIGHT_KINDS: [LightType, indexes: number[], brightness: number, color: LightRecord['color']][] = [
  [LightType.gooseneck, [0], 40, WHITE],
  [LightType.atmosphere, [0], 50, BLUE],
  [LightType.logo, [0], 100, WHITE],
  [LightType.screen, [0, 1, 2], 70, WHITE],
  [LightType.midiknob, [0, 1, 2, 3], 60, BLUE],
  [LightType.midibar, [1, 2, 3, 4, 5, 6, 7, 8], 60, BLUE],
  [LightType.power, [0], 100, WHITE],
];

/**
 * `position` counts from 0 within a kind, whatever the table lists. The first midibar light has
 * index 1 and position 0.
 */
export const createDefaultLights = (): LightRecord[] =>
  LIGHT_KINDS.flatMap(([lightType, indexes, brightness, color]) =>
    indexes.map((index, position) => ({ lightType, mode: 0, index, onOff: OnOff.on, position, brightness, color })),
  );

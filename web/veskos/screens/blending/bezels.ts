import type { SwitchedSize } from '../../foundation/types/screen';
import type { Outputs } from '../mosaic/changeOutputs';
import { readOutputGrid, withOverlap } from './outputGrid';

/** The most pixels that the frames of two neighbouring panels hide. */
export const MAX_BEZEL_PX = 1000;

/** Gives by how much the devices have to spread the outputs. Gives nothing for outputs that form no regular grid. */
export function handleSettingEdge(outputs: Outputs, { enable, width, height }: SwitchedSize): SwitchedSize | undefined {
  return readOutputGrid(outputs) && { enable, width: Math.round(width), height: Math.round(height) };
}

/** Gives the outputs where the devices will put them. */
export const withBezels = (outputs: Outputs, { enable, width, height }: SwitchedSize): Outputs =>
  enable ? withOverlap(withOverlap(outputs, 'x', -Math.round(width)), 'y', -Math.round(height)) : outputs;

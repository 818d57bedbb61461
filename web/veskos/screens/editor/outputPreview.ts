import { ownedBy } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';
import type { OutputChange } from '../mosaic/changeOutputs';

/**
 * What a form would do with the outputs of a screen if it were applied. The screen's view draws it, and no device knows
 * of it.
 */
export const outputPreviewAtom = ownedBy(
  'project',
  createAtom<{ guid: string; change: OutputChange } | undefined>('output-preview', undefined),
);

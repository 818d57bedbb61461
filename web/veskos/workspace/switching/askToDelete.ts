import { ownedBy } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';
import type { LayerRef } from '../../layers/actions/layerRefs';
import type { PresetOnKey } from '../../worker/commands/PresetCommand';

/** All the presets, screens or layers on air that one key of the desk would delete. */
export interface DeleteQuestion {
  presets?: readonly PresetOnKey[];
  screenGuids?: readonly string[];
  /** All layers that a screen has on air. A preview is cleared without a question, since that can be undone. */
  layers?: readonly LayerRef[];
  askedAtMs: number;
  /** Deletes them, as far as they are still there and the same. */
  remove(): unknown;
}

/**
 * The question that the page asks before a key of the desk deletes everything, as a hand may have held DEL for too long.
 * Without an answer nothing is deleted. A further question takes its place.
 */
export const deleteQuestionAtom = ownedBy(
  'project',
  createAtom<DeleteQuestion | undefined>('delete-question', undefined),
);

export const askToDelete = (question: Omit<DeleteQuestion, 'askedAtMs'>) =>
  deleteQuestionAtom.set({ ...question, askedAtMs: performance.now() });

export const withdrawDeleteQuestion = () => deleteQuestionAtom.set(undefined);

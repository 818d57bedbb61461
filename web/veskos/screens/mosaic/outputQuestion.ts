import { atEnd } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';

export interface OutputQuestion {
  kind: 'inUse' | 'loss' | 'screenType' | 'blending';
  text: string;
}

/** What the operator is being asked about a change of outputs. */
export const outputQuestionAtom = createAtom<(OutputQuestion & { answer(isAgreed: boolean): void }) | undefined>(
  'output-question',
  undefined,
);

// What is asked about the screens of a project must not be answered for the next one.
atEnd('device', () => outputQuestionAtom.get()?.answer(false));

export function askAboutOutputs(question: OutputQuestion): Promise<boolean> {
  outputQuestionAtom.get()?.answer(false);
  return new Promise((resolve) => {
    const answer = (isAgreed: boolean) => {
      outputQuestionAtom.set(undefined);
      resolve(isAgreed);
    };
    outputQuestionAtom.set({ ...question, answer });
  });
}

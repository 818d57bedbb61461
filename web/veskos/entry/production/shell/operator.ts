import { createAtom } from '../../../foundation/stores/atom';

/** Who works at which station. */
export interface FactoryLogin {
  employeeId: string;
  location: string;
  line: string;
  process: string;
  station: string;
}

/** The operator who has signed in, until the page closes: a shift ends with it. */
export const operatorAtom = createAtom<FactoryLogin | undefined>('production-operator', undefined);

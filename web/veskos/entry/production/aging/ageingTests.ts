import { productionTest } from '../runner/productionTest';
import { AgeingView } from './AgeingView';
import { type AgeingRound, runAgeingRounds } from './ageingRounds';
import { AGEING_SET_UP } from './setUpAgeing';

const AGEING_RUN = {
  stepIds: ['production-aging-run-step1', 'production-aging-run-step2'],
  startId: 'production-aging-test-start',
  passId: 'production-burn-in-complete-click-start',
  failId: 'production-log62',
  stopId: 'production-log62',
  lostId: 'production-log33',
  runningId: 'production-burn-in-testing-wait',
  judge: 'test',
  confirmsStop: true,
  Live: AgeingView,
} as const;

/** Ageing a device: its set-up first, then one round or as many as the operator wants. */
export const AGEING_TESTS = [
  AGEING_SET_UP,
  productionTest<AgeingRound>({
    ...AGEING_RUN,
    key: 'agingOnce',
    titleId: 'production-burn-in-single-test',
    run: (run) => runAgeingRounds(run, 1),
  }),
  productionTest<AgeingRound>({
    ...AGEING_RUN,
    key: 'agingLoop',
    titleId: 'production-burn-in-cycle-test',
    run: (run) => runAgeingRounds(run),
  }),
] as const;

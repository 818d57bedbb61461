import { runPlans } from './model/led/runPlans';
import { Refusal } from './model/Refusal';
import type { SimulatedService } from './SimulatedService';

const CHECK_MS = 1000;

/** Lets the devices carry out their plans, each by its own clock. Gives the function that ends this. */
export function followPlans(service: SimulatedService): () => void {
  const runAll = () => {
    for (const [sn, { planList, planRuns }] of Object.entries(service.state.devices)) {
      if (planList.length === 0 && Object.keys(planRuns).length === 0) continue;
      try {
        service.happen((step) => runPlans(step, sn));
      } catch (error) {
        // Another device of the wall is busy or away. The next check tries again.
        if (!(error instanceof Refusal)) throw error;
      }
    }
  };
  // A plan whose time has come before the start has set its brightness by then, and takes no later change back.
  runAll();
  const timer = setInterval(runAll, CHECK_MS).unref();
  return () => clearInterval(timer);
}

import { expect } from 'vitest';
import type { Simulator } from '../../simulator/startSimulator';

/** Connects the simulated desk. It says so again and again, since nobody hears it before the console listens. */
export const connectDesk = (desk: Simulator['desk']) =>
  expect
    .poll(
      () => {
        if (desk.read().snapshotCount === 0) desk.connect();
        return desk.readLitKeys('screens');
      },
      { interval: 1000 },
    )
    .toHaveProperty('Main');

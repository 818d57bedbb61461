/*
 * Checks with four settings which gammas are divided by their scale and which stay as given.
 */
import { expect, it } from 'vitest';
import { normalizeGamma } from './normalizeGamma';

it.each([
  [{ gamma: 22, gammaScale: 10 }, 2.2],
  [{ gamma: 280 }, 2.8],
  [{ gamma: 2.2 }, 2.2],
  [{ gamma: 22, gammaScale: 0 }, 22],
])('reads %j as a gamma of %d', (settings, gamma) => {
  expect(normalizeGamma(settings)?.gamma).toBe(gamma);
});

export const DEFAULT_GAMMA_SCALE = 100;

/** The smallest gamma that is still multiplied by its scale. A smaller one has been divided already. */
const SMALLEST_SCALED_GAMMA = 20;

/** Gives the gamma as the operator reads it. Some devices send it multiplied by a scale. */
export function normalizeGamma<Settings extends { gamma: number; gammaScale?: number }>(
  settings: Settings | undefined,
): (Settings & { gammaScale: number }) | undefined {
  if (!settings) return undefined;
  const { gamma, gammaScale = DEFAULT_GAMMA_SCALE } = settings;
  return { ...settings, gammaScale, gamma: gamma < SMALLEST_SCALED_GAMMA ? gamma : gamma / (gammaScale || 1) };
}

/** Gives the gamma as devices store it, which is the opposite of `normalizeGamma`. */
export function scaleGamma<Settings extends { gamma: number; gammaScale?: number }>(settings: Settings): Settings {
  const { gamma, gammaScale = DEFAULT_GAMMA_SCALE } = settings;
  return gamma < SMALLEST_SCALED_GAMMA ? { ...settings, gamma: Math.round(gamma * (gammaScale || 1)) } : settings;
}

/** One function that ends all of these, the last one first. */
export const stopAll =
  (...stops: (() => unknown)[]) =>
  (): void => {
    for (const stop of stops.toReversed()) stop();
  };

/** Joins several functions that end something into one. The last of them is called first. */
export const stopAll =
  (...stops: (() => unknown)[]) =>
  (): void => {
    for (const stop of stops.toReversed()) stop();
  };

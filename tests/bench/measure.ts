export const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

export async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/**
 * Prints one figure: the median of our milliseconds as a multiple of a bare baseline's. The two take turns, so that
 * whatever else the machine does meets both, and the first turn of each is a warm-up.
 */
export async function compare(
  figure: string,
  rounds: number,
  ours: () => Promise<number>,
  bare: () => Promise<number>,
) {
  const [ourTimes, bareTimes]: [number[], number[]] = [[], []];
  for (let round = 0; round <= rounds; round++) {
    ourTimes.push(await ours());
    bareTimes.push(await bare());
  }
  const [ourMs, bareMs] = [median(ourTimes.slice(1)), median(bareTimes.slice(1))];
  console.log(`${figure}: ${(ourMs / bareMs).toFixed(2)} x (${ourMs.toFixed(2)} ms against ${bareMs.toFixed(2)} ms)`);
}

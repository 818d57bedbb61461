/** A list of chosen things after one more click on an entry: without it if it was in, and else with it at the end. */
export const toggleEntry = <Entry>(chosen: readonly Entry[], entry: Entry): Entry[] =>
  chosen.includes(entry) ? chosen.filter((other) => other !== entry) : [...chosen, entry];

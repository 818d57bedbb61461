/**
 * Makes a function that tells receivers what is newest, each of them one thing at a time. Whatever is to be told meanwhile
 * is told once more afterwards, so that nothing older comes last. It ends when the receiver knows the newest.
 *
 * `tell` asks by the given test whether it still tells the newest.
 */
export function tellNewest(
  tell: (receiver: string, isNewest: () => boolean) => Promise<unknown>,
): (receiver: string) => Promise<void> {
  const underWay = new Map<string, { isOutdated: boolean; end: Promise<void> }>();

  async function run(receiver: string, state: { isOutdated: boolean }): Promise<void> {
    try {
      while (state.isOutdated) {
        state.isOutdated = false;
        await tell(receiver, () => !state.isOutdated);
      }
    } finally {
      underWay.delete(receiver);
    }
  }

  return (receiver) => {
    const known = underWay.get(receiver);
    if (known) {
      known.isOutdated = true;
      return known.end;
    }
    const state = { isOutdated: true, end: Promise.resolve() };
    underWay.set(receiver, state);
    state.end = run(receiver, state);
    return state.end;
  };
}

/**
 * Makes a function that does pieces of work one after the other, in the order in which they are asked for. A failure
 * reaches whoever asked for that piece, and stops none of the others.
 */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last.then(work);
    last = result.catch(() => undefined);
    return result;
  };
}

/**
 * Makes a function that does pieces of work one after the other, in the order in which they are asked for. A failure
 * reaches whoever asked for that piece, and stops none of the others. What still waits when its owner has ended, by the
 * test that `rememberOwner` gives, is not done any more, and has `ended` as its result. Work that reads first gets the same
 * test, to ask it again before it sends.
 */
export function createQueue<Ended = never>(rememberOwner = () => () => true, ended?: Ended) {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(work: (isSameOwner: () => boolean) => Promise<Result>): Promise<Result | Ended> => {
    const isSameOwner = rememberOwner();
    const result = last.then((): Promise<Result | Ended> | Ended =>
      isSameOwner() ? work(isSameOwner) : (ended as Ended),
    );
    last = result.catch(() => undefined);
    return result;
  };
}

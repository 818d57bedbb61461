/**
 * Tells answers that still count from those that came too late. `begin` is called before asking, and `remember` where
 * nothing new begins. Both give the test whether nothing has begun since, while what `rememberOwner` looks at, such as
 * the chosen desk, is still the same.
 */
export function newestOnly(rememberOwner = () => () => true) {
  let newest = 0;
  function remember(): () => boolean {
    const [own, isSameOwner] = [newest, rememberOwner()];
    return () => own === newest && isSameOwner();
  }
  function begin(): () => boolean {
    newest++;
    return remember();
  }
  return { begin, remember };
}

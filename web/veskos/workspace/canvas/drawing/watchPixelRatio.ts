/**
 * Calls back when the pixels of the display have another size, as when the window goes to another display. Gives the
 * function that ends it.
 */
export function watchPixelRatio(onChange: () => void): () => void {
  const ending = new AbortController();
  function watch(): void {
    const options = { signal: ending.signal, once: true };
    matchMedia(`(resolution: ${devicePixelRatio}dppx)`).addEventListener('change', onRatio, options);
  }
  function onRatio(): void {
    watch();
    onChange();
  }
  watch();
  return () => ending.abort();
}

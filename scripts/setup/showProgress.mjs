// Nobody reads on when the terminal is lost. That does not end the step.
process.stdout.on('error', () => {});

/**
 * Says how far a long step is, so that a wait does not look like a standstill. A terminal has one line that changes; a
 * log gets a new line now and then. Gives the function that ends it.
 */
export function showProgress(step, readNews) {
  const { isTTY } = process.stdout;
  const startMs = performance.now();
  process.stdout.write(isTTY ? `${step}...` : `${step}...\n`);

  const timer = setInterval(
    () => {
      const text = `${step}: ${readNews()} after ${Math.round((performance.now() - startMs) / 1000)} s`;
      process.stdout.write(isTTY ? `\r\x1b[K${text}` : `${text}\n`);
    },
    isTTY ? 500 : 5000,
  );
  return () => {
    clearInterval(timer);
    if (isTTY) process.stdout.write('\n');
  };
}

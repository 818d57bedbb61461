const DEFAULT_TIME_LIMIT_MS = 600_000;

/** Runs a script in the page. Its element stays there, whether the script has run or not. */
export function loadScript(url: string, timeLimitMs = DEFAULT_TIME_LIMIT_MS): Promise<void> {
  let timer: ReturnType<typeof setTimeout>;
  return new Promise<void>((resolve, reject) => {
    timer = setTimeout(() => reject(new Error('Time out')), timeLimitMs);
    const script = Object.assign(document.createElement('script'), { type: 'text/javascript', src: url });
    script.addEventListener('load', () => resolve(), { once: true });
    script.addEventListener('error', () => reject(new Error(`The script ${url} could not be loaded.`)), { once: true });
    document.body.append(script);
  }).finally(() => clearTimeout(timer));
}

// Prepares the test files that draw views, which are those with a document.
import { afterAll } from 'vitest';

/** Has the searches of a test wait for a view. Only what hangs should meet the limit: on a busy machine a view takes long. */
export async function waitForViews(): Promise<void> {
  const { configure } = await import('@testing-library/react');
  configure({ asyncUtilTimeout: 15_000 });
}

if (typeof document !== 'undefined') {
  await waitForViews();
  const { cleanup } = await import('@testing-library/react');
  // React would otherwise go on drawing the views of the file when its document has gone.
  afterAll(cleanup);
}

// Prepares the test files that draw views, which are those with a document.
import { afterAll } from 'vitest';

if (typeof document !== 'undefined') {
  const { cleanup, configure } = await import('@testing-library/react');
  // Only what hangs should meet this limit: on a busy machine a view takes long.
  configure({ asyncUtilTimeout: 15_000 });
  // React would otherwise go on drawing the views of the file when its document has gone.
  afterAll(cleanup);
}

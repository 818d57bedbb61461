import { afterAll } from 'vitest';

// The views of a test file are taken down with it. React would otherwise go on drawing them when the document has gone.
afterAll(async () => {
  if (typeof document === 'undefined') return;
  const { cleanup } = await import('@testing-library/react');
  cleanup();
});

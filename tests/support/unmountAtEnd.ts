import { afterAll } from 'vitest';

// Takes the views of a test file down at its end. React would otherwise go on drawing them when the document has gone.
afterAll(async () => {
  if (typeof document === 'undefined') return;
  const { cleanup } = await import('@testing-library/react');
  cleanup();
});

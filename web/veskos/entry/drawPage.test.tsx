// @vitest-environment happy-dom
import { screen, waitFor } from '@testing-library/react';
import { Link, useLocation } from 'react-router';
import { expect, test } from 'vitest';
import { drawPage } from './drawPage';

function Frame() {
  const { pathname } = useLocation();
  return (
    <>
      <h1>{pathname}</h1>
      <Link to="/editor">Operate</Link>
    </>
  );
}

test('a chosen page is there before anything else that waits has its turn', async () => {
  document.body.innerHTML = '<div id="root"></div>';
  drawPage(<Frame />);
  const link = await waitFor(() => screen.getByText('Operate'));
  link.click();
  for (let step = 0; step < 10; step++) await Promise.resolve();
  expect(screen.getByRole('heading').textContent).toBe('/editor');
});

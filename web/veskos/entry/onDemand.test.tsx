// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { dialogOnDemand } from './onDemand';

test('a dialog whose code does not come leaves the page alone, and opens at the second attempt', async () => {
  const load = vi
    .fn(async () => ({ name }: { name: string }) => <p>Rename {name}</p>)
    .mockRejectedValueOnce(new Error('no answer'));
  const Dialog = dialogOnDemand(load);
  render(
    <>
      <h1>Devices</h1>
      <Dialog name="Foyer" />
    </>,
  );

  fireEvent.click(await screen.findByRole('button'));
  await screen.findByText('Rename Foyer');
  expect(screen.queryByText('Devices')).not.toBeNull();
  expect(screen.queryByRole('button')).toBeNull();
});

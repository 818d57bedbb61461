// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { EffectFields } from './EffectFields';

vi.mock('../../scenes/switching/switchTargets', async (load) => ({
  ...(await load<typeof import('../../scenes/switching/switchTargets')>()),
  getSwitchTargets: () => [{ guid: 'wall', sn: 'SPLICER', deviceList: [] }],
}));
vi.mock('../../scenes/switching/offeredItems', () => ({ isOffered: () => false }));

test('the time of a take can be set where its effect cannot be chosen', () => {
  onTestFinished(cleanup);
  render(<EffectFields />);
  expect(screen.getByRole('combobox')).toHaveProperty('disabled', true);
  expect(screen.getByRole('spinbutton')).toHaveProperty('disabled', false);
});

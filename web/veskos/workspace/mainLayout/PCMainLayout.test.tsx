// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { cutCapacityDialogAtom } from '../../layers/attributes/cutFill';
import { PCMainLayout } from './PCMainLayout';

const broken = vi.hoisted(() => () => {
  throw new Error('a record of an unknown form');
});

vi.mock('../screenList/ScreenChooser', () => ({ ScreenChooser: broken }));
vi.mock('../../scenes/panel/PresetListPanel', () => ({ PresetListPanel: broken }));
vi.mock('../../scenes/panel/PresetDialogs', () => ({ PresetDialogs: broken }));
vi.mock('../toolbar/LayerToolbar', () => ({ LayerToolbar: broken }));
vi.mock('../canvas/LayerCanvas', () => ({ LayerCanvas: broken }));
vi.mock('../attributes/LayerAttributePanel', () => ({ LayerAttributePanel: broken }));
vi.mock('../sources/SourceLibrary', () => ({ SourceLibrary: broken }));
vi.mock('../switching/SwitchStatus', () => ({ SwitchStatus: broken }));
vi.mock('../switching/EffectFields', () => ({ EffectFields: broken }));
vi.mock('../switching/TBar', () => ({ TBar: broken }));

test('CUT, BLACK and FREEZE stay when every other view of the page fails', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(cleanup);
  render(<PCMainLayout />);
  const keys = screen.getAllByRole('button').flatMap(({ dataset }) => dataset.key ?? []);
  expect(keys).toEqual(expect.arrayContaining(['freeze', 'black', 'cut']));
});

test('why cut and fill was refused is told without its settings in sight, and not again on a later visit', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(cleanup);
  const { unmount } = render(<PCMainLayout />);
  expect(screen.queryByRole('dialog')).toBeNull();
  act(() => cutCapacityDialogAtom.set(true));
  expect(screen.queryByRole('dialog')).not.toBeNull();
  unmount();
  render(<PCMainLayout />);
  expect(screen.queryByRole('dialog')).toBeNull();
});

// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { LayerSourceType } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { KeyColourPicker } from './KeyColourPicker';

test('a refused pick goes on until a colour is taken', async () => {
  setPageLanguage(LocaleId.enUS);
  const size = { width: 1920, height: 1080 };
  const picture = {
    ...{ sn: 'A', source: { sourceId: 1, sourceType: LayerSourceType.input } },
    ...{ whole: size, area: { x: 0, y: 0, ...size } },
  };
  const onPick = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  const onEnd = vi.fn();
  render(<KeyColourPicker {...{ picture, onPick, onEnd }} isKeyed onBegin={vi.fn()} onCancel={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(screen.getByRole('button', { name: 'Pick' }));
  const [view = expect.unreachable()] = screen.getAllByRole('button');
  await act(async () => fireEvent.click(view));
  expect([screen.queryByRole('button', { name: 'Cancel' }) !== null, onEnd.mock.calls.length]).toEqual([true, 0]);
  fireEvent.click(view);
  await screen.findByRole('button', { name: 'Pick' });
  expect(onEnd).toHaveBeenCalledOnce();
});

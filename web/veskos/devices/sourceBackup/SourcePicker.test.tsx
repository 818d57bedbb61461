// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { SourcePicker } from './SourcePicker';

test('a source that was chosen in vain is not shown, also where there was none before', async () => {
  const choice = { key: 'input-1', source: { id: 1, name: 'HDMI 1' }, isLinked: true, isTaken: false, crops: [] };
  const onChoose = vi.fn();
  const props = { label: 'Backup', current: undefined, listChoices: () => [choice], onChoose, obstacle: undefined };
  render(<SourcePicker {...(props as unknown as Parameters<typeof SourcePicker>[0])} />, {
    wrapper: PageLanguageProvider,
  });
  const field = screen.getByRole('combobox');
  const readShown = () => field.closest('.ant-select')?.textContent;
  expect(readShown()).toBe('Backup');
  fireEvent.mouseDown(field);
  fireEvent.click(await screen.findByText('HDMI 1'));
  expect(onChoose).toHaveBeenCalledExactlyOnceWith(choice);
  fireEvent.mouseDown(field);
  expect(readShown()).toBe('Backup');
});

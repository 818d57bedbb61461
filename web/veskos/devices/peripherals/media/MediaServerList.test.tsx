// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ServiceReply } from '../../../api/client/serviceReply';
import { deleteMediaMediaDelete } from '../../../api/endpoints/videoStation';
import { setMedia } from '../../../desk/media/mediaLists';
import { LocaleId } from '../../../foundation/messages/localeId';
import { selectedMediaAtom } from '../../../foundation/stores/deskAtoms';
import type { MediaServerDetail } from '../../../foundation/types/peripherals';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { MediaServerList } from './MediaServerList';

vi.mock('../../../api/endpoints/videoStation');
vi.mock('../../../foundation/logging/logger');

afterEach(cleanup);

test.each([0, 1])(
  'a server that is selected while another is being deleted stays selected after code %i',
  async (code) => {
    await setPageLanguage(LocaleId.enUS);
    const [first, second] = [1, 2].map((serverId) => ({ serverId, name: `Server ${serverId}` }) as MediaServerDetail);
    setMedia([first, second] as MediaServerDetail[]);
    selectedMediaAtom.set(first);
    let answer = (_: ServiceReply<never>) => {};
    vi.mocked(deleteMediaMediaDelete).mockReturnValue(
      new Promise((resolve) => {
        answer = resolve as typeof answer;
      }),
    );
    render(<MediaServerList isRead onRetry={() => {}} onSelect={() => {}} />, { wrapper: PageLanguageProvider });
    fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
    fireEvent.click(screen.getByRole('button', { name: 'Yes' }));
    await act(async () => selectedMediaAtom.set(second));
    await act(async () => answer({ code, message: '', data: '' } as never));
    expect(deleteMediaMediaDelete).toHaveBeenCalledWith([1]);
    expect(selectedMediaAtom.get()).toBe(second);
  },
);

test('a search without a hit says so, and not that there are no servers', async () => {
  await setPageLanguage(LocaleId.enUS);
  setMedia([]);
  render(<MediaServerList isRead onRetry={() => {}} onSelect={() => {}} />, { wrapper: PageLanguageProvider });
  expect(screen.getByText('No devices')).toBeDefined();
  act(() => setMedia([{ serverId: 1, name: 'Server 1' } as MediaServerDetail]));
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'other' } });
  expect(await screen.findByText('No results')).toBeDefined();
  expect(screen.queryByText('No devices')).toBeNull();
});

// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { beforeAll, expect, test } from 'vitest';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { useBoxMaintain } from './boxMaintainPresenter';
import { CabinetUpdateGuard } from './CabinetUpdateGuard';

beforeAll(() => setPageLanguage(LocaleId.enUS));

test('the page is left during an update only after a question', async () => {
  const router = createMemoryRouter(
    [
      { path: '/maintain', element: <CabinetUpdateGuard /> },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: ['/maintain'] },
  );
  render(
    <PageLanguageProvider>
      <RouterProvider router={router} />
    </PageLanguageProvider>,
  );
  const path = () => router.state.location.pathname;
  const answer = (name: string) => act(async () => void fireEvent.click(await screen.findByRole('button', { name })));

  useBoxMaintain.setState({ statuses: { a: UpgradeState.finish, b: UpgradeState.progressing } });
  await act(() => router.navigate('/home'));
  expect(path()).toBe('/maintain');
  await answer('No');
  expect(path()).toBe('/maintain');
  await act(() => router.navigate('/home'));
  await answer('Yes');
  expect(path()).toBe('/home');

  await act(() => router.navigate('/maintain'));
  useBoxMaintain.setState({ statuses: { b: UpgradeState.finish } });
  await act(() => router.navigate('/home'));
  expect(path()).toBe('/home');
});

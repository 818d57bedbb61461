// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { beforeAll, expect, test } from 'vitest';
import { leaveWindow } from '../instances/leaveWindow';
import { LocaleId } from '../messages/localeId';
import { UnsavedEditNote, useDiscardGuard } from './DiscardGuard';
import { PageLanguageProvider, setPageLanguage } from './PageLanguage';

beforeAll(() => setPageLanguage(LocaleId.enUS));

/** A page with an unsaved text on its first tab. */
function Page() {
  const [isEdited, setEdited] = useState(false);
  const [tab, setTab] = useState('first');
  const guard = useDiscardGuard({
    isEdited,
    onDiscard: () => setEdited(false),
    onKeep: () => setTab('first'),
  });
  return (
    <>
      <output>{`${tab}, ${isEdited ? 'edited' : 'clean'}`}</output>
      <button type="button" onClick={() => setEdited(true)}>
        edit
      </button>
      <button type="button" onClick={() => guard.leave(() => setTab('second'))}>
        second
      </button>
      {guard.question}
    </>
  );
}

async function openPage() {
  const router = createMemoryRouter(
    [
      { path: '/page/*', element: <Page /> },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: ['/before', '/page'] },
  );
  render(
    <PageLanguageProvider>
      <RouterProvider router={router} />
      <UnsavedEditNote />
    </PageLanguageProvider>,
  );
  return {
    go: (target: string) => act(() => router.navigate(target, { replace: true })),
    goBack: () => act(() => router.navigate(-1)),
    click: (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name }))),
    path: () => router.state.location.pathname,
    state: () => screen.queryByRole('status')?.textContent,
    isNoted: () => screen.queryAllByText(/changes that are not saved/).length > 0,
    isAsking: () => screen.queryByText('Do you want to discard changes?') !== null,
  };
}

test('a page without changes can be left at once', async () => {
  const { go, click, path, state, isAsking } = await openPage();
  await click('second');
  expect([state(), isAsking()]).toEqual(['second, clean', false]);
  await go('/other');
  expect(path()).toBe('/other');
});

test('the window closes once the operator has given the changes up', async () => {
  const { click, isAsking } = await openPage();
  let closings = 0;
  const close = () => act(async () => leaveWindow(() => void closings++));
  await click('edit');
  await close();
  expect([closings, isAsking()]).toEqual([0, true]);
  await click('Yes');
  expect([closings, isAsking()]).toEqual([1, false]);
  cleanup();
  await close();
  expect(closings).toBe(2);
});

test('changes hold every step until the operator gives them up, and the newest step is the one that is taken', async () => {
  const { go, goBack, click, path, state, isAsking } = await openPage();
  await click('edit');
  await go('/page');
  expect(isAsking()).toBe(false);
  for (const leave of [() => go('/other'), goBack]) {
    await leave();
    expect([path(), isAsking()]).toEqual(['/page', true]);
    await click('No');
    expect([path(), state(), isAsking()]).toEqual(['/page', 'first, edited', false]);
  }

  await go('/other');
  await click('second');
  expect(state()).toBe('first, edited');
  await click('Yes');
  expect([path(), state(), isAsking()]).toEqual(['/page', 'second, clean', false]);

  await click('edit');
  await click('second');
  await goBack();
  await click('Yes');
  expect(path()).toBe('/before');
});

test('whatever takes the whole page away can tell of its changes, for as long as it has any', async () => {
  const { go, click, isNoted } = await openPage();
  expect(isNoted()).toBe(false);
  await click('edit');
  expect(isNoted()).toBe(true);
  await go('/other');
  await click('Yes');
  expect(isNoted()).toBe(false);
});

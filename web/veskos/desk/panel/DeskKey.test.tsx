// @vitest-environment happy-dom
import { act, render } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { KeyLight } from '../../foundation/enums/deskKeys';
import { LocaleId } from '../../foundation/messages/localeId';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { renewKeyPictures } from '../keys/keyPictures';
import { MINI_FN_AREA } from '../keys/layouts';
import { DeskKey } from './DeskKey';

// The expected names contain translated words such as "On" and "Free button", so the language must
// be set before each render.
beforeEach(() => showPageLanguage(LocaleId.enUS));

// The rows cover the order of a name: title, text, then the word for the light. The printed
// `buttonText` counts only when title and text are both empty, and without it the translated
// fallback is used.
test.for<[Partial<KeyButton>, name: string]>([
  [{}, 'FN 1'],
  [{ text: 'FRZ', state: KeyLight.active }, 'FRZ, On'],
  [{ text: 'FRZ', title: 'Hold' }, 'Hold, FRZ'],
  [{ text: 'Opening', state: KeyLight.programme }, 'Opening, PGM'],
  [{ buttonText: undefined }, 'Free button'],
])('a key with %o is called "%s"', ([change, name]) => {
  const button = { ...(MINI_FN_AREA.children[0] as KeyButton), ...change };
  const { container } = render(<DeskKey button={button} />, { wrapper: PageLanguageProvider });
  expect(container.querySelector('button')?.getAttribute('aria-label')).toBe(name);
});

test('a name of three lines stands whole above the light of its key', () => {
  // The words have 6, 3 and 7 letters. The longest allows a size of 83 / 7, about 11.86, at which
  // each word takes its own line. Three such lines are too high above a light, so the size falls
  // in steps of 0.5 to about 9.86. A dark key has no mark and keeps 11.86.
  const button = { ...(MINI_FN_AREA.children[0] as KeyButton), text: 'Slides and speaker' };
  const readSize = (state: KeyLight) => {
    const { container } = render(<DeskKey button={{ ...button, state }} />, { wrapper: PageLanguageProvider });
    const size = container.querySelector('button')?.style.getPropertyValue('--letters');
    // Takes the number just before the closing bracket of the `calc()` expression. If there is
    // none, the result is NaN and both comparisons fail.
    return Number(size?.match(/[\d.]+(?=\))/)?.[0]);
  };
  expect(3 * 1.2 * readSize(KeyLight.programme)).toBeLessThanOrEqual(36);
  expect(readSize(KeyLight.dark)).toBeGreaterThan(11);
});

// The path stays the same throughout, so only the part after the question mark can make the
// browser fetch again.
test('a key fetches its picture anew when another one may have got its path, also in another window', () => {
  const store = vi.spyOn(Storage.prototype, 'setItem');
  const button = { ...(MINI_FN_AREA.children[0] as KeyButton), styles: { backgroundImage: 'files/doors.png' } };
  const { container } = render(<DeskKey button={button} />, { wrapper: PageLanguageProvider });
  const readPicture = () => container.querySelector('button')?.style.backgroundImage;
  const old = readPicture();
  expect(old).toContain('/files/doors.png?');
  act(renewKeyPictures);
  const renewed = readPicture();
  expect(renewed).toContain('/files/doors.png?');
  expect(renewed).not.toBe(old);

  // The browser tells the other windows what one has stored.
  const [key] = store.mock.lastCall ?? expect.unreachable();
  // Browsers do not raise `storage` in the window that wrote the value, so the event is made by
  // hand. Its key comes from the recorded write, which spares the test from knowing it.
  act(() => window.dispatchEvent(new StorageEvent('storage', { key })));
  expect(readPicture()).not.toBe(renewed);
});

// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test } from 'vitest';
import { followKeyPresses } from './followKeyPresses';

/**
 * Holds `+key` for each press and `-key` for each release in one list, so the tests check order
 * and count together.
 */
let heard: string[] = [];
let stop = () => {};

beforeEach(() => {
  heard = [];
  document.body.innerHTML =
    '<main><button data-key="7"><i></i></button><button data-key="8"></button><button data-key="9" aria-disabled="true"></button></main>';
  // Some listeners sit on `window` and outlive the replaced markup, so each test's follower has to
  // be stopped before the next begins.
  stop = followKeyPresses(document.querySelector('main') as HTMLElement, {
    onDown: (key) => heard.push(`+${key}`),
    onUp: (key) => heard.push(`-${key}`),
  });
});
afterEach(() => stop());

const at = (selector: string) => document.querySelector(selector) as HTMLElement;
const point = (type: string, selector: string, pointerId: number, init: PointerEventInit = {}) =>
  at(selector).dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId, ...init }));
/**
 * Gives the result of `dispatchEvent`, which is false once a handler has called `preventDefault`.
 */
const type = (event: string, code: string, init: KeyboardEventInit = {}) =>
  at('[data-key="7"]').dispatchEvent(
    new KeyboardEvent(event, { bubbles: true, cancelable: true, code, key: code === 'Space' ? ' ' : code, ...init }),
  );

test('two fingers press and release their own keys, and one key only once', () => {
  point('pointerdown', 'i', 1);
  point('pointerdown', '[data-key="8"]', 2);
  // Key 7 is already held by pointer 1, so this adds a hold but no second `+7`. Pointer 1 lifting
  // then leaves pointer 3 on the key, and `-7` comes only when that lifts too.
  point('pointerdown', '[data-key="7"]', 3);
  point('pointerup', '[data-key="8"]', 2);
  point('pointerup', '[data-key="7"]', 1);
  point('pointerup', '[data-key="7"]', 3);
  expect(heard).toEqual(['+7', '+8', '-8', '-7']);
});

test.for<[string, () => unknown]>([
  ['the pointer leaves the key', () => point('pointerout', 'i', 1, { relatedTarget: document.body })],
  ['the browser takes the touch', () => point('pointercancel', 'i', 1)],
  ['the page closes', () => window.dispatchEvent(new Event('pagehide'))],
  ['the keys go dark', () => stop()],
])('a press ends when %s', ([, end]) => {
  point('pointerdown', 'i', 1);
  // The pointer is still on the same key.
  point('pointerout', 'i', 1, { relatedTarget: at('[data-key="7"]') });
  expect(heard).toEqual(['+7']);
  end();
  // The hold is already gone, so this late release must not add a second `-7`.
  point('pointerup', 'i', 1);
  expect(heard).toEqual(['+7', '-7']);
});

test('where the keys scroll, a finger presses one only as it lifts', () => {
  stop();
  const [onDown, onUp] = [(key: number) => heard.push(`+${key}`), (key: number) => heard.push(`-${key}`)];
  stop = followKeyPresses(at('main'), { onDown, onUp, areScrolled: true });
  const finger = { pointerType: 'touch' };
  point('pointerdown', 'i', 1, finger);
  // A cancelled touch stands for a scroll: no click follows it, so nothing is pressed.
  point('pointercancel', 'i', 1, finger);
  point('pointerdown', 'i', 2, finger);
  expect(heard).toEqual([]);
  point('pointerup', 'i', 2, finger);
  // The click alone gives both `+7` and `-7`. The mouse below still presses at pointerdown, since
  // only touches wait.
  point('click', 'i', 2, finger);
  point('pointerdown', '[data-key="8"]', 3, { pointerType: 'mouse' });
  expect(heard).toEqual(['+7', '-7', '+8']);
});

test('a key is held from the keyboard until it is let go or the focus leaves', () => {
  // False means the default was prevented; otherwise the browser would follow with a click.
  expect(type('keydown', 'Space')).toBe(false);
  type('keydown', 'Space', { repeat: true });
  type('keyup', 'Space');
  type('keydown', 'Enter');
  at('[data-key="7"]').dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
  // Losing the focus has already released the key, so this keyup finds no hold.
  type('keyup', 'Enter');
  type('keydown', 'KeyA');
  expect(heard).toEqual(['+7', '-7', '+7', '-7']);
});

test('a disabled key and the other buttons of a mouse press nothing', () => {
  // `findKey` skips buttons with `aria-disabled="true"`, so no hold begins.
  point('pointerdown', '[data-key="9"]', 1);
  point('pointerdown', '[data-key="8"]', 2, { button: 2 });
  expect(heard).toEqual([]);
});

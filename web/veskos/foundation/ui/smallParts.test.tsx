// @vitest-environment happy-dom
import { fireEvent, render, renderHook, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { compareCodeUnits } from '../utils/compareCodeUnits';
import { isEventInside } from '../utils/isEventInside';
import { SearchContext, SearchedText } from './SearchedText';
import { SvgIcon } from './SvgIcon';
import { useTypedWords } from './useTypedWords';

test('a word that is typed without a break, and not into a field, is noticed each time', () => {
  const onTyped = vi.fn();
  const words = ['open', 'shut'];
  render(<input />);
  const { unmount } = renderHook(() => useTypedWords(words, onTyped));
  function type(text: string, target: Element = document.body): number {
    for (const key of text) fireEvent.keyDown(target, { key });
    return onTyped.mock.calls.length;
  }
  expect([type('op en'), type('xopen'), type('n'), type('Shut')]).toEqual([0, 1, 1, 2]);
  expect([type('open', screen.getByRole('textbox')), type('op')]).toEqual([2, 2]);
  unmount();
  expect(type('en open')).toBe(2);
});

test('a picture of the sprite is drawn from a symbol that is in the document', () => {
  const onClick = vi.fn();
  const { container } = render(<SvgIcon src="udisk-model-logexport" width={9} useClassName="disk" onClick={onClick} />);
  const use = container.querySelector('use');
  expect(use?.getAttribute('class')).toBe('disk-use');
  expect(document.getElementById(use?.getAttribute('href')?.slice(1) ?? '')?.localName).toBe('symbol');
  fireEvent.click(container.querySelector('svg') as SVGElement);
  expect(onClick.mock.calls).toEqual([[]]);
});

test('an event is inside an element of a class, or of exactly the class that the selector names', () => {
  document.body.innerHTML = '<div class="foo"><i></i></div><b class="foobar"></b>';
  const [foo, inner, other] = ['.foo', 'i', 'b'].map((selector) => document.querySelector(selector));
  expect([foo, inner, other, null].map((target = null) => isEventInside({ target }, '.foo'))).toEqual([
    true,
    true,
    false,
    false,
  ]);
  expect(isEventInside({ target: other ?? null }, '.foo.bar')).toBe(true);
});

test('texts are compared by their codes, then by their length', () => {
  expect([compareCodeUnits('ab', 'abc'), compareCodeUnits('b', 'a'), compareCodeUnits('Z', 'Z')]).toEqual([-1, 1, 0]);
  expect(compareCodeUnits('Z', 'a')).toBeLessThan(0);
});

test('a list marks what was searched for, whatever its case', () => {
  const { container } = render(
    <SearchContext value="cam (">
      <SearchedText text="Cam (left), cam (right)" />
    </SearchContext>,
  );
  expect([...container.querySelectorAll('mark')].map(({ textContent }) => textContent)).toEqual(['Cam (', 'cam (']);
  expect(container.textContent).toBe('Cam (left), cam (right)');
});

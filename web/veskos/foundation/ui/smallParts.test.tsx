// @vitest-environment happy-dom
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react';
import dayjs from 'dayjs';
import { expect, test, vi } from 'vitest';
import { CALENDAR_LOCALES } from '../messages/calendarLocales';
import { compareCodeUnits } from '../utils/compareCodeUnits';
import { isEventInside } from '../utils/isEventInside';
import { HexColorField } from './HexColorField';
import { SearchContext, SearchedText } from './SearchedText';
import { SvgIcon } from './SvgIcon';
import { useLatestState } from './useLatestState';
import { useTypedWords } from './useTypedWords';

test('a colour is typed as a hexadecimal text, and a text that is none is dropped', () => {
  const onChange = vi.fn();
  const { container, rerender } = render(<HexColorField value={{ R: 255, G: 0, B: 16 }} onChange={onChange} />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  // An entry counts as finished at the blur, so each text is changed and then left.
  const type = (value: string) => {
    fireEvent.change(field, { target: { value } });
    fireEvent.blur(field);
  };
  expect(field.value).toBe('#FF0010');
  // "#12" has too few digits, and "#ff0010" is the colour already held, so neither is reported.
  type('#12');
  type('#ff0010');
  expect([field.value, onChange.mock.calls]).toEqual(['#FF0010', []]);
  // Short digits are doubled: "#0a0" is 00, AA, 00, and AA is 170.
  type('#0a0');
  expect(onChange).toHaveBeenCalledExactlyOnceWith({ R: 0, G: 170, B: 0 });
  rerender(<HexColorField onChange={onChange} />);
  expect(container.innerHTML).toBe('');
});

test('a word that is typed without a break, and not into a field, is noticed each time', () => {
  const onTyped = vi.fn();
  // Made once outside the hook's callback, since a new array in a rendering would restart the
  // effect and drop the letters typed so far.
  const words = ['open', 'shut'];
  render(<input />);
  const { unmount } = renderHook(() => useTypedWords(words, onTyped));
  // Returns the total of calls so far, not those that this text caused.
  function type(text: string, target: Element = document.body): number {
    for (const key of text) fireEvent.keyDown(target, { key });
    return onTyped.mock.calls.length;
  }
  // The space breaks the first word. In "xopen" the last four letters match, which empties the
  // buffer, so the lone "n" adds nothing. "Shut" matches in lower case.
  expect([type('op en'), type('xopen'), type('n'), type('Shut')]).toEqual([0, 1, 1, 2]);
  // Keys in the field empty the buffer. The "op" typed on the body then stays in it as the start
  // of a word.
  expect([type('open', screen.getByRole('textbox')), type('op')]).toEqual([2, 2]);
  unmount();
  // With the listener still there, "en" would complete the waiting "op" and "open" would match
  // again, giving 4.
  expect(type('en open')).toBe(2);
});

test('a picture of the sprite is drawn from a symbol that is in the document', () => {
  const onClick = vi.fn();
  const { container } = render(<SvgIcon src="udisk-model-logexport" width={9} useClassName="disk" onClick={onClick} />);
  const use = container.querySelector('use');
  expect(use?.getAttribute('class')).toBe('disk-use');
  // The `href` is "#" and an id, so cutting the first character leaves the id to look up.
  expect(document.getElementById(use?.getAttribute('href')?.slice(1) ?? '')?.localName).toBe('symbol');
  fireEvent.click(container.querySelector('svg') as SVGElement);
  // One call with an empty argument list: the click event is not passed on.
  expect(onClick.mock.calls).toEqual([[]]);
});

test('the newest state can be read before the next rendering', () => {
  const { result } = renderHook(() => useLatestState(1));
  act(() => {
    const [, set, getLatest] = result.current;
    set(5);
    // Inside `act` the rendering has not yet happened, so the rendered value is still 1 while the
    // getter gives 5.
    expect([result.current[0], getLatest()]).toEqual([1, 5]);
  });
  expect(result.current[0]).toBe(5);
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
  // The selector is taken as the single class "foobar" here, where CSS would read two classes.
  expect(isEventInside({ target: other ?? null }, '.foo.bar')).toBe(true);
});

test('texts are compared by their codes, then by their length', () => {
  expect([compareCodeUnits('ab', 'abc'), compareCodeUnits('b', 'a'), compareCodeUnits('Z', 'Z')]).toEqual([-1, 1, 0]);
  // "Z" is 90 and "a" is 97, so capitals come before small letters, unlike in a dictionary.
  expect(compareCodeUnits('Z', 'a')).toBeLessThan(0);
});

test.for([
  ['zh-cn', '星期五 上午 am', '星期五 下午 pm'],
  ['en-us', 'Friday a.m. a.m.', 'Friday p.m. p.m.'],
] as const)('the calendar speaks %s', ([locale, morning, noon]) => {
  // Months count from 0, so this is 14 March 2025, a Friday.
  const say = (hour: number) =>
    dayjs(new Date(2025, 2, 14, hour))
      .locale(CALENDAR_LOCALES[locale])
      .format('dddd a A');
  // Hours 11 and 12 lie on either side of the switch at noon.
  expect([say(11), say(12)]).toEqual([morning, noon]);
});

test('a list marks what was searched for, whatever its case', () => {
  // The open bracket would be an unfinished group in a regular expression, so the search has to
  // take it literally.
  const { container } = render(
    <SearchContext value="cam (">
      <SearchedText text="Cam (left), cam (right)" />
    </SearchContext>,
  );
  expect([...container.querySelectorAll('mark')].map(({ textContent }) => textContent)).toEqual(['Cam (', 'cam (']);
  expect(container.textContent).toBe('Cam (left), cam (right)');
});

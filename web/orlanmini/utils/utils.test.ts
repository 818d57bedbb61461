// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { loadScript } from '../../kit/controls/iconFont/loadScript';
import { ConsumerSet } from './ConsumerSet';
import { loadCachedScript } from './loadCachedScript';
import { applySizeTokens, SIZE_TOKENS, SIZE_TOKENS_EXTENDED } from './sizeTokens';
import { convertTemperatureText } from './temperature';

// Replaces the same module that `loadCachedScript` imports, so no test adds a real script to the
// page.
vi.mock('../../kit/controls/iconFont/loadScript', () => ({ loadScript: vi.fn() }));
// Forgets calls and replies, so that a test which expects no load does not see those of an earlier
// one.
afterEach(() => void vi.mocked(loadScript).mockReset());

// The value 31.91 gives about -0.05, which rounds to a zero that must show no minus sign. The
// value -0.5 gives -0.9 + 32 = 31.1, so the sign is read as part of the number. A text without a
// unit has only its number converted.
test.each([
  ['convertFahrenheitToCelsius', '32℉', '0.0℃'],
  ['convertFahrenheitToCelsius', '98.6', '37.0'],
  ['convertFahrenheitToCelsius', '31.91', '0.0'],
  ['convertFahrenheitRangeToCelsius', '14℉ to 50℉', '-10.0℃ to 10.0℉'],
  ['convertCelsiusToFahrenheit', '-40℃', '-40.0℉'],
  ['convertCelsiusRangeToFahrenheit', 'from -0.5 to 20 ℃', 'from 31.1 to 68.0 ℉'],
  ['convertCelsiusToFahrenheit', undefined, ''],
] as const)('%s of "%s" is "%s"', (name, text, expected) => {
  expect(convertTemperatureText[name](text)).toBe(expected);
});

test('consumers hear in order, until they leave or the set is cleared', () => {
  const heard: string[] = [];
  const set = new ConsumerSet<string, number>();
  // This consumer throws at each `emit`. It comes first, so the others are heard only because the
  // set catches the error.
  set.subscribe(() => expect.unreachable());
  const first = set.subscribe((text, number) => heard.push(`1${text}${number}`));
  set.subscribe((text, number) => heard.push(`2${text}${number}`));
  // Without a callback nothing is stored, so the size below does not count this call.
  set.subscribe();
  set.emit('a', 1);
  first.unsubscribe();
  set.emit('b', 2);
  // Three consumers were stored and one has left, which leaves the failing one and the second.
  expect([heard, set.size]).toEqual([['1a1', '2a1', '2b2'], 2]);

  const stale = set.subscribe(() => heard.push('stale'));
  set.clear();
  set.subscribe(() => heard.push('new'));
  // Leaving after `clear` must not touch whoever has joined since. If it removed the new consumer,
  // the last entry would still be "2b2".
  stale.unsubscribe();
  set.emit('c', 3);
  expect(heard.at(-1)).toBe('new');
});

test('a script is run once, and tried again when it has not come', async () => {
  vi.mocked(loadScript).mockRejectedValueOnce(new Error('offline')).mockResolvedValue();
  // The address has no scheme, so `https:` is put before it, as the expected calls show.
  const load = () => loadCachedScript('//cdn.example/a.js', ['cdn.example']);
  const failing = load();
  // A second call during the load gets the same promise and starts nothing.
  expect(load()).toBe(failing);
  // `loadCachedScript` attached its own `catch` first, so the address is already forgotten when
  // this line is done.
  await expect(failing).rejects.toThrow('offline');
  await load();
  await load();
  // Four calls make two loads: the one that failed and its repetition. The last call is answered
  // from the map.
  expect(vi.mocked(loadScript).mock.calls).toEqual(Array(2).fill(['https://cdn.example/a.js']));
});

// The first address has the wrong protocol. The second only begins with the trusted host, and
// hosts are compared whole. The other two give no valid URL, the third even after `https:` is put
// before it.
test.each(['http://cdn.example/a.js', 'https://cdn.example.evil/a.js', 'data:,alert(1)', 'https://'])(
  'the page runs nothing from %s',
  async (url) => {
    await expect(loadCachedScript(url, ['cdn.example'])).rejects.toThrow('runs no script');
    expect(loadScript).not.toHaveBeenCalled();
  },
);

test('styles find the sizes of the set in use', () => {
  // Reads the inline style of the root element, which is where `applySizeTokens` writes.
  const readSizes = () =>
    ['--fontSize10', '--customGroupModalRowHeight'].map((name) =>
      document.documentElement.style.getPropertyValue(name),
    );
  applySizeTokens(SIZE_TOKENS);
  expect(readSizes()).toEqual(['10px', '32px']);
  // The second set overwrites the first under the same names, so nothing has to be removed in
  // between.
  applySizeTokens(SIZE_TOKENS_EXTENDED);
  expect(readSizes()).toEqual(['12px', '40px']);
});

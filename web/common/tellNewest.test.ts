import { expect, test } from 'vitest';
import { tellNewest } from './tellNewest';

test('a receiver hears one thing at a time, and the newest last', async () => {
  let newest = 1;
  const heard: string[] = [];
  const tell = tellNewest(async (receiver, isNewest) => {
    const told = newest;
    await Promise.resolve();
    heard.push(`${receiver}${told}${isNewest() ? '' : ' old'}`);
  });
  const ends = [tell('a'), tell('b')];
  for (newest of [2, 3]) ends.push(tell('a'));
  await Promise.all(ends);
  expect(heard).toEqual(['a1 old', 'b1', 'a3']);
  await tell('a');
  expect(heard.at(-1)).toBe('a3');
});

test('what is to be told just as the last word has been heard is told as well', async () => {
  for (const momentsLater of [0, 1, 2, 3, 4]) {
    let newest = 'old';
    let heard = '';
    const tell = tellNewest(async () => {
      heard = newest;
    });
    void tell('a');
    for (let at = 0; at < momentsLater; at++) await undefined;
    newest = 'new';
    await tell('a');
    expect(heard).toBe('new');
  }
});

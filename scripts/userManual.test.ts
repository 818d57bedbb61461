import { existsSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { EN_MESSAGES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from '../web/veskos/foundation/messages/dictionaries';

const read = (file: string) => readFileSync(`docs/${file}`, 'utf8');
const list = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, found = '']) => found);
/** The parts about the show and the pages. Before them come definitions, and after them headlines in bold. */
const aboutPages = (text: string) => text.split(/^## /m).slice(2, 4).join('');

test.for([
  ['manual.md', EN_MESSAGES],
  ['manual.zh-CN.md', ZH_CN_MESSAGES],
  ['manual.zh-TW.md', ZH_TW_MESSAGES],
] as const)('%s calls everything as the pages do, and has the parts and pictures of the others', ([file, messages]) => {
  const text = read(file);
  const labels = new Set(Object.values(messages).map((label) => label.toLowerCase()));
  // Warnings are bold too.
  const names = list(aboutPages(text), /\*\*([^*]+)\*\*/g).filter((name) => !/(\S+ ){4}|[^\x20-\x7f]{8}/.test(name));
  expect(names.length).toBeGreaterThan(20);
  expect(names.filter((name) => !labels.has(name.toLowerCase()))).toEqual([]);

  const parts = list(text, /^## (.*)/gm).map((part) => part.toLowerCase().replaceAll(' ', '-'));
  expect(list(text, /\(#([^)]+)\)/g)).toEqual(parts.slice(1));

  const pictures = list(text, /\((pictures\/[^)]+)\)/g);
  expect(pictures.filter((path) => !existsSync(`docs/${path}`))).toEqual([]);
  expect(pictures).toEqual(list(read('manual.md'), /\((pictures\/[^)]+)\)/g));
  const listParts = (markdown: string) => list(markdown, /^(#+|\d\.|-|\|) /gm);
  expect(listParts(text)).toEqual(listParts(read('manual.md')));
});

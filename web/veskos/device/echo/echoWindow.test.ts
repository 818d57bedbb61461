import { expect, test } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { LayerSourceType } from '../../foundation/enums/source';
import { findEchoWindow, findWindowInStream } from './echoWindow';

const { input, IPC } = LayerSourceType;
const toEntry = (sourceType: LayerSourceType, sourceId: number, x: number, cells?: [number, number][]) => ({
  source: { sourceType, sourceId, ipcLayout: cells?.map(([channelId, decodeId]) => ({ channelId, decodeId })) },
  window: rect(x, 0, 160, 90),
});
const STREAMS = [
  { index: 0, echoLayout: [toEntry(input, 1, 0), toEntry(IPC, 7, 160, [[1, 8]]), toEntry(IPC, 2, 320)] },
  {
    index: 1,
    echoLayout: [
      toEntry(input, 1, 320),
      toEntry(input, 2, 0),
      toEntry(IPC, 9, 320, [
        [1, 9],
        [2, 9],
        [3, 9],
      ]),
      toEntry(IPC, 12, 480),
    ],
  },
];
const showing = (sourceType: LayerSourceType, sourceId: number, relationId = 0) => ({
  source: { general: { sourceType, sourceId, relationId } },
});

test.each([
  ['the first stream that shows it', input, 1, undefined, [0, rect(0, 0, 160, 90)]],
  ['a later stream', input, 2, undefined, [1, rect(0, 0, 160, 90)]],
  ['the window of all its cameras', IPC, 9, undefined, [1, rect(320, 0, 160, 90)]],
  ['the window of all its cameras', IPC, 9, showing(input, 3), [1, rect(320, 0, 160, 90)]],
  ['the cell of its channel and decoder', IPC, 9, showing(IPC, 3, 9), [1, rect(320, 45, 80, 45)]],
  ['its cell before a window that has its number', IPC, 2, showing(IPC, 2, 9), [1, rect(400, 0, 80, 45)]],
  ['no cell of another decoder', IPC, 9, showing(IPC, 3, 8), undefined],
  ['the cell of its channel, whichever decoder shows it', IPC, 3, undefined, [1, rect(320, 45, 80, 45)]],
  ['the window of a camera that is alone in it', IPC, 12, showing(IPC, 1, 12), [1, rect(480, 0, 160, 90)]],
  ['nothing', input, 5, undefined, undefined],
])('a source is found in %s (%i, %i)', (_, type, id, layer, expected) => {
  const found = findEchoWindow(type, id, STREAMS, layer);
  expect(found && [found.streamId, found.window]).toEqual(expected);
  expect(findEchoWindow(type, id)).toBeUndefined();
});

test.each([
  ['the window of an input', input, 2, rect(0, 0, 160, 90)],
  ['the cell of a camera among others', IPC, 3, rect(320, 45, 80, 45)],
  ['the window of a camera that is alone in it', IPC, 12, rect(480, 0, 160, 90)],
  ['no camera for an input with its number', input, 3, undefined],
  ['no window of several cameras for one with its number', IPC, 9, undefined],
])('a stream gives %s', (_, sourceType, sourceId, window) => {
  expect(findWindowInStream(STREAMS[1]?.echoLayout ?? [], { sourceType, sourceId })).toEqual(window);
});

// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { diagnoseStall } from './diagnoseStall';
import type { EchoStreamSocket } from './EchoStreamSocket';

const [OPEN, CLOSED] = [1, 3];

// The rows follow the order of the checks, and an earlier cause wins: the paused row also has
// stale data, and the row without messages has a huge age. The age of 16000 ms lies just beyond
// the limit of 15000.
test.each([
  [true, OPEN, 0, 99_000, '视频已暂停（可能是误判）'],
  [false, CLOSED, 5, 100, 'WebSocket 连接异常'],
  [false, OPEN, 0, Date.now(), 'WebSocket 未收到任何数据（服务端未推流）'],
  [false, OPEN, 5, 16_000, 'WebSocket 15秒未收到数据（服务端可能未推流）'],
  [false, OPEN, 5, 100, 'WebSocket 正常接收数据但解码帧数不变（解码器可能卡死）'],
])('paused %s, socket %i, %i messages, the last one %i ms ago', (paused, wsState, dataCount, age, cause) => {
  // Seven decoded frames equal the previous count given below, which makes the difference 0 in
  // every row.
  const video = { paused, buffered: [], getVideoPlaybackQuality: () => ({ totalVideoFrames: 7 }) };
  const getStatus = () => ({ wsState, dataCount, lastDataTime: 0, timeSinceLastData: age });
  const stall = diagnoseStall({
    flvUrl: 'ws://127.0.0.11/echo/0',
    video: video as unknown as HTMLVideoElement,
    socket: { getStatus } as EchoStreamSocket,
    prevFlvStaticInfo: 7,
    checkIntervalMs: 1000,
  });
  expect(stall).toMatchObject({ suspectedCause: cause, decodedFramesUnchanged: true, decodedFramesDelta: 0 });
});

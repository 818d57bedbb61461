import type { EchoStreamSocket } from './EchoStreamSocket';

/** How recent data must be to say that the device still sends. */
const RECENT_MS = 15_000;
const LONGEST_PLAY_S = 86_400;
const SOCKET_STATES = ['CONNECTING', 'OPEN', 'CLOSING'];

export interface StalledStream {
  flvUrl: string;
  video: HTMLVideoElement;
  /** The socket of the stream. Absent when the player could not even be started. */
  socket?: EchoStreamSocket;
  /** How many frames had been decoded when the picture last moved. */
  prevFlvStaticInfo: number;
  checkIntervalMs: number;
}

/** What is known of a stream whose picture has stopped. */
export type StallDiagnostics = ReturnType<typeof describeStall>;

export const countDecodedFrames = (video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames;

/** Describes a stall for the log. It looks the same, whether device, connection or decoder is at fault. */
export function diagnoseStall(stream: StalledStream) {
  const diagnostics = describeStall(stream);
  return { ...diagnostics, suspectedCause: findSuspect(diagnostics), timestamp: new Date().toISOString() };
}

function describeStall({ flvUrl, video, socket, prevFlvStaticInfo, checkIntervalMs }: StalledStream) {
  const flvStaticInfo = countDecodedFrames(video);
  const { wsState, dataCount, streamCount = 0, timeSinceLastData } = socket?.getStatus() ?? {};
  const buffered = video.buffered.length;
  return {
    flvUrl,
    decodedFramesUnchanged: flvStaticInfo === prevFlvStaticInfo,
    flvStaticInfo,
    prevFlvStaticInfo,
    decodedFramesDelta: flvStaticInfo - prevFlvStaticInfo,
    wsState,
    wsStateText: SOCKET_STATES[wsState ?? -1] ?? 'CLOSED',
    // Each connection has a socket of its own, so both counts are the same.
    wsPcgNum: dataCount,
    wsDataCount: dataCount,
    wsTimeSinceLastData: timeSinceLastData,
    wsReceivingData: timeSinceLastData !== undefined && timeSinceLastData < RECENT_MS,
    videoPaused: video.paused,
    videoPlaybackRate: video.playbackRate,
    videoReadyState: video.readyState,
    videoCurrentTime: video.currentTime,
    videoCurrentTimeAbnormal: video.currentTime > LONGEST_PLAY_S,
    videoBufferedLength: buffered,
    playerExists: socket !== undefined,
    // The player keeps nothing that the element does not have.
    playerBufferedLength: socket ? buffered : 0,
    // Whether the beginning of the stream has come, without which nothing can be decoded.
    flashCacheLen: Math.min(streamCount, 1),
    visibilityState: document.visibilityState,
    checkIntervalMs,
    checkTimestamp: Date.now(),
  };
}

function findSuspect(stall: StallDiagnostics): string {
  if (stall.videoPaused) return '视频已暂停（可能是误判）';
  if (stall.wsStateText !== 'OPEN') return 'WebSocket 连接异常';
  if (stall.wsDataCount === 0) return 'WebSocket 未收到任何数据（服务端未推流）';
  if (!stall.wsReceivingData) return 'WebSocket 15秒未收到数据（服务端可能未推流）';
  return 'WebSocket 正常接收数据但解码帧数不变（解码器可能卡死）';
}

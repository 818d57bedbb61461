/*
 * Shows a timecode and lets its frames run on between the times passed in. Each new time, rate or
 * signal state restarts the count through an effect, whose cleanup ends the previous timer. The
 * seconds come from the time passed in alone.
 */
import { useEffect, useState } from 'react';
import { type TimecodeRate, TimecodeSourceStatus } from '../../../foundation/enums/consoleSettings';
import { logger } from '../../../foundation/logging/logger';
import type { TimecodeRecord } from '../../../foundation/types/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { TIMECODE_FPS_TABLE } from './timecodeOptions';
import './previewTime.css';

interface PreviewTimeProps extends Pick<TimecodeRecord, 'time' | 'sourceStatus'> {
  fps: TimecodeRate;
  /** Whether the frames are left out. */
  noFps: boolean;
  /** Whether the generator is paused. */
  stop: boolean;
}

/** The running timecode. Between two reports it counts the frames by itself, but never the seconds. */
export function PreviewTime({ time, sourceStatus, fps, noFps, stop }: PreviewTimeProps) {
  const formatMessage = useFormatMessage();
  const hasSignal = sourceStatus === TimecodeSourceStatus.normal;
  // Keeps the time that was counted from beside the text shown, so that a count belonging to an
  // older time can be told.
  const [counted, setCounted] = useState({ time, shown: time });
  // Setting the state while drawing makes React draw again at once, so the old count is not shown
  // for a new time.
  if (counted.time !== time) setCounted({ time, shown: time });
  useEffect(() => {
    const show = (shown: string) => setCounted({ time, shown });
    // Needed also when the time is the same: a pause after counting from frame 05 to 12 goes back
    // to 05.
    show(time);
    const isStill = stop || noFps || !time || !hasSignal;
    return isStill ? undefined : handleTimeRun(time, TIMECODE_FPS_TABLE[fps], show);
  }, [time, hasSignal, fps, noFps, stop]);

  if (!hasSignal) {
    return <p className="preview-time no-signal">{formatMessage({ id: 'screen-no-single' })}</p>;
  }
  const parts = counted.shown.split(':');
  return <p className="preview-time">{(noFps ? parts.slice(0, 3) : parts).join(':')}</p>;
}

/** Counts the frames from this time on. Gives the function that ends it. */
export function handleTimeRun(
  time: string,
  framesPerSecond: number | undefined,
  show: (time: string) => void,
): (() => void) | undefined {
  // A missing or zero rate becomes one step a second, which also avoids dividing by zero.
  const rate = framesPerSecond && framesPerSecond > 0 ? framesPerSecond : 1;
  const parts = time.split(':');
  if (parts.length < 4) {
    logger.error('[PreviewTime] handleTimeRun failed', new Error('Wrong data format ~'));
    return undefined;
  }
  const second = parts.slice(0, 3).join(':');
  let frame = Number(parts[3]);
  const timer = setInterval(
    () => {
      // At a rate of 25, frame 24 is followed by 00 of the same second, until a new time arrives.
      frame = frame + 1 >= rate ? 0 : frame + 1;
      show(`${second}:${String(frame).padStart(2, '0')}`);
    },
    Math.floor(1000 / rate),
  );
  return () => clearInterval(timer);
}

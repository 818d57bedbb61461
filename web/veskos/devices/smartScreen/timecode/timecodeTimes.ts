// Times as timecodes, written HH:mm:ss:FF with two digits each, so that their texts are ordered like the times
// themselves.

const SECOND_LENGTH = 'HH:mm:ss'.length;

/** Gives the time without its frames. */
export const toSecond = (timecode: string): string => timecode.slice(0, SECOND_LENGTH);

export const toTimecode = (second: string): string => `${second}:00`;

type Range = { startTime: string; endTime: string };

/**
 * Gives the range after one of its ends was picked. The other end keeps its frames, which the picker does not show.
 * Gives nothing for a range without a length.
 */
export function choosePickedRange([start, end]: readonly [string, string], range: Range): Range | undefined {
  const keepFrames = (second: string, known: string) => (toSecond(known) === second ? known : toTimecode(second));
  if (!start || !end || start >= end) return undefined;
  return { startTime: keepFrames(start, range.startTime), endTime: keepFrames(end, range.endTime) };
}

/** Gives the time to which the generator goes when this second is picked: there, or else to the start of its range. */
export function choosePickedTime(second: string, { startTime, endTime }: Range): string | undefined {
  if (!startTime || !endTime) return undefined;
  const picked = toTimecode(second);
  return startTime <= picked && picked <= endTime ? picked : startTime;
}

/** Gives the start of the range, to which the generator returns. */
export const chooseStart = ({ startTime, endTime }: Range): string | undefined =>
  startTime && endTime && startTime <= endTime ? startTime : undefined;

/** Gives the captured time, if the generator may stand there. */
export const chooseCapturedTime = (captureTime: string, { endTime }: Range): string | undefined =>
  captureTime && captureTime < endTime ? captureTime : undefined;

export const isHexadecimal = (text: string): boolean => /^[0-9a-f]*$/i.test(text);

/** Whether a text can be sent as user bits: nothing, or eight hexadecimal digits. */
export const isUserBit = (text: string): boolean => /^([0-9a-f]{8})?$/i.test(text);

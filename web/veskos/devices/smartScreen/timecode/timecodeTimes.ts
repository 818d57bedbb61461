// Times as timecodes, written HH:mm:ss:FF with two digits each, so that their texts are ordered like the times
// themselves.

const SECOND_LENGTH = 'HH:mm:ss'.length;

/** Gives the time without its frames. */
export const toSecond = (timecode: string): string => timecode.slice(0, SECOND_LENGTH);

export const toTimecode = (second: string): string => `${second}:00`;

type Range = { startTime: string; endTime: string };

/** Gives the time to which the generator goes when this second is picked: there, or else to the start of its range. */
export function choosePickedTime(second: string, { startTime, endTime }: Range): string | undefined {
  if (!startTime || !endTime) return undefined;
  const picked = toTimecode(second);
  return startTime <= picked && picked <= endTime ? picked : toTimecode(toSecond(startTime));
}

/** Gives the start of the range, to which the generator returns. */
export function chooseStart({ startTime, endTime }: Range): string | undefined {
  return startTime && endTime && toSecond(startTime) <= toSecond(endTime) ? toTimecode(toSecond(startTime)) : undefined;
}

/** Gives the captured time, if the generator may stand there. */
export function chooseCapturedTime(captureTime: string, { endTime }: Range): string | undefined {
  return captureTime && captureTime < toTimecode(toSecond(endTime)) ? captureTime : undefined;
}

/** Whether a text can be sent as user bits: nothing, or eight hexadecimal digits. */
export const isUserBit = (text: string): boolean => /^([0-9a-f]{8})?$/i.test(text);

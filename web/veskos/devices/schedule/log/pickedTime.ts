// Times as a date picker takes and gives them. The schedule keeps the wall time of the device in a date's UTC fields,
// and the picker shows these too: in the zone of this computer it would skip the hour in which summer time begins.
import dayjs, { type Dayjs } from 'dayjs';
import utc from 'dayjs/plugin/utc';

dayjs.extend(utc);

export const toPicked = (time: Date): Dayjs => dayjs.utc(time);

/** Gives the time that was picked. A typed one comes in the zone of this computer, so its digits count. */
export const fromPicked = (time: Dayjs) => new Date(`${time.format('YYYY-MM-DDTHH:mm:ss')}Z`);

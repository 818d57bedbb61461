import type { PlanEvent } from './planEvents';

export interface PlacedEvent {
  event: PlanEvent;
  /** The lane of the event within its day, from the left. */
  lane: number;
  /** The ends of the last events in the lanes that share the width here. */
  lanes: readonly number[];
}

/** Places the events of a day side by side where they overlap, so that none covers another. */
export function placeEvents(events: readonly PlanEvent[]): PlacedEvent[] {
  let lanes: number[] = [];
  return events.map((event) => {
    const start = event.start.getTime();
    if (lanes.every((end) => end <= start)) lanes = [];
    const free = lanes.findIndex((end) => end <= start);
    const lane = free < 0 ? lanes.length : free;
    lanes[lane] = event.end.getTime();
    return { event, lane, lanes };
  });
}

import { getMonitorTraceId } from '../../../common/logging/logContext';
import { newTraceId } from '../ids/pageIds';
import { clearTraceContext, setTraceContext } from './traceContext';

export enum TrackingPhase {
  trackingStart = 'trackingStart',
  tracking = 'tracking',
  trackingEnd = 'trackingEnd',
}

const traceIdsOfEvents = new Map<string, string>();

/** Gives all lines of one named event the same trace id, from its start to its end. Each call answers with that id. */
export const businessTracker: Record<TrackingPhase, (eventName: string) => string> = {
  trackingStart: track,
  tracking: track,
  trackingEnd(eventName) {
    const traceId = track(eventName);
    traceIdsOfEvents.delete(eventName);
    clearTraceContext();
    return traceId;
  },
};

let eventCount = 0;
/** The events of `trackBusiness` that are under way, oldest first. */
const openEvents = new Set<string>();

/**
 * Starts an event that may run beside others. Gives the function that ends it. The newest event that is still under way
 * then gives its trace id to the following lines.
 */
export function trackBusiness(kind: string): () => void {
  const eventName = `${kind} ${++eventCount}`;
  openEvents.add(eventName);
  businessTracker.trackingStart(eventName);
  return () => {
    openEvents.delete(eventName);
    businessTracker.trackingEnd(eventName);
    const newest = [...openEvents].at(-1);
    if (newest) businessTracker.tracking(newest);
  };
}

function track(businessEventName: string): string {
  try {
    const traceId = getMonitorTraceId() ?? traceIdsOfEvents.get(businessEventName) ?? newTraceId();
    traceIdsOfEvents.set(businessEventName, traceId);
    setTraceContext({ businessEventName, traceId });
    return traceId;
  } catch {
    return '';
  }
}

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

/** Starts an event that may run beside others of its kind. Gives the function that ends it. */
export function trackBusiness(kind: string): () => void {
  const eventName = `${kind} ${++eventCount}`;
  businessTracker.trackingStart(eventName);
  return () => void businessTracker.trackingEnd(eventName);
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

import { SOURCE_ID } from '../foundation/config/runtimeConfig';
import { businessLogger } from '../foundation/logging/logger';

/** One stage of a load or a save of this page. `startedAt` is in milliseconds since the epoch. */
export function tracePresetPerf(event: string, { seq, startedAt }: { seq: number; startedAt: number }): void {
  const at = Date.now();
  businessLogger.info(`[perf][preset] ${event}`, { at, seq, source: SOURCE_ID, selfDurationMs: at - startedAt });
}

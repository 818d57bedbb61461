import { logger } from '../logging/logger';
import { composeTraceId, EPOCH, SEQUENCE_MAX, SnowflakeTraceId, TRACE_ID_STORAGE_KEY } from './snowflakeTraceId';

let keySuffix = '';
let fallbackSequence = 0;

/**
 * Gives this window its own trace ids. Windows of one origin share their storage without a lock, so every window
 * but the main one names its kind at start.
 */
export function setIdWindowKind(kind: string): void {
  keySuffix = kind && `:${kind}`;
}

export function newTraceId(): string {
  try {
    return generateOrStartAfresh();
  } catch {
    fallbackSequence = (fallbackSequence + 1) % SEQUENCE_MAX;
    return composeTraceId(Math.max(Date.now(), EPOCH), 0, fallbackSequence);
  }
}

function generateOrStartAfresh(): string {
  const generator = new SnowflakeTraceId({ storageKey: TRACE_ID_STORAGE_KEY + keySuffix });
  try {
    return generator.generate();
  } catch (error) {
    logger.error('[pageIds] the stored state is damaged, starting afresh', error);
    generator.reset();
    return generator.generate();
  }
}

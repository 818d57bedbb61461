import { logger } from '../logging/logger';

export enum ReloadReason {
  XML_DB_DELETE = 'XML_DB_DELETE',
}

/** The log tells afterwards why the page went away. */
export function reloadPage({ trigger }: { trigger: ReloadReason }): void {
  logger.info('[reloadPage]', { trigger });
  location.reload();
}

import { logger } from '../logging/logger';

export enum ReloadReason {
  XML_DB_DELETE = 'XML_DB_DELETE',
}

/** Reloads the page, and logs the reason. */
export function reloadPage({ trigger }: { trigger: ReloadReason }): void {
  logger.info('[reloadPage]', { trigger });
  location.reload();
}

import { isNavItemActive } from '../../foundation/config/routes';
import { type AlertRecord, useAlertStore } from '../../foundation/stores/alerts';

/**
 * The alerts to show on this page, the newest first. An alert of another project, or for other pages only, waits in the
 * list.
 */
export const listShownAlerts = (alerts: readonly AlertRecord[], openProjectId: string | undefined, pathname: string) =>
  alerts.filter(
    ({ isShow, projectId, showPage }) =>
      isShow &&
      (!projectId || projectId === openProjectId) &&
      (!showPage?.length || showPage.some((page) => isNavItemActive(pathname, page))),
  );

/** Hides an alert. It stays in the list, so that the same condition does not raise it again. */
export function dismissAlert({ id, data }: AlertRecord): void {
  useAlertStore.getState().removeAlertList({ id });
  data.onClose?.();
}

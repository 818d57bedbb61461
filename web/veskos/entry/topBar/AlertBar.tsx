/*
 * Shows the newest alert as a button in the bar and opens a popover with the whole list when it is
 * clicked. The list comes from the alert store, narrowed by the open project and the current path.
 * Both the bar and the list entries resolve their text during render with the current formatter,
 * so a change of language reaches alerts that were raised earlier.
 */
import { Alert, Popover } from 'antd';
import { useLocation } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import type { FormatMessage } from '../../foundation/messages/lookup';
import { type AlertRecord, useAlertStore } from '../../foundation/stores/alerts';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { dismissAlert, listShownAlerts } from './shownAlerts';

/** The newest alert, and behind it all of them. */
export function AlertBar() {
  const formatMessage = useFormatMessage();
  // The filter runs again on each render, and its three inputs are all subscribed. A new alert,
  // another project or a move to another page therefore updates the bar.
  const alerts = listShownAlerts(
    useAlertStore(({ alertList }) => alertList),
    useProjectDeviceStore(({ project }) => project?.identify),
    useLocation().pathname,
  );
  // The first entry counts as the newest, so the order of the list matters here. With an empty
  // list it is undefined: the status stays blank and the popover shows the line for no alerts.
  const [newest] = alerts;
  const message = newest && readMessage(newest, formatMessage);
  const list = (
    <div className="alert-list">
      {alerts.map((alert) => (
        <ListedAlert key={alert.id} alert={alert} />
      ))}
      {!newest && <p className="quiet">{formatMessage({ id: 'frame-alerts-none' })}</p>}
    </div>
  );

  return (
    <Popover trigger="click" placement="bottomRight" arrow={false} destroyOnHidden content={list}>
      <button
        type="button"
        id="alerts"
        className="bar-button newest-alert"
        data-type={newest?.data.type}
        title={typeof message === 'string' ? message : formatMessage({ id: 'frame-alerts' })}
      >
        <KitIcon type="frame-alerts" />
        <span role="status">{message}</span>
        {alerts.length > 1 && <b>+{alerts.length - 1}</b>}
      </button>
    </Popover>
  );
}

/**
 * A translator wins over the stored message, which serves when there is no translator or when it
 * yields null or undefined.
 */
const readMessage = ({ data }: AlertRecord, formatMessage: FormatMessage) =>
  data.translate?.(formatMessage) ?? data.message;

function ListedAlert({ alert }: { alert: AlertRecord }) {
  const formatMessage = useFormatMessage();
  const label = formatMessage({ id: 'common-operation-close' });
  const { type, action } = alert.data;
  return (
    <Alert
      type={type}
      title={readMessage(alert, formatMessage)}
      showIcon
      action={
        action && (
          <KitButton size="small" onClick={action.run}>
            {formatMessage({ id: action.textId })}
          </KitButton>
        )
      }
      closable={{ onClose: () => dismissAlert(alert), 'aria-label': label }}
    />
  );
}

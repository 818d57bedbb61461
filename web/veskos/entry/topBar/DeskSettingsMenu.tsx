/*
 * Turns the rows of SETTINGS_ROWS into a popup menu and carries out the row that is clicked. Rows
 * are first filtered by runtime, then grouped with dividers, barred when they need a device and
 * none is entered, and marked when their choice is on. The state of the choices lives in stores
 * outside React and is read through one joined subscription. A row with a dialog puts its
 * component into local state, which keeps it mounted until it closes.
 */
import { useState, useSyncExternalStore } from 'react';
import { useNavigate } from 'react-router';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { openVirtualConsoleRoute } from '../../desk/windows/openVirtualConsoleRoute';
import { crossWindowMessenger } from '../../desk/windows/windowMessengers';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { isRuntimeIn } from '../../foundation/config/runtimeGroups';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { stopAll } from '../../foundation/utils/stopAll';
import { SETTINGS_ROWS, type SettingsRow } from './settingsRows';

/** What a row does, as the operator sees it. A line parts the rows of one kind from those of the next. */
const getKind = ({ route, choice, inDeskWindow }: SettingsRow) =>
  choice ? 'switch' : route && !inDeskWindow ? 'page' : 'window';

const isOffered = ({ runtimes }: SettingsRow) => !runtimes || isRuntimeIn(runtimes, ConfigManage.getCfg()?.runtime);

/** The settings of the project and of the console. */
export function DeskSettingsMenu() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const hasDevice = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey !== undefined);
  const chosen = useChosenKeys();
  // The component is wrapped in an object because a state setter calls a bare function as an
  // updater, and a component is a function.
  const [{ Dialog }, setOpened] = useState<Pick<SettingsRow, 'Dialog'>>({});
  const label = formatMessage({ id: 'common-menu-setting' });

  function act({ route, choice, Dialog, open, inDeskWindow }: SettingsRow): void {
    const hasWindows = ConfigManage.getCfg()?.runtime === 'pc';
    // Only the pc runtime sends a desk page to the desk's window. Elsewhere the same row navigates
    // in place, replacing the current history entry.
    if (route && inDeskWindow && hasWindows) void openVirtualConsoleRoute({ router: route, ...crossWindowMessenger });
    else if (route) void navigate(route, { replace: true });
    choice?.toggle();
    open?.();
    if (Dialog) setOpened({ Dialog });
  }

  // Filtering comes before the mapping so that rows[at - 1] is the previous row on offer. If
  // peripherals and consoleSettings are dropped, deskConfig on a pc is compared with preferences:
  // window against page, so a divider goes between them.
  const items = SETTINGS_ROWS.filter(isOffered).flatMap((row, at, rows) => {
    const { key, labelId, icon, choice, needsDevice } = row;
    const isBarred = needsDevice && !hasDevice;
    const obstacle = isBarred ? formatMessage({ id: 'frame-device-none' }) : undefined;
    const isOn = chosen.includes(key);
    const before = rows[at - 1];
    const line = before && getKind(before) !== getKind(row) ? [{ type: 'divider' as const }] : [];
    const item = {
      key,
      icon: <KitIcon type={icon} />,
      label: <span title={obstacle}>{formatMessage({ id: labelId })}</span>,
      ...(choice && {
        role: 'menuitemcheckbox',
        'aria-checked': isOn,
        extra: isOn && <KitIcon type="icon-check-line" />,
      }),
      disabled: isBarred,
      onClick: () => act(row),
    };
    return [...line, item];
  });
  return (
    <>
      <PopupMenu placement="bottomRight" items={items}>
        <button
          type="button"
          id="settings"
          className="bar-button"
          aria-haspopup="menu"
          aria-label={label}
          title={label}
        >
          <KitIcon type="frame-settings" />
        </button>
      </PopupMenu>
      {Dialog && <Dialog onClose={() => setOpened({})} />}
    </>
  );
}

/**
 * Rows without a choice add nothing. The result must undo every subscription, as React calls it on
 * unmount.
 */
const subscribeToChoices = (onChange: () => void) =>
  stopAll(...SETTINGS_ROWS.flatMap(({ choice }) => choice?.subscribe(onChange) ?? []));

/**
 * React compares snapshots with Object.is, so a new array on each call would render without end,
 * while equal strings compare as equal. With two choices on, the snapshot is
 * "companionConsole,screenView", which the hook splits again. A key must therefore contain no
 * comma.
 */
const listChosenKeys = () => SETTINGS_ROWS.flatMap(({ key, choice }) => (choice?.isOn() ? key : [])).join();

/** The rows whose choice is on. */
const useChosenKeys = () => useSyncExternalStore(subscribeToChoices, listChosenKeys).split(',');

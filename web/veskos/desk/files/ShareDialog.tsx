/*
 * Lists the consoles that the discovery has found, each with a checkbox, and starts the copying to
 * the ticked ones. Ticks are kept as addresses and matched with the found consoles on every
 * render, and the result is what gets sent.
 */
import { Checkbox } from 'antd';
import { useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CONSOLE_MODEL_DISPLAY_NAMES } from '../constants';
import { shareConfigs } from './configActions';
import { useConsoleDiscovery } from './useConsoleDiscovery';

/** The dialog in which the operator chooses the consoles that get a copy of the configurations. */
export function ShareDialog({ configIDs, onClose }: { configIDs: readonly number[]; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const { consoles, findState } = useConsoleDiscovery();
  // Addresses are kept instead of console objects, so a tick holds when the discovery delivers new
  // objects for the same consoles.
  const [chosen, setChosen] = useState<readonly string[]>([]);
  // A ticked address counts only while its console is in the list. With two ticked and one of them
  // no longer found, one target is left.
  const targets = consoles.filter(({ deviceIp }) => chosen.includes(deviceIp));

  async function share(): Promise<undefined> {
    // The copying may take long and tells its outcome itself, so the dialog does not wait.
    void shareConfigs(configIDs, targets);
  }
  // `shareConfigs` returns silently when it gets no consoles, so the obstacle asks for a choice
  // first. With an empty list, each state except `fail` shows the success text.
  return (
    <ActionDialog
      titleId="share-config"
      okId="share-config"
      obstacle={targets.length === 0 ? formatMessage({ id: 'please-select' }) : undefined}
      act={share}
      onClose={onClose}
    >
      {consoles.length > 0 ? (
        <ul className="share-targets">
          {consoles.map(({ deviceIp, consoleModel }) => (
            <li key={deviceIp}>
              <Checkbox
                checked={chosen.includes(deviceIp)}
                onChange={({ target }) =>
                  setChosen((old) => (target.checked ? [...old, deviceIp] : old.filter((ip) => ip !== deviceIp)))
                }
              >
                {deviceIp} <span className="quiet">{CONSOLE_MODEL_DISPLAY_NAMES[consoleModel]}</span>
              </Checkbox>
            </li>
          ))}
        </ul>
      ) : (
        <p className="quiet">
          {formatMessage({
            id: findState === 'fail' ? 'device-discovery-notify-fail' : 'device-discovery-notify-success',
          })}
        </p>
      )}
    </ActionDialog>
  );
}

/*
 * Shows the saved configurations as cards, in one of two modes. Normally a press selects a card,
 * or renames the one already selected, and the head offers creation and a menu. Once an action is
 * picked from the menu, presses tick cards instead, and the main button exports at once or opens a
 * dialog for deleting or sharing. The list comes from CustomConfigStore while mode and ticks live
 * in the component, so what may be ticked is worked out again at each render.
 */
import { Checkbox } from 'antd';
import { useState } from 'react';
import { useStore } from 'zustand';
import { toggleEntry } from '../../../common/toggleEntry';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { MAX_CUSTOM_CONFIG_COUNT } from '../../api/contract/desk/keyConfigs';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import type { MessageId } from '../../foundation/messages/lookup';
import type { CustomConfigEntry } from '../../foundation/types/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { useTicks } from '../../foundation/ui/useTicks';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigCard } from './ConfigCard';
import { type ConfigAction, findActionObstacle } from './configAction';
import { applyConfig, createConfig, deleteConfigs, isListFull, renameConfig } from './configActions';
import { nameDefaultConfig } from './configList';
import { exportConfigs, importConfigs } from './configTransfer';
import { ShareDialog } from './ShareDialog';

interface ConfigFileListProps {
  /** The configuration whose keys are shown. */
  selectedId: number | undefined;
  /**
   * Called for a press on a card that is not selected yet, and for a configuration that was just
   * created.
   */
  onConfigSelect(configID: number): void;
  onConfig(configID: number): void;
  /** Gives the test whether the operator has chosen nothing else since, here or in the view around the list. */
  rememberChoice(): () => boolean;
}

/**
 * Names both the menu item and the button that runs the action. The Record type demands a label
 * for every new action.
 */
const ACTION_LABELS: Record<ConfigAction, MessageId> = {
  delete: 'delete',
  share: 'share-config',
  export: 'export-txt',
};

/** The list of the saved configurations of the model, and what can be done with them as files. */
export function ConfigFileList({ selectedId, onConfigSelect, onConfig, rememberChoice }: ConfigFileListProps) {
  const formatMessage = useFormatMessage();
  const list = useStore(CustomConfigStore, ({ customConfigList }) => customConfigList);
  /** A new configuration is made of the default one. */
  const canCreate = useStore(CustomConfigStore, ({ defaultConfig }) => defaultConfig !== undefined);
  const isMini = useConsoleConfigStore(({ consoleType }) => consoleType === ConsoleType.orlanmini);
  // Undefined means the normal mode. A value turns the cards into tick boxes and swaps the buttons
  // of the head.
  const [action, setAction] = useState<ConfigAction>();
  // Holds a single id, so at most one card shows its name field.
  const [renamedId, setRenamedId] = useState<number>();
  const [isConfirming, setConfirming] = useState(false);
  const [isCreating, setCreating] = useState(false);

  // A configuration that was deleted or put in use since it was ticked takes no part in the action.
  const tickable = action ? list.filter((entry) => !findActionObstacle(entry, action)).map((one) => one.configID) : [];
  // The head compares both lists: with 2 of 5 ticked it reads 2 / 5 and the box is indeterminate,
  // and with 5 of 5 it is checked.
  const [chosen = [], setTicked] = useTicks(tickable);
  // Also true for an empty list, so deleting and sharing are disabled there as well.
  const areAllDefault = list.every(({ isDefault }) => isDefault);
  // Serves as the tooltip and as the flag that bars creating and importing: undefined means there
  // is room.
  const fullTip = isListFull(list)
    ? formatMessage({ id: 'desk-config-list-full' }, { count: MAX_CUSTOM_CONFIG_COUNT })
    : undefined;

  // Resets all three together. If the confirming flag stayed, the next choice of deleting or
  // sharing would open its dialog before anything was ticked.
  function leaveSelection(): void {
    setAction(undefined);
    setTicked([]);
    setConfirming(false);
  }
  // Exporting changes no configuration and needs no dialog. The other actions keep their ticks
  // until the dialog closes, since it works on them.
  function run(): void {
    if (action !== 'export') {
      setConfirming(true);
      return;
    }
    void exportConfigs(chosen);
    leaveSelection();
  }
  // The order of the tests matters. An obstacle exists only during an action and comes first, so a
  // barred card is never ticked. Without an action, pressing card 3 while 2 is selected selects 3,
  // and pressing 3 again opens its name field. A selected default configuration ignores the press.
  function press({ configID, isDefault }: CustomConfigEntry, obstacleId: MessageId | undefined): void {
    if (obstacleId) toast.error(formatMessage({ id: obstacleId }));
    else if (action) setTicked(toggleEntry(chosen, configID));
    else if (configID !== selectedId) onConfigSelect(configID);
    else if (!isDefault) setRenamedId(configID);
  }
  async function create(): Promise<void> {
    setCreating(true);
    // Must be taken before the wait, because it marks the choice against which later ones are
    // compared.
    const isLastChoice = rememberChoice();
    // The button stops loading on failure too. The rejection still passes on, so nothing is
    // selected then.
    const configID = await createConfig().finally(() => setCreating(false));
    // In an editor that was opened meanwhile, the new configuration would take the place of the edited one.
    if (configID === undefined || !isLastChoice()) return;
    // Selecting and renaming together opens the name field on the new card at once.
    onConfigSelect(configID);
    setRenamedId(configID);
  }

  const toItem = (key: ConfigAction) => ({
    key,
    label: formatMessage({ id: ACTION_LABELS[key] }),
    disabled: key !== 'export' && areAllDefault,
    // Only begins the ticking. The action itself runs from the button in the head.
    onClick: () => setAction(key),
  });
  // Importing needs no ticks, so it is no ConfigAction and starts directly. A full list bars it,
  // while exporting stays possible even if only the default is there.
  const menu = [
    toItem('delete'),
    ...(isMini ? [] : [toItem('share')]),
    {
      key: 'import',
      label: <span title={fullTip}>{formatMessage({ id: 'import-txt' })}</span>,
      disabled: fullTip !== undefined,
      onClick: () => void importConfigs(),
    },
    toItem('export'),
  ];

  return (
    <>
      {action ? (
        <div className="config-actions">
          <Checkbox
            checked={chosen.length > 0 && chosen.length === tickable.length}
            indeterminate={chosen.length > 0 && chosen.length < tickable.length}
            disabled={tickable.length === 0}
            onChange={({ target }) => setTicked(target.checked ? tickable : [])}
          >
            {formatMessage({ id: 'select-all' })} {chosen.length} / {tickable.length}
          </Checkbox>
          <KitButton type="primary" danger={action === 'delete'} disabled={chosen.length === 0} onClick={run}>
            {formatMessage({ id: ACTION_LABELS[action] })}
          </KitButton>
          <KitButton onClick={leaveSelection}>{formatMessage({ id: 'common-action-cancel' })}</KitButton>
        </div>
      ) : (
        <div className="config-actions">
          <KitButton
            type="primary"
            disabled={fullTip !== undefined || !canCreate}
            loading={isCreating}
            title={fullTip}
            onClick={() => void create()}
          >
            {formatMessage({ id: 'common-action-create' })}
          </KitButton>
          <PopupMenu items={menu}>
            <KitButton aria-haspopup="menu">{formatMessage({ id: 'common-operate' })}</KitButton>
          </PopupMenu>
        </div>
      )}
      <ul className="config-cards">
        {list.map((entry) => {
          // Only the shown name may differ from the stored entry. All calls go by the id.
          const { configID, configName } = nameDefaultConfig(entry);
          // Stays undefined outside an action. The ticked state below does the same, because false
          // would already make the card draw a checkbox and hide its tools.
          const obstacleId = action && findActionObstacle(entry, action);
          return (
            <ConfigCard
              key={configID}
              entry={entry}
              name={configName}
              isSelected={configID === selectedId}
              isTicked={action && chosen.includes(configID)}
              isBarred={obstacleId !== undefined}
              isRenaming={configID === renamedId}
              onPress={() => press(entry, obstacleId)}
              onEdit={() => onConfig(configID)}
              onApply={() => void applyConfig(configID)}
              onRename={() => setRenamedId(configID)}
              onNamed={(name) => void renameConfig(configID, name)}
              onNameLeft={() => setRenamedId(undefined)}
            />
          );
        })}
      </ul>
      {isConfirming && action === 'delete' && (
        <ActionDialog
          titleId="delete"
          okId="delete"
          isDangerous
          act={() => deleteConfigs(chosen)}
          onClose={leaveSelection}
        >
          <p>{formatMessage({ id: 'delete-config-confirm' }, { size: chosen.length })}</p>
        </ActionDialog>
      )}
      {isConfirming && action === 'share' && <ShareDialog configIDs={chosen} onClose={leaveSelection} />}
    </>
  );
}

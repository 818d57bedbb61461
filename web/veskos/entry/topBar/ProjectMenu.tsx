/*
 * Shows the open project's name as a button with a menu of project commands. Most commands only
 * ask openDialog for a dialog of their kind, while import and export go to the file commands. The
 * list grows with the situation: a project must be open for more than the first two items, and the
 * desktop bridge must exist for the file items. A file picked for import is held in local state,
 * and its dialog stays up until it is closed.
 */
import { useState } from 'react';
import { KitIcon, type KitIconName } from '../../../kit/controls/iconFont';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import type { OpenedProjectFile } from '../../device/project/projectFiles';
import { useIsConnected } from '../../devices/home/condition/useDeviceCondition';
import { openDialog, type ProjectDialogKind } from '../../devices/home/dialogs/openDialog';
import { exportOpenProject, openProjectFile } from '../../devices/projectFile/projectFileCommands';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { dialogOnDemand } from '../onDemand';

/**
 * The dynamic import loads the dialog's module separately. The loader must resolve to the
 * component itself, not to the module.
 */
const ImportProjectDialog = dialogOnDemand(
  async () => (await import('../../devices/projectFile/ImportProjectDialog')).ImportProjectDialog,
);

/**
 * The kind serves both as the menu key and as the request to openDialog, so one menu must not list
 * a kind twice.
 */
type Command = [kind: ProjectDialogKind, icon: KitIconName, textId: MessageId];

const ALWAYS: Command[] = [
  ['openProject', 'icon-wenjianjia', 'frame-project-open'],
  ['createProject', 'project-new', 'engineering-page-create'],
];
/**
 * These act on the open project, so they join the menu only when there is one.
 */
const OF_OPEN_PROJECT: Command[] = [
  ['addDevices', 'icon-add-line', 'device-home-add'],
  ['renameProject', 'icon-bianji', 'frame-project-rename'],
  ['closeProject', 'icon-close-line', 'frame-project-close'],
];

export function ProjectMenu() {
  const formatMessage = useFormatMessage();
  // Undefined stands for no open project. An empty name would still count as open, as the checks
  // below compare with undefined.
  const name = useProjectDeviceStore(({ project }) => project?.name);
  const [importedFile, setImportedFile] = useState<OpenedProjectFile>();
  const isConnected = useIsConnected();
  /** Shows a file. Several dialogs may ask for one at once, and the first file may be under import by now. */
  const showFile = (file: OpenedProjectFile) => setImportedFile((shown) => shown ?? file);
  // While the connection is down every command is disabled, and this text becomes the tooltip that
  // says why.
  const obstacle = isConnected ? undefined : formatMessage({ id: 'frame-no-connection' });
  const drawItem = (key: string, icon: KitIconName, id: MessageId, onClick: () => void) => ({
    key,
    icon: <KitIcon type={icon} />,
    label: <span title={obstacle}>{formatMessage({ id })}</span>,
    disabled: !isConnected,
    onClick,
  });
  const toItem = ([kind, icon, id]: Command) => drawItem(kind, icon, id, () => openDialog({ kind }));
  const divider = { type: 'divider' as const };
  // Only the desktop shell can open a file.
  const files = window.desktopBridge
    ? [
        divider,
        drawItem('import', 'project-import', 'import-project-file', () => void openProjectFile(showFile)),
        drawItem('export', 'project-export', 'export-project-file', () => void exportOpenProject()),
      ]
    : [];
  // An open project on the desktop gives nine entries: the two constant ones, a divider, import,
  // export, a divider and three project commands. In a browser the file part is empty, which
  // leaves six. Without a project only the first two remain.
  const more = name === undefined ? [] : [...files, divider, ...OF_OPEN_PROJECT.map(toItem)];

  return (
    <>
      <PopupMenu items={[...ALWAYS.map(toItem), ...more]}>
        <button type="button" id="project" className="bar-button project" aria-haspopup="menu" title={name}>
          <strong className="ellipsis">{name ?? formatMessage({ id: 'frame-project-none' })}</strong>
          {name !== undefined && <span className="quiet">{formatMessage({ id: 'frame-project-label' })}</span>}
          <KitIcon type="icon-arrow-down-s-line" />
        </button>
      </PopupMenu>
      {importedFile && <ImportProjectDialog file={importedFile} onClose={() => setImportedFile(undefined)} />}
    </>
  );
}

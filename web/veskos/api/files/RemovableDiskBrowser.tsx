import { useLayoutEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { toggleEntry } from '../../../common/toggleEntry';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { TextField } from '../../foundation/ui/TextField';
import { ActionDialog } from '../changes/ActionDialog';
import type { UDiskEntry } from '../endpoints/logs';
import { buildFileBrowserPath } from '../stores/fileBrowserPath';
import { createFolderBrowser, type ShownFolder } from '../stores/folderBrowser';
import { attempt, type DiskRequest, findReplaced, toName } from './chooseFiles';
import { FileTable, FileViewType } from './FileTable';
import { toFileRows } from './fileRows';
import { useRemovableDiskDialog } from './useRemovableDiskDialog';
import './diskBrowser.css';

const WIDTH_PX = 760;
const VIEWS = [
  [FileViewType.card, 'file-disk-view-card'],
  [FileViewType.list, 'file-disk-view-list'],
] as const;

interface RemovableDiskBrowserProps {
  request: DiskRequest;
  onClose(): void;
}

/**
 * Lets the operator choose files on a removable disk, or the place and name of a new one. It asks for a disk while none
 * is plugged in.
 */
export function RemovableDiskBrowser({ request, onClose }: RemovableDiskBrowserProps) {
  const formatMessage = useFormatMessage();
  const disks = useRemovableDiskDialog();
  const target = 'target' in request ? request.target : undefined;
  const files = 'files' in request ? request.files : undefined;
  const { isMultiple, extensions, maxPictureBytes } = files ?? {};

  const [disk, setDisk] = useShownDisk(disks);
  const folder = useFolder(disk);
  const { path, entries, isReading } = folder.shown;
  const [view, setView] = useState(FileViewType.card);
  const [name, setName] = useState(target?.name ?? '');
  const [fileType, setFileType] = useState(target ? `.${target.extension}` : '');
  // Without its dot the type would become a part of the name, and no dialog would offer the file again.
  const extension = fileType.replace(/^\.?(?=\w)/, '.');

  const chosen: string[] = [];
  if (disk && path.length > 0 && !isReading) {
    buildFileBrowserPath(
      { path, mode: target ? 'export' : 'import', isMultiple, selected: folder.selected, name, extension },
      (paths) => chosen.push(...[paths].flat()),
    );
  }
  const newestChoice = useRef(chosen);
  newestChoice.current = chosen;
  const written = target?.files ?? chosen.flatMap((file) => target?.toFiles?.(file) ?? toName(file));
  const replaced = target ? findReplaced(entries, written) : [];

  function findObstacle(): string | undefined {
    if (disks?.length === 0) return formatMessage({ id: 'no-usb-tips' });
    if (chosen.length > 0) return undefined;
    if (isReading) return formatMessage({ id: 'device-home-loading' });
    if (!disk || path.length === 0) return formatMessage({ id: 'file-disk-unreadable' });
    return formatMessage({ id: target ? 'file-disk-name-missing' : 'file-disk-choose' });
  }

  /** Uses the choice only where the folder still is as shown. Another stick may have taken the place of the first. */
  async function act(): Promise<string | undefined> {
    const isAsShown = (await folder.confirm()) && isEqual(newestChoice.current, chosen);
    if (!isAsShown) return formatMessage({ id: 'file-disk-changed' });
    const taken: string[] = [];
    const reason = await attempt(request.use, chosen, (file) => taken.push(toName(file)));
    if (reason) folder.unselect(taken);
    return reason;
  }

  if (!disks) return null;
  const rows = toFileRows(entries, { extensions, maxPictureBytes });
  return (
    <ActionDialog
      titleId={(files ?? target)?.titleId ?? 'udisk'}
      okId={target ? 'export-txt' : 'import-txt'}
      widthPx={WIDTH_PX}
      obstacle={findObstacle()}
      act={act}
      onClose={onClose}
    >
      {(submit) =>
        disks.length > 0 ? (
          <>
            <div className="disk-bar">
              {disks.map((one) => (
                <KitButton
                  key={one.path}
                  type="text"
                  aria-pressed={isEqual(one, disk)}
                  icon={<KitIcon type="icon-all_interface_usb_grey" />}
                  onClick={() => setDisk({ ...one })}
                >
                  {nameDisk(one)}
                </KitButton>
              ))}
              <span className="disk-views">
                {VIEWS.map(([type, id]) => (
                  <KitButton
                    key={type}
                    type="text"
                    size="small"
                    aria-pressed={type === view}
                    onClick={() => setView(type)}
                  >
                    {formatMessage({ id })}
                  </KitButton>
                ))}
              </span>
            </div>
            <nav className="disk-path">
              {path.map((segment, level) => (
                <button
                  key={path.slice(0, level + 1).join('\\')}
                  type="button"
                  className="folder-step"
                  onClick={() => folder.openLevel(level)}
                >
                  {level === 0 && disk ? nameDisk(disk) : segment}
                </button>
              ))}
            </nav>
            <div className="disk-files">
              <FileTable
                type={view}
                fileList={rows}
                selectRows={rows.flatMap(({ index, filePath }) => (folder.selected.includes(filePath) ? index : []))}
                onFolderDoubleClick={folder.enter}
                onSelectRows={(_, { filePath }) => {
                  if (target?.files) return;
                  if (target) setName(filePath.replace(/(?<=.)\.[^.]*$/, ''));
                  else folder.select(filePath, isMultiple);
                }}
              />
              {rows.length === 0 && !isReading && (
                <p className="quiet">
                  {formatMessage({ id: path.length > 0 ? 'file-disk-empty' : 'file-disk-unreadable' })}
                </p>
              )}
            </div>
            {target && !target.files && (
              <div className="disk-target">
                <TextField
                  id="disk-file-name"
                  label={formatMessage({ id: 'export-file-name' })}
                  value={name}
                  onChange={setName}
                  onEnter={submit}
                />
                <TextField
                  id="disk-file-type"
                  label={formatMessage({ id: 'export-file-type' })}
                  value={fileType}
                  onChange={setFileType}
                  onEnter={submit}
                />
              </div>
            )}
            {replaced.length > 0 && (
              <p className="disk-replaces">
                {formatMessage({ id: 'file-disk-replaces' })} {replaced.join(', ')}
              </p>
            )}
          </>
        ) : (
          <p>{formatMessage({ id: 'no-usb-tips' })}</p>
        )
      }
    </ActionDialog>
  );
}

const nameDisk = ({ name, diskNumber }: UDiskEntry) =>
  name && name !== diskNumber ? `${name} (${diskNumber})` : diskNumber;

/**
 * Gives the disk that the dialog shows, and what shows another. The first one that is there is shown by itself. From then
 * on the operator alone chooses: no other disk takes its place when it is pulled out, or when a second one is plugged in.
 * Not even one that looks the same goes on where the first was, since two empty disks have nothing to tell them apart.
 */
function useShownDisk(disks: readonly UDiskEntry[] | undefined) {
  const [shown, setShown] = useState<UDiskEntry | 'pulled out'>();
  if (!shown && disks?.[0]) setShown(disks[0]);
  const isThere = disks?.some((disk) => isEqual(disk, shown));
  // Once none is left the dialog says so, and begins anew with the next one.
  if (shown && disks?.length === 0) setShown(undefined);
  else if (shown && shown !== 'pulled out' && !isThere) setShown('pulled out');
  return [shown === 'pulled out' ? undefined : shown, setShown] as const;
}

interface Selection {
  folder: ShownFolder;
  names: readonly string[];
}

const namesIn = (folder: ShownFolder, selection: Selection) => (selection.folder === folder ? selection.names : []);

/** Gives the shown folder of a disk and what is selected in it. Nothing stays selected when the folder changes. */
function useFolder(disk: UDiskEntry | undefined) {
  const [browser] = useState(createFolderBrowser);
  const shown = useStore(browser.store);
  const [selection, setSelection] = useState<Selection>({ folder: shown, names: [] });
  useLayoutEffect(() => {
    if (disk) void browser.openDisk(disk.path);
    else browser.close();
  }, [disk, browser]);
  return {
    ...browser,
    shown,
    selected: namesIn(shown, selection),
    select: (name: string, isMultiple = false) =>
      setSelection((old) => ({ folder: shown, names: isMultiple ? toggleEntry(namesIn(shown, old), name) : [name] })),
    unselect: (names: readonly string[]) =>
      setSelection((old) => ({
        ...old,
        names: old.names.filter((name) => old.folder !== shown || !names.includes(name)),
      })),
  };
}

import dayjs from 'dayjs';
import { type MouseEvent, useState } from 'react';
import { KitIcon, type KitIconName } from '../../../kit/controls/iconFont';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { FileKind, type FileRow, NO_VALUE, type SortKey, sortRows, toSizeText } from './fileRows';

export enum FileViewType {
  card = 0,
  list = 1,
}

interface FileTableProps {
  type?: FileViewType;
  fileList?: readonly FileRow[];
  /** The indexes of the selected rows. */
  selectRows?: readonly number[];
  onFolderDoubleClick(name: string): void;
  onSelectRows(index: number, row: FileRow): void;
}

const ICONS: Record<FileKind, KitIconName> = {
  [FileKind.unknown]: 'udisk-model-icon-Unknown',
  [FileKind.folder]: 'udisk-model-folder-fill',
  [FileKind.doc]: 'udisk-model-icon-doc',
  [FileKind.docx]: 'udisk-model-icon-doc',
  [FileKind.pdf]: 'udisk-model-icon-pdf',
  [FileKind.mp4]: 'udisk-model-icon-video',
  [FileKind.xls]: 'udisk-model-icon-xls',
  [FileKind.xlsx]: 'udisk-model-icon-xls',
  [FileKind.zip]: 'udisk-model-icon-zip',
  [FileKind.vprj]: 'udisk-model-icon-vprj',
  [FileKind.vplg]: 'udisk-model-icon-vplg',
  [FileKind.png]: 'udisk-model-icon-Unknown',
  [FileKind.jpg]: 'udisk-model-icon-Unknown',
  [FileKind.bmp]: 'udisk-model-icon-Unknown',
  [FileKind.jpeg]: 'udisk-model-icon-Unknown',
  [FileKind.ppt]: 'udisk-model-icon-ppt',
  [FileKind.pptx]: 'udisk-model-icon-ppt',
  [FileKind.txt]: 'udisk-model-icon-txt',
};

const COLUMNS = [
  ['filePath', 'file-mgt-list-name'],
  ['updateTime', 'file-mgt-file-updatetime'],
  ['type', 'file-mgt-file-type'],
  ['size', 'file-mgt-file-size'],
] as const satisfies readonly (readonly [SortKey, string])[];

/** The files of one folder, as cards or as a table. A click selects a file, and a double-click enters a folder. */
export function FileTable({
  type = FileViewType.card,
  fileList = [],
  selectRows = [],
  onFolderDoubleClick,
  onSelectRows,
}: FileTableProps) {
  const formatMessage = useFormatMessage();
  const [order, setOrder] = useState<{ key: SortKey; isDescending: boolean }>({
    key: 'updateTime',
    isDescending: false,
  });

  const handlersOf = (row: FileRow) => ({
    onClick({ detail }: MouseEvent) {
      // The second click of a double click would take the choice back.
      if (detail > 1) return;
      if (!row.isDir) onSelectRows(row.index, row);
      // This is a press of the Enter key, which cannot come twice like a click.
      else if (detail === 0) onFolderDoubleClick(row.filePath);
    },
    onDoubleClick: () => row.isDir && onFolderDoubleClick(row.filePath),
  });

  if (type === FileViewType.card) {
    return (
      <div className="file-cards">
        {fileList.map((row) => (
          <button
            key={row.filePath}
            type="button"
            className="file"
            title={row.filePath}
            aria-pressed={selectRows.includes(row.index)}
            {...handlersOf(row)}
          >
            <FileSign row={row} />
            <span>{row.filePath}</span>
          </button>
        ))}
      </div>
    );
  }

  function describeKind({ type: kind, isDir, isImage }: FileRow): string {
    if (isDir) return formatMessage({ id: 'file-mgt-file-folder' });
    if (kind === FileKind.unknown) return NO_VALUE;
    return isImage ? `${kind.toUpperCase()} ${formatMessage({ id: 'file-mgt-file-img' })}` : kind.toUpperCase();
  }

  return (
    <table className="file-list">
      <thead>
        <tr>
          {COLUMNS.map(([key, id]) => {
            const isSorted = order.key === key;
            const direction = order.isDescending ? 'descending' : 'ascending';
            return (
              <th key={key} aria-sort={isSorted ? direction : undefined}>
                <button type="button" onClick={() => setOrder({ key, isDescending: isSorted && !order.isDescending })}>
                  {formatMessage({ id })}
                  {isSorted && <KitIcon type={order.isDescending ? 'icon-down' : 'icon-up'} />}
                </button>
              </th>
            );
          })}
        </tr>
      </thead>
      <tbody>
        {sortRows(fileList, order.key, order.isDescending).map((row) => (
          <tr key={row.filePath} aria-selected={selectRows.includes(row.index)} {...handlersOf(row)}>
            <td>
              <button type="button" className="file" title={row.filePath}>
                <FileSign row={row} />
                <span className="ellipsis">{row.filePath}</span>
              </button>
            </td>
            <td>{row.updateTime ? dayjs(row.updateTime).format('YYYY-MM-DD HH:mm') : ''}</td>
            <td>{describeKind(row)}</td>
            <td>{row.isDir ? NO_VALUE : toSizeText(row.size)}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

/**
 * The largest picture of which a small one is drawn, in pixels. The browser decodes it whole, and several at once, so a
 * folder of larger ones would take all the memory.
 */
const MOST_PIXELS = 8192 ** 2;
const isSmall = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight <= MOST_PIXELS;

/** A small picture of a file, or the icon of its kind where there is none to show. */
function FileSign({ row: { isImage, path, type } }: { row: FileRow }) {
  const [state, setState] = useState<'loading' | 'shown' | 'broken'>('loading');
  if (!isImage || state === 'broken') return <KitIcon type={ICONS[type]} />;
  return (
    <img
      src={path}
      alt=""
      loading="lazy"
      draggable={false}
      // The browser decodes what it draws, so nothing is drawn before the size is known.
      style={{ visibility: state === 'shown' ? undefined : 'hidden' }}
      onLoad={({ currentTarget }) => setState(isSmall(currentTarget) ? 'shown' : 'broken')}
      onError={() => setState('broken')}
    />
  );
}

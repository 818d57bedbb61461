import { TableVirtuoso } from 'react-virtuoso';
import { toSizeText } from '../../../api/files/fileRows';
import { CabinetLibraryKind } from '../../../foundation/enums/device';
import { FactList } from '../../../foundation/ui/FactList';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { formatSize } from '../../../foundation/utils/formatTiming';
import { useCabinetRows } from '../useCabinetRows';
import type { LibraryRow } from './BcpLibraryMain';

/** The height of what stands above and below the table. */
const AROUND_TABLE_PX = 85;
const TABLE_HEIGHT_PX = 450;

interface BcpCabinetListViewProps {
  entry: LibraryRow;
  /** The height of the room for the view. The table takes half of it. */
  heightPx?: number;
}

/** The table of the cabinets that are made for a library file. An entry of another kind is described instead. */
export function BcpCabinetListView({ entry, heightPx }: BcpCabinetListViewProps) {
  const formatMessage = useFormatMessage();
  const rows = useCabinetRows([entry.sn]).filter(({ modelName }) => modelName === entry.name);
  if (entry.type !== CabinetLibraryKind.BCP) return <EntryDetails entry={entry} />;
  return (
    <>
      <h3>{entry.name || formatMessage({ id: 'BCP-cabinet-list' })}</h3>
      {rows.length === 0 ? (
        <p className="quiet">{formatMessage({ id: 'maintain-library-uses-none' })}</p>
      ) : (
        <TableVirtuoso
          style={{ height: heightPx ? heightPx / 2 - AROUND_TABLE_PX : TABLE_HEIGHT_PX }}
          data={rows}
          computeItemKey={(_, { cabinetId }) => cabinetId}
          fixedHeaderContent={() => (
            <tr>
              <th>{formatMessage({ id: 'cabinet-location' })}</th>
              <th>{formatMessage({ id: 'cabinet-receiving-card-model' })}</th>
              <th>{formatMessage({ id: 'cabinet-current-version' })}</th>
            </tr>
          )}
          itemContent={(_, row) => (
            <>
              <td>{row.position}</td>
              <td>{row.receivingCardModelName}</td>
              <td>{row.version}</td>
            </>
          )}
        />
      )}
    </>
  );
}

function EntryDetails({ entry: { name, version, size, width, height } }: { entry: LibraryRow }) {
  const facts = [
    ['led-cabinet-bcp-name', name],
    ['led-cabinet-bcp-version', version],
    ['led-cabinet-bcp-resolution', formatSize({ width, height })],
    ['file-mgt-file-size', size > 0 && toSizeText(size)],
  ] as const;
  return <FactList className="cabinet-facts" facts={facts} />;
}

import { Checkbox } from 'antd';
import { TableVirtuoso } from 'react-virtuoso';
import { toggleEntry } from '../../../common/toggleEntry';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { StateMark, type Tone } from '../../../kit/controls/smallControls';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { DeviceBusinessState } from '../../foundation/enums/device';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import {
  type CabinetMaintenanceRow,
  type FormatPainter,
  FormatReadState,
  getCabinetRowStatus,
  getCabinetRowStyle,
  isAnyBusy,
  isSelectable,
  selectAllCabinets,
} from './cabinetRows';
import { MaintainTableFooter } from './MaintainTableFooter';

interface CabinetTableProps {
  /** The cabinets that the search shows. */
  rows: readonly CabinetMaintenanceRow[];
  totalCount: number;
  selected: ReadonlySet<string>;
  painter: FormatPainter;
  onSelect(selected: ReadonlySet<string>): void;
  onChooseSource(row: CabinetMaintenanceRow): void;
  onDetails(row: CabinetMaintenanceRow): void;
}

const STATES: Record<UpgradeState, [labelId: MessageId, tone: Tone]> = {
  [UpgradeState.normal]: ['cabinet-online', 'good'],
  [UpgradeState.default]: ['cabinet-unoperation', 'quiet'],
  [UpgradeState.waiting]: ['cabinet-waiting', 'active'],
  [UpgradeState.progressing]: ['cabinet-upgrading', 'active'],
  [UpgradeState.fail]: ['cabinet-upgrade-fail', 'error'],
  [UpgradeState.unknown]: ['cabinet-outcome-unknown', 'attention'],
  [UpgradeState.finish]: ['cabinet-upgrade-success', 'good'],
  [UpgradeState.restart]: ['cabinet-restart', 'active'],
  [UpgradeState.formatProgressing]: ['cabinet-setting-reading', 'active'],
  [UpgradeState.formatFinish]: ['cabinet-read-complete', 'active'],
  [UpgradeState.formatUpgradeFinish]: ['cabinet-format-upgrade-success', 'good'],
};

const COLUMNS = [
  ['cabinet-productor', 'manufacturer'],
  ['cabinet-modelName', 'modelName'],
  ['cabinet-receiving-card-model', 'receivingCardModelName'],
  ['cabinet-receiving-card-version', 'version'],
  ['cabinet-belong-equipment', 'deviceName'],
  ['cabinet-belong-card', 'cardName'],
  ['cabinet-deviceip', 'ip'],
  ['cabinet-location', 'position'],
] as const satisfies readonly (readonly [MessageId, keyof CabinetMaintenanceRow])[];

export const NO_VALUE = '- -';

/** Names the state of a cabinet. With the format painter on, a failure is that of copying settings. */
const getStateLabelId = (state: UpgradeState, { isOn }: FormatPainter): MessageId =>
  isOn && state === UpgradeState.fail ? 'cabinet-format-upgrade-fail' : STATES[state][0];

/** The table of the cabinets. Only the rows in view are drawn: a wall has thousands of cabinets. */
export function CabinetTable(props: CabinetTableProps) {
  const { rows, totalCount, selected, painter, onSelect, onChooseSource, onDetails } = props;
  const formatMessage = useFormatMessage();
  const choosesSource = painter.isOn && painter.reading === FormatReadState.unknown;
  const isBusy = isAnyBusy(rows);
  const selectable = rows.filter((row) => isSelectable(row, painter));
  const isAll = selectable.length > 0 && selectable.every(({ cabinetId }) => selected.has(cabinetId));

  const reasons = {
    plain: undefined,
    'different-type': 'maintain-other-model',
    disabled: 'maintain-device-busy',
  } as const;
  const explain = (row: CabinetMaintenanceRow) => {
    const reason = row.status === UpgradeState.restart ? undefined : reasons[getCabinetRowStyle(row, painter)];
    return reason && formatMessage({ id: reason });
  };

  return (
    <>
      <TableVirtuoso
        className="maintain-table"
        data={rows}
        computeItemKey={(_, { cabinetId }) => cabinetId}
        fixedHeaderContent={() => (
          <tr>
            <th>
              <Checkbox
                aria-label={formatMessage({ id: 'maintain-select-all' })}
                checked={isAll}
                indeterminate={!isAll && selected.size > 0}
                disabled={choosesSource || selectable.length === 0 || isBusy}
                title={isBusy ? formatMessage({ id: 'maintain-device-busy' }) : undefined}
                onChange={({ target }) => onSelect(selectAllCabinets(target.checked, rows, selected, painter))}
              />
            </th>
            <th>{formatMessage({ id: 'cabinet-status' })}</th>
            {COLUMNS.map(([id]) => (
              <th key={id}>{formatMessage({ id })}</th>
            ))}
            <th>{formatMessage({ id: 'cabinet-setting' })}</th>
          </tr>
        )}
        itemContent={(_, row) => {
          const state = getCabinetRowStatus(row, painter);
          const look = getCabinetRowStyle(row, painter);
          const isAway = state === UpgradeState.normal && row.deviceStatus === DeviceBusinessState.invalidState;
          return (
            <>
              <td data-cabinet={row.cabinetId} data-look={look}>
                {choosesSource ? (
                  <KitButton size="small" disabled={look === 'disabled'} onClick={() => onChooseSource(row)}>
                    {formatMessage({ id: 'common-action-select' })}
                  </KitButton>
                ) : (
                  <Checkbox
                    aria-label={row.position}
                    checked={selected.has(row.cabinetId)}
                    disabled={!isSelectable(row, painter)}
                    onChange={() => onSelect(new Set(toggleEntry([...selected], row.cabinetId)))}
                  />
                )}
              </td>
              <td data-look={look} className="status">
                <StateMark tone={isAway ? 'quiet' : STATES[state][1]} title={explain(row)}>
                  {formatMessage({ id: isAway ? 'offline' : getStateLabelId(state, painter) })}
                </StateMark>
              </td>
              {COLUMNS.map(([id, field]) => (
                <td key={id} data-look={look} title={String(row[field])}>
                  {row[field] === '' ? NO_VALUE : row[field]}
                </td>
              ))}
              <td data-look={look}>
                <KitButton size="small" type="text" onClick={() => onDetails(row)}>
                  {formatMessage({ id: 'cabinet-detail' })}
                </KitButton>
              </td>
            </>
          );
        }}
      />
      <MaintainTableFooter allNum={totalCount} selectedNum={selected.size} />
    </>
  );
}

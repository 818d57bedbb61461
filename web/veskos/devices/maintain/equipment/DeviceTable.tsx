import { Checkbox } from 'antd';
import { type ReactNode, useState } from 'react';
import { TableVirtuoso } from 'react-virtuoso';
import { useStore } from 'zustand';
import { toggleEntry } from '../../../../common/toggleEntry';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { StateMark } from '../../../../kit/controls/smallControls';
import { type MaintainDeviceRow, useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { listFailedChecks } from '../../home/condition/cardStates';
import { MaintainTableFooter } from '../MaintainTableFooter';
import { findRowObstacle, getCellText, isTaskShown } from './maintainRows';
import { ColumnFilter } from './TableFilterIcon';
import { getOperateResultMessage, UpgradeProgressText } from './UpgradeProgressText';

interface DeviceTableProps {
  /** The rows that search and filter let through, the cards of folded devices included. */
  rows: readonly MaintainDeviceRow[];
  deviceCount: number;
  models: readonly string[];
  /** The models to which the operator has narrowed the table. None means all. */
  shownModels: readonly string[];
  ticked: ReadonlySet<string>;
  onTick(ticked: ReadonlySet<string>): void;
  /** Draws the buttons for what can be done with one device alone. */
  renderActions(row: MaintainDeviceRow): ReactNode;
}

const COLUMNS = [
  ['device-info-base-name', 'deviceName'],
  ['device-colunms-mode', 'deviceTypeName'],
  ['device-colunms-ip', 'ip'],
  ['device-info-base-sn', 'sn'],
  ['device-info-base-firmwareVersion', 'version'],
  ['maintain-database-version', 'dataVersion'],
] as const satisfies readonly (readonly [MessageId, keyof MaintainDeviceRow])[];

/** The table of the devices, each with its cards below it once it is unfolded. Only the rows in view are drawn. */
export function DeviceTable({
  rows,
  deviceCount,
  models,
  shownModels,
  ticked,
  onTick,
  renderActions,
}: DeviceTableProps) {
  const formatMessage = useFormatMessage();
  const [unfolded, setUnfolded] = useState<readonly string[]>([]);
  const shown = rows.filter(({ isSubCard, sn }) => !isSubCard || unfolded.includes(sn));
  const tickable = rows.filter((row) => !row.isSubCard && !findRowObstacle(row));
  const isAll = tickable.length > 0 && tickable.every(({ key }) => ticked.has(key));

  return (
    <>
      <TableVirtuoso
        className="maintain-table"
        data={shown}
        computeItemKey={(_, { key }) => key}
        fixedHeaderContent={() => (
          <tr>
            <th>
              <Checkbox
                aria-label={formatMessage({ id: 'maintain-select-all' })}
                checked={isAll}
                indeterminate={!isAll && ticked.size > 0}
                disabled={tickable.length === 0}
                onChange={({ target }) => onTick(new Set(target.checked ? tickable.map(({ key }) => key) : []))}
              />
            </th>
            {COLUMNS.map(([id, field]) => (
              <th key={id}>
                {formatMessage({ id })}
                {field === 'deviceTypeName' && (
                  <ColumnFilter
                    label={formatMessage({ id })}
                    options={models}
                    value={shownModels}
                    onChange={(value) => useDeviceMaintainStore.setState({ filteredValue: value })}
                  />
                )}
              </th>
            ))}
            <th>{formatMessage({ id: 'cabinet-status' })}</th>
            <th>{formatMessage({ id: 'device-upgrade-operate' })}</th>
          </tr>
        )}
        itemContent={(_, row) => {
          const obstacle = findRowObstacle(row);
          const reason = obstacle && formatMessage({ id: obstacle });
          return (
            <>
              <td data-maintain={row.key} data-row-kind={row.isSubCard ? 'card' : 'device'} title={reason}>
                <Checkbox
                  aria-label={row.deviceName}
                  checked={ticked.has(row.key)}
                  disabled={obstacle !== undefined}
                  onChange={() => onTick(new Set(toggleEntry([...ticked], row.key)))}
                />
              </td>
              {COLUMNS.map(([id, field]) => {
                const value = getCellText(row, field);
                return (
                  <td key={id} title={value}>
                    {field !== 'deviceName' ? (
                      value
                    ) : row.isSubCard ? (
                      <span className="card-name">{value}</span>
                    ) : (
                      <span className="name">
                        <KitButton
                          type="text"
                          size="small"
                          aria-label={formatMessage({ id: 'maintain-show-cards' }, { name: value })}
                          aria-expanded={unfolded.includes(row.sn)}
                          icon={
                            <KitIcon
                              type={unfolded.includes(row.sn) ? 'icon-arrow-down-s-line' : 'icon-arrow-right-s-line'}
                            />
                          }
                          onClick={() => setUnfolded(toggleEntry(unfolded, row.sn))}
                        />
                        <span className="ellipsis">{value}</span>
                      </span>
                    )}
                  </td>
                );
              })}
              <td className="status">
                <RowState row={row} reason={reason} />
              </td>
              <td>{renderActions(row)}</td>
            </>
          );
        }}
      />
      <MaintainTableFooter allNum={deviceCount} selectedNum={ticked.size} />
    </>
  );
}

/** Says what a row is busy with, or else why it cannot be ticked. */
function RowState({ row, reason }: { row: MaintainDeviceRow; reason: string | undefined }) {
  const formatMessage = useFormatMessage();
  const task = useStore(useDeviceMaintainStore, ({ upgradeProgress }) => upgradeProgress[row.key]);
  const inspection = useStore(useDeviceMaintainStore, ({ inspections }) =>
    row.isSubCard ? undefined : inspections[row.sn],
  );
  const textId = task && isTaskShown(row, task) && getOperateResultMessage(task.operateType, task.result);
  if (textId) return <UpgradeProgressText upgradeInfo={task} resultDescription={formatMessage({ id: textId })} />;
  if (inspection?.isRunning) {
    return <StateMark tone="active">{formatMessage({ id: 'device-upgrade-self-checking' })}</StateMark>;
  }
  if (reason) return <StateMark tone="quiet">{reason}</StateMark>;
  if (!inspection) return <StateMark tone="good">{formatMessage({ id: 'device-state-online' })}</StateMark>;
  if (!inspection.result) {
    return <StateMark tone="error">{formatMessage({ id: 'device-upgrade-self-checking-fail' })}</StateMark>;
  }
  const hasFaults = listFailedChecks(inspection.result).length > 0;
  return (
    <StateMark tone={hasFaults ? 'error' : 'good'}>
      {formatMessage({ id: `device-upgrade-self-checking-${hasFaults ? 'abnormal' : 'success'}` })}
    </StateMark>
  );
}

import { type ComponentType, useMemo, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import type { KitIconName } from '../../../../kit/controls/iconFont';
import { SearchInput } from '../../../../kit/controls/textInputs';
import { toast } from '../../../../kit/toast/toast';
import { type MaintainDeviceRow, NO_INSPECTION, useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { setSelectedDevice, untickRows, useDeviceUpgradePageStore } from '../../../api/stores/deviceUpgrade';
import { hasSenderCardSupport } from '../../../device/cards/senderCardSupport';
import { ROUTES } from '../../../foundation/config/routes';
import { DeviceOperateType } from '../../../foundation/enums/tasks';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { Toolbar } from '../../../foundation/ui/Toolbar';
import { DiagnosticsDialog } from '../../home/notices/DiagnosticsDialog';
import { listScreensAtStake } from '../../settings/ScreensAtStake';
import { useDeviceMaintainOnOffLine } from '../firmware/useDeviceMaintainOnOffLine';
import { type BegunWork, BegunWorkOverlay } from './BegunWorkOverlay';
import { DeviceTable } from './DeviceTable';
import { inspectDevices } from './deviceTasks';
import { exportDeviceLogs, exportSoftwareLog } from './exportLogs';
import { MaintainOperateItem } from './MaintainOperateItem';
import {
  InspectDevicesDialog,
  type MaintainDialogProps,
  ResetDevicesDialog,
  RestartDevicesDialog,
  UpgradeDialog,
} from './maintainDialogs';
import { findRowObstacle, hasNoEqualsSign, matchesSearch } from './maintainRows';
import { SenderCardTestModal } from './SenderCardTestModal';
import { useMaintainRows } from './useMaintainRows';

type Dialog = ComponentType<MaintainDialogProps>;

/** The tab with every device that was found, also those of other projects, and with what can be done to them. */
export function DeviceMaintenance() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const rows = useMaintainRows();
  const chosenModels = useStore(useDeviceMaintainStore, (state) => state.filteredValue);
  const inspectSn = useStore(useDeviceMaintainStore, (state) => state.inspectSn);
  const inspectSourceData = useStore(useDeviceMaintainStore, (state) => state.inspectSourceData);
  const [search, setSearch] = useState('');
  const ticked = useDeviceUpgradePageStore(({ selectedDevcie }) => selectedDevcie);
  // The open dialog, with the rows as they were when it opened: the devices become busy while it is still there.
  const [dialog, setDialog] = useState<{ Content: Dialog; rows: readonly MaintainDeviceRow[] }>();
  const [testedSn, setTestedSn] = useState<string>();
  const [begun, setBegun] = useState<BegunWork>();
  const { key: visit } = useLocation();
  useDeviceMaintainOnOffLine();

  const devices = useMemo(() => rows.filter(({ isSubCard }) => !isSubCard), [rows]);
  const models = useMemo(() => [...new Set(devices.map(({ deviceTypeName }) => deviceTypeName))].sort(), [devices]);
  // A model whose last device has gone can no longer be unticked, and hides nothing.
  const shownModels = useMemo(() => chosenModels.filter((model) => models.includes(model)), [chosenModels, models]);
  const shown = useMemo(() => {
    const found = new Set(rows.filter((row) => matchesSearch(row, search)).map(({ sn }) => sn));
    const passing = devices.filter((row) => shownModels.length === 0 || shownModels.includes(row.deviceTypeName));
    const snSet = new Set(passing.flatMap(({ sn }) => (found.has(sn) ? sn : [])));
    return rows.filter(({ sn }) => snSet.has(sn));
  }, [rows, devices, search, shownModels]);
  // The selection leaves out devices that have become busy or are gone.
  const selected = useMemo(() => rows.filter((row) => ticked.has(row.key) && !findRowObstacle(row)), [rows, ticked]);
  const selectedKeys = useMemo(() => new Set(selected.map(({ key }) => key)), [selected]);
  const selectedDevices = selected.filter(({ key }) => hasNoEqualsSign(key));

  const noneTicked = selected.length === 0 ? 'cabinet-refresh-error' : undefined;
  const notForCards = selected.length > selectedDevices.length ? 'maintain-devices-only' : undefined;
  // Rows of devices and of cards cannot be updated together, as a package holds the firmware of one or the other.
  const isMixed = notForCards && selectedDevices.length > 0 ? 'maintain-devices-or-cards' : undefined;

  const operate = (id: MessageId, icon: KitIconName, run: () => void, obstacle?: MessageId) => (
    <MaintainOperateItem
      data-command={id}
      icon={icon}
      text={formatMessage({ id })}
      disabled={obstacle !== undefined}
      title={obstacle && formatMessage({ id: obstacle })}
      cb={() => (obstacle ? toast.info(formatMessage({ id: obstacle })) : run())}
    />
  );
  const cover = (operateType: BegunWork['operateType'], rows: readonly MaintainDeviceRow[]) =>
    setBegun({ operateType, keys: rows.map(({ key }) => key), visit });
  const ask = (Content: Dialog) => () => setDialog({ Content, rows: selected });

  function check(): void {
    if (listScreensAtStake(selectedDevices.map(({ sn }) => sn)).length > 0) {
      setDialog({ Content: InspectDevicesDialog, rows: selectedDevices });
      return;
    }
    untickRows(selectedDevices);
    void inspectDevices(selectedDevices);
  }

  return (
    <section className="device-maintenance" aria-label={formatMessage({ id: 'device-upgrade-equipment' })}>
      <Toolbar label={formatMessage({ id: 'device-upgrade-operate' })}>
        <SearchInput
          className="search"
          placeholder={formatMessage({ id: 'maintain-search-devices' })}
          value={search}
          onChange={setSearch}
        />
        <hr />
        {operate('device-upgrade-version', 'nav-maintain', ask(UpgradeDialog), noneTicked ?? isMixed)}
        {operate('device-upgrade-restart', 'deviceList-refresh', ask(RestartDevicesDialog), noneTicked ?? notForCards)}
        {operate('device-info-reset-title', 'icon-icon_zhongzhi', ask(ResetDevicesDialog), noneTicked ?? notForCards)}
        {operate('device-inspection', 'icon-checkbox-circle-line', check, noneTicked ?? notForCards)}
        {operate(
          'device-log-export-title',
          'project-export',
          () => void exportDeviceLogs(selectedDevices, () => cover(DeviceOperateType.LOGEXPORT, selectedDevices)),
          noneTicked ?? notForCards,
        )}
        <span className="spring" />
        {operate('login-control', 'lock-icon', () => void navigate(ROUTES.userMode))}
        {operate('software-log-export', 'project-export', () => void exportSoftwareLog())}
      </Toolbar>
      {devices.length === 0 ? (
        <NoSelectionView message={formatMessage({ id: 'no-device-discovered-tips' })} />
      ) : (
        <DeviceTable
          rows={shown}
          deviceCount={devices.length}
          models={models}
          shownModels={shownModels}
          ticked={selectedKeys}
          onTick={setSelectedDevice}
          renderActions={(row) => (
            <>
              <InspectionButton row={row} />
              <CardTestButton row={row} onClick={() => setTestedSn(row.sn)} />
            </>
          )}
        />
      )}
      {dialog && (
        <dialog.Content
          rows={dialog.rows}
          onDone={() => {
            untickRows(dialog.rows);
            if (dialog.Content === UpgradeDialog) cover(DeviceOperateType.UPGRADE, dialog.rows);
          }}
          onClose={() => setDialog(undefined)}
        />
      )}
      {begun?.visit === visit && <BegunWorkOverlay work={begun} />}
      <SenderCardTestModal sn={testedSn} visible={testedSn !== undefined} onCancel={() => setTestedSn(undefined)} />
      {inspectSn && (
        <DiagnosticsDialog
          sn={inspectSn}
          result={inspectSourceData}
          onClose={() => useDeviceMaintainStore.setState(NO_INSPECTION)}
        />
      )}
    </section>
  );
}

/** The button that opens what a device has found when it checked itself. */
function InspectionButton({ row: { sn, isSubCard } }: { row: MaintainDeviceRow }) {
  const formatMessage = useFormatMessage();
  const result = useStore(useDeviceMaintainStore, ({ inspections }) => inspections[sn]?.result);
  if (isSubCard || !result) return null;
  return (
    <KitButton
      size="small"
      type="text"
      data-command="results"
      aria-label={formatMessage({ id: 'maintain-inspect-result-title' })}
      onClick={() =>
        useDeviceMaintainStore.setState({ inspectSn: sn, inspectProgress: 100, inspectSourceData: result })
      }
    >
      {formatMessage({ id: 'device-upgrade-detail' })}
    </KitButton>
  );
}

/** The button that tests the sending cards of a device that may have some. */
function CardTestButton({ row, onClick }: { row: MaintainDeviceRow; onClick(): void }) {
  const formatMessage = useFormatMessage();
  const isOffered = useDeviceValue(row.sn, DeviceStoreKey.xml, () => hasSenderCardSupport(row.sn));
  if (row.isSubCard || !isOffered) return null;
  return (
    <KitButton size="small" data-command="card-test" disabled={findRowObstacle(row) !== undefined} onClick={onClick}>
      {formatMessage({ id: 'senderCardTest.title' })}
    </KitButton>
  );
}

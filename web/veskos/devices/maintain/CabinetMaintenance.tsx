/*
 * Puts the cabinets of many devices into one table and offers to refresh, locate, restart, update
 * or format them. The filter picks the devices whose rows are loaded, and the search then narrows
 * only what the table shows. What the user ticked is kept as ids, and the selection that commands
 * work on is derived from those ids and the current rows at each change. Commands that need
 * confirmation open a dialog first; work that runs longer goes on in the presenter, whose shared
 * state brings back progress and the final report.
 */
import { useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { SearchInput } from '../../../kit/controls/textInputs';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import type { MessageId } from '../../foundation/messages/lookup';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { useScreenStore } from '../../screens/stores/screenStore';
import {
  addReport,
  applyFormat,
  type CabinetReport,
  closeReport,
  exitFormat,
  locatePorts,
  readFormat,
  refreshCabinetStatus,
  restartCabinets,
  startFormat,
  useBoxMaintain,
} from './boxMaintainPresenter';
import { CabinetDetailsDialog } from './CabinetDetailsDialog';
import { CabinetReportDialog } from './CabinetReportDialog';
import { CabinetTable } from './CabinetTable';
import { CabinetUpdateGuard } from './CabinetUpdateGuard';
import { ChosenCabinets } from './ChosenCabinets';
import {
  type CabinetMaintenanceRow,
  type DeviceFilter,
  FormatReadState,
  getCabinetDeviceSns,
  isRunning,
  isSelectable,
} from './cabinetRows';
import { BcpLibraryMain } from './library/BcpLibraryMain';
import { UpdateCabinetsDialog } from './UpdateCabinetsDialog';
import { useCabinetRows } from './useCabinetRows';
import { useStopLocating } from './useStopLocating';

/**
 * One state holds the open dialog, so these exclude each other. The details and the report have
 * their own state and can appear independently.
 */
type DialogKind = 'restart' | 'update' | 'format' | 'exitFormat' | 'library';

/**
 * Screens and devices share one select box whose values are plain strings; this prefix tells a
 * screen's id from a device's sn.
 */
const SCREEN_PREFIX = 'screen ';
/**
 * A shared constant, so that falling back to it on each render does not give the memo for the rows
 * a new filter.
 */
const NO_FILTER: DeviceFilter = { mode: 'device', snList: [] };

/** The tab with the cabinets of all devices in one table, and what can be done to them. */
export function CabinetMaintenance() {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const screens = useScreenStore(({ screenList }) => screenList);
  const { painter, refreshingSns, located, report } = useBoxMaintain();
  // Holds the choice as it was made, even when it no longer applies. Should the screen or device
  // come back, the filter takes effect again.
  const [wanted, setFilter] = useState<DeviceFilter>(NO_FILTER);
  // A screen that has been deleted no longer narrows the table, nor do devices that have left.
  const isGone =
    wanted.mode === 'screen'
      ? !screens.some(({ id }) => id === wanted.guids[0])
      : !devices.some(({ sn }) => wanted.snList.includes(sn));
  // An empty choice of devices counts as gone too and ends up here with the same result. Of
  // several chosen devices, one that is still listed is enough to keep the filter.
  const filter = isGone ? NO_FILTER : wanted;
  const [search, setSearch] = useState('');
  // Raw ids as ticked. They may belong to cabinets that are busy, filtered out or gone, so
  // commands use the derived selection below instead.
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  const [dialog, setDialog] = useState<DialogKind>();
  const [detailed, setDetailed] = useState<CabinetMaintenanceRow>();
  useStopLocating();
  // When a project ends on a device, its cabinets are forgotten for good and not just left out for
  // a while. The match relies on ids that begin with the sn and an underscore; the underscore
  // keeps "A1" from also clearing cabinets of "A12".
  useProjectEnd(
    devices.map(({ sn }) => sn),
    (sn) => setChosen((old) => new Set([...old].filter((cabinetId) => !cabinetId.startsWith(`${sn}_`)))),
  );

  // The memo hands over the same array until the filter, the devices or the screens change.
  const rows = useCabinetRows(useMemo(() => getCabinetDeviceSns(filter, devices, screens), [filter, devices, screens]));
  // Only the table gets the searched rows. The selection is taken from all rows, so a ticked
  // cabinet that the search hides is still part of a restart or an update.
  const shown = useMemo(() => searchRows(rows, search), [rows, search]);
  // The selection leaves out cabinets that have become busy or are gone.
  const selected = useMemo(
    () => rows.filter((row) => chosen.has(row.cabinetId) && isSelectable(row, painter)),
    [rows, chosen, painter],
  );
  const selectedIds = useMemo(() => new Set(selected.map(({ cabinetId }) => cabinetId)), [selected]);
  const isAtWork = rows.some(isRunning);
  // Serves as both switch and explanation: a text disables a command and becomes its tooltip, and
  // undefined enables it.
  const nothingChosen = selected.length === 0 ? formatMessage({ id: 'cabinet-refresh-error' }) : undefined;

  // The length check is needed because every() is true for an empty list, which would show the
  // button as pressed with nothing chosen.
  const isLocated = selected.length > 0 && selected.every(({ sn, netportID }) => located[sn]?.includes(netportID));

  // Refreshes the selected cabinets, or all rows if none is selected. Cabinets are grouped into
  // distinct slots per device: rows on A with slots 1, 1 and 2 and one on B with slot 1 become A:
  // [1, 2] and B: [1].
  function refresh(): void {
    const slots = new Map<string, number[]>();
    for (const { sn, slotID } of selected.length > 0 ? selected : rows) {
      slots.set(sn, [...new Set([...(slots.get(sn) ?? []), slotID])]);
    }
    refreshCabinetStatus(slots);
  }

  // Takes a cabinet as the source of the format. The ticks are cleared before the read starts, so
  // the targets have to be chosen afresh for this source.
  async function chooseSource(row: CabinetMaintenanceRow): Promise<void> {
    setChosen(new Set());
    const failure = await readFormat(row);
    if (failure) toast.error(formatMessage({ id: 'cabinet-get-setting-err' }));
  }

  /** The dialog closes at once: the rows show how it goes on, and the report says how it ended. */
  function run(operation: Promise<CabinetReport>): undefined {
    // The promise is not returned, so the dialog's act is done as soon as the work has been
    // started.
    void operation.then(addReport);
  }

  // Success stays silent. The reasons are shown one per line; if there are failures without any
  // reason, a general message stands in.
  async function restart(): Promise<void> {
    const { failNum, reasons } = await restartCabinets(selected);
    if (failNum > 0 || reasons.length > 0)
      toast.error(reasons.join('\n') || formatMessage({ id: 'operation-failed-tip' }));
  }

  // Builds a toolbar button whose message id is also its data-command, by which the tests find it.
  // Any obstacle other than undefined disables the button.
  const command = (id: MessageId, onClick: () => void, obstacle: string | undefined) => (
    <KitButton data-command={id} disabled={obstacle !== undefined} title={obstacle} onClick={onClick}>
      {formatMessage({ id })}
    </KitButton>
  );
  // The format can be applied only once the source has been read; until then the button asks for a
  // source, even if cabinets are ticked.
  const isFormatRead = painter.reading === FormatReadState.formatReadingFinish;
  const close = () => setDialog(undefined);

  return (
    <section className="cabinet-maintenance" aria-label={formatMessage({ id: 'box-maintenance' })}>
      <Toolbar label={formatMessage({ id: 'cabinet-setting' })}>
        <SelectWithSuffix
          className="device-filter"
          mode="multiple"
          allowClear
          maxTagCount="responsive"
          aria-label={formatMessage({ id: 'cabinet-belong-equipment' })}
          placeholder={formatMessage({ id: 'cabinet-belong-equipment' })}
          value={filter.mode === 'device' ? [...filter.snList] : filter.guids.map((guid) => SCREEN_PREFIX + guid)}
          options={[
            {
              label: formatMessage({ id: 'cabinet-belong-equipment' }),
              options: devices.map(({ sn, deviceName }) => ({ value: sn, label: deviceName })),
            },
            {
              label: formatMessage({ id: 'frame-nav-screens' }),
              options: screens.map(({ id, name }) => ({ value: SCREEN_PREFIX + id, label: name })),
            },
          ]}
          onChange={(values: string[]) => setFilter(toFilter(values))}
        />
        <SearchInput
          className="search"
          placeholder={formatMessage({ id: 'maintain-search' })}
          value={search}
          onChange={setSearch}
        />
        <hr />
        <KitButton
          data-command="cabinet-refresh"
          loading={refreshingSns.size > 0}
          disabled={rows.length === 0 || isAtWork}
          onClick={refresh}
        >
          {formatMessage({ id: refreshingSns.size > 0 ? 'cabinet-refreshing' : 'cabinet-refresh' })}
        </KitButton>
        <KitButton
          data-command="cabinet-position"
          aria-pressed={isLocated}
          type={isLocated ? 'primary' : 'default'}
          disabled={nothingChosen !== undefined}
          title={nothingChosen}
          onClick={() => void locatePorts(selected, !isLocated)}
        >
          {formatMessage({ id: 'cabinet-position' })}
        </KitButton>
        {command('cabinet-restart', () => setDialog('restart'), nothingChosen)}
        {command('cabinet-upgrade', () => setDialog('update'), nothingChosen)}
        <hr />
        {!painter.isOn &&
          command(
            'cabinet-format-painter',
            startFormat,
            isAtWork ? formatMessage({ id: 'cabinet-upgrade-busy' }) : undefined,
          )}
        {painter.isOn && (
          <>
            {command(
              'start-format',
              () => setDialog('format'),
              isFormatRead ? nothingChosen : formatMessage({ id: 'maintain-choose-source' }),
            )}
            {command('exit-format', () => setDialog('exitFormat'), undefined)}
          </>
        )}
        <span className="spring" />
        <KitButton data-command="box-magazine" onClick={() => setDialog('library')}>
          {formatMessage({ id: 'box-magazine' })}
        </KitButton>
      </Toolbar>
      {painter.isOn && !isFormatRead && (
        <p className="hint" role="status">
          {formatMessage({
            id: painter.reading === FormatReadState.unknown ? 'maintain-choose-source' : 'cabinet-setting-reading',
          })}
        </p>
      )}
      {rows.length === 0 ? (
        <NoSelectionView message={describeEmpty('maintain-no-cabinets')} />
      ) : (
        <CabinetTable
          rows={shown}
          totalCount={rows.length}
          selected={selectedIds}
          painter={painter}
          onSelect={setChosen}
          onChooseSource={chooseSource}
          onDetails={setDetailed}
        />
      )}

      {dialog === 'restart' && (
        <ActionDialog
          titleId="cabinet-restart"
          okId="cabinet-restart-info-yes"
          isDangerous
          obstacle={nothingChosen}
          act={async () => void restart()}
          onClose={close}
        >
          <p>{formatMessage({ id: 'cabinet-restart-info' })}</p>
          <ChosenCabinets cabinets={selected} />
        </ActionDialog>
      )}
      {dialog === 'update' && <UpdateCabinetsDialog rows={selected} onReport={addReport} onClose={close} />}
      {dialog === 'format' && (
        <ActionDialog
          titleId="cabinet-format-painter"
          obstacle={nothingChosen}
          act={async () => run(applyFormat(selected))}
          onClose={close}
        >
          <p>{formatMessage({ id: 'cabinet-format-upgrade' })}</p>
          <ChosenCabinets cabinets={selected} messageId="project-import-on-air" />
        </ActionDialog>
      )}
      {dialog === 'exitFormat' && (
        <ActionDialog titleId="cabinet-format-painter" act={async () => void exitFormat()} onClose={close}>
          <p>{formatMessage({ id: 'exit-format-info' })}</p>
        </ActionDialog>
      )}
      {dialog === 'library' && <BcpLibraryMain onClose={close} />}
      {detailed && <CabinetDetailsDialog row={detailed} onClose={() => setDetailed(undefined)} />}
      {report && <CabinetReportDialog report={report} onClose={closeReport} />}
      <CabinetUpdateGuard />
    </section>
  );
}

/**
 * Reads the choice of the filter. The newest part of it decides: a screen stands alone, and devices can be combined.
 */
function toFilter(values: readonly string[]): DeviceFilter {
  // The last value is taken as the newest. With A chosen, adding screen 5 gives ["A", "screen 5"],
  // and only the screen remains. Adding B after that gives ["screen 5", "B"], and the screen is
  // dropped. A cleared box has no newest value and yields an empty device list, which means no
  // filter.
  const newest = values.at(-1);
  if (newest?.startsWith(SCREEN_PREFIX)) return { mode: 'screen', guids: [newest.slice(SCREEN_PREFIX.length)] };
  return { mode: 'device', snList: values.filter((value) => !value.startsWith(SCREEN_PREFIX)) };
}

/**
 * The literal types let row[field] be checked as text, so a field added here has to be a string in
 * every row.
 */
const SEARCHED = [
  ...(['manufacturer', 'modelName', 'receivingCardModelName'] as const),
  ...(['version', 'deviceName', 'ip', 'position'] as const),
];

/**
 * Ignores case and outer blanks, and looks for the whole text within a single field, so words
 * spread over two fields do not match. A blank search returns the very same array.
 */
function searchRows(rows: readonly CabinetMaintenanceRow[], search: string): readonly CabinetMaintenanceRow[] {
  const wanted = search.trim().toLowerCase();
  return wanted ? rows.filter((row) => SEARCHED.some((field) => row[field].toLowerCase().includes(wanted))) : rows;
}

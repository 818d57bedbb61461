/*
 * Lists the live backgrounds of the activated screen and offers to select, edit and delete them.
 * `LiveBkgList` holds two independent sets of keys, the ticked ones and those about to be deleted,
 * and passes them down to the tools, cards and question. Cards and toolbar both delete by filling
 * the second set, which opens the question; its confirmation calls `deleteLiveBKGSource`. Both
 * sets are checked against the stored list, so an entry that disappears loses its tick and its
 * question.
 */
import { Alert, Checkbox } from 'antd';
import { ListChecks, Pencil } from 'lucide-react';
import { toggleEntry } from '../../../../common/toggleEntry';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { hasBusyDevice } from '../../../device/capabilities/obstacles';
import { useEmptyText } from '../../../device/hooks/useEmptyText';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { getScreenLayers } from '../../../device/layerRules/layerLookup';
import { ConfigManage } from '../../../foundation/config/configManage';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType } from '../../../foundation/enums/source';
import { businessLogger } from '../../../foundation/logging/logger';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { DeviceKey } from '../../../foundation/types/deviceKey';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { IconButton } from '../../../foundation/ui/IconButton';
import { leaveEdit } from '../../../foundation/ui/leaveEdit';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTicks } from '../../../foundation/ui/useTicks';
import { areAllTicked, tickShown } from '../../../foundation/utils/tickShown';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { enterEditLiveBKGMode } from '../../../layers/liveBkg/editLiveBkg';
import { isEditingLiveBkg, type KeptLiveBkg, useLiveBkgEditStore } from '../../../layers/liveBkg/liveBkgEditStore';
import { deleteLiveBKGSource } from '../../../layers/liveBkg/saveLiveBkg';
import { canvasHostAtom } from '../../canvas/canvasHost';
import { NoSourceTip } from '../NoSourceTip';
import { LiveBkgSourceCard } from './LiveBkgSourceCard';
import './liveBkgList.css';

/** The live backgrounds of the activated screen, to be dropped on it, renamed, deleted and edited. */
export function LiveBkgListPanel({ search }: { search: string }) {
  // Without a screen, or with one that has no outputs, a tip takes the place of the list.
  const screen = useEditorStore(({ activatedScreenData }) => activatedScreenData);
  if (!screen || screen.mosaic.outputs.length === 0) return <NoSourceTip sourceText={LayerSourceTabLabel.LiveBKG} />;
  // The key ends all choices and questions with their screen, as the device of the next one may use the same ids.
  return <LiveBkgList key={screen.guid} screen={screen} search={search} />;
}

/** Names a live background by its device as well, as two devices of a screen may use the same id. */
const toKey = ({ sn, id }: DeviceKey) => `${sn} ${id}`;

/**
 * Search and order concern only what is shown. Ticks and the question go by the stored list, so
 * typing a search neither unticks anything nor closes the question.
 */
function LiveBkgList({ screen, search }: { screen: ScreenRecord; search: string }) {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText(screen.snList);
  // One busy device of the screen blocks the tools and cards for the whole list.
  const isBusy = useEditorStore(({ activeScreenDeviceInfo }) => hasBusyDevice(activeScreenDeviceInfo));
  const stored = useLiveBkgEditStore(({ currentScreenLiveBkgList }) => currentScreenLiveBkgList);
  /** The keys of the ticked live backgrounds in the selection mode, and otherwise undefined. */
  const [selectedKeys, select] = useTicks(stored.map(toKey));
  // Kept apart from the ticks, so that deleting from a single card works without the selection
  // mode and leaves existing ticks alone.
  const [doomedKeys, askToDelete] = useTicks(stored.map(toKey));
  // Looked up in the stored list at each render. Once none of the entries is left, the list is
  // empty and the question closes by itself.
  const doomed = stored.filter((item) => doomedKeys?.includes(toKey(item)));

  // Ends the selection mode and the question together, as both refer to entries of these devices.
  useProjectEnd(screen.snList, () => {
    select(undefined);
    askToDelete(undefined);
  });
  // Upper and lower case count the same, and an empty search matches every name. Entries with
  // equal serials keep their stored order, since the sort is stable.
  const items = stored
    .filter(({ name }) => name.toLowerCase().includes(search.toLowerCase()))
    .toSorted((a, b) => a.serial - b.serial);
  // Doubles as the flag: the controls below are disabled exactly when there is a text to explain
  // it.
  const busyTip = isBusy ? formatMessage({ id: 'device-is-busy' }) : undefined;

  // Does nothing outside the selection mode, where there are no keys to toggle.
  const toggle = (item: KeptLiveBkg) => selectedKeys && select(toggleEntry(selectedKeys, toKey(item)));

  return (
    <div className="live-bkg-list-container">
      <div className="live-bkg-operates">
        {selectedKeys ? (
          <SelectionTools
            items={items}
            selectedKeys={selectedKeys}
            select={select}
            busyTip={busyTip}
            onDelete={() => askToDelete(selectedKeys)}
          />
        ) : (
          <ListTools busyTip={busyTip} onSelect={() => select([])} />
        )}
      </div>
      {items.length === 0 ? (
        <NoSelectionView
          icon="icon-information-line"
          message={describeEmpty(search ? 'search-data-empty' : 'livebkg-source-no-data')}
        />
      ) : (
        <ul data-is-big={ConfigManage.getExpandCfg()?.isBigConsole}>
          {items.map((item) => (
            <LiveBkgSourceCard
              key={toKey(item)}
              item={item}
              screen={screen}
              obstacle={busyTip}
              choice={selectedKeys && { isChosen: selectedKeys.includes(toKey(item)), onToggle: () => toggle(item) }}
              onDelete={() => askToDelete([toKey(item)])}
            />
          ))}
        </ul>
      )}
      {doomed.length > 0 && <DeleteDialog screen={screen} doomed={doomed} onClose={() => askToDelete(undefined)} />}
    </div>
  );
}

/**
 * The tools outside the selection mode. Editing has more conditions than selecting: the canvas
 * must be there, and no live background may be in editing already.
 */
function ListTools({ busyTip, onSelect }: { busyTip: string | undefined; onSelect(): void }) {
  const formatMessage = useFormatMessage();
  // Editing takes place on the canvas, so the button waits until a host for it is known.
  const isReady = useAtomValue(canvasHostAtom) !== undefined;
  const isEditing = useEditorStore(isEditingLiveBkg);
  const busy = { title: busyTip, disabled: busyTip !== undefined };
  return (
    <>
      <KitButton
        size="small"
        icon={<Pencil size={14} aria-hidden />}
        title={busyTip}
        disabled={busyTip !== undefined || !isReady || isEditing}
        onClick={() => {
          // The entry into the edit mode is handed to `leaveEdit` as a callback instead of being
          // called here, so that `leaveEdit` decides when it runs.
          businessLogger.debug('编辑liveBKG源');
          leaveEdit(enterEditLiveBKGMode);
        }}
      >
        {formatMessage({ id: 'common-action-edit' })}
      </KitButton>
      <IconButton
        size="small"
        icon={ListChecks}
        label={formatMessage({ id: 'common-operate' })}
        {...busy}
        onClick={onSelect}
      />
    </>
  );
}

/**
 * The tools of the selection mode, which is on for as long as the parent holds an array of keys.
 */
interface SelectionToolsProps {
  /** The live backgrounds in the list. */
  items: readonly KeptLiveBkg[];
  /**
   * May hold keys that the search hides at the moment. With three ticked and two of them hidden,
   * deleting still asks about all three.
   */
  selectedKeys: readonly string[];
  /**
   * An empty array keeps the selection mode with nothing ticked, while `undefined` leaves it.
   * Cancel relies on that difference.
   */
  select(keys: readonly string[] | undefined): void;
  busyTip: string | undefined;
  onDelete(): void;
}

function SelectionTools({ items, selectedKeys, select, busyTip, onDelete }: SelectionToolsProps) {
  const formatMessage = useFormatMessage();
  const shownKeys = items.map(toKey);
  // Judged by the shown entries, so the box can be fully ticked although the search hides others
  // without a tick. With some ticks but not all shown ones it is half ticked, even if the ticks
  // are on hidden entries.
  const isAll = areAllTicked(selectedKeys, shownKeys);
  return (
    <>
      <Checkbox
        checked={isAll}
        indeterminate={!isAll && selectedKeys.length > 0}
        disabled={busyTip !== undefined}
        onChange={() => select(tickShown(selectedKeys, shownKeys))}
      >
        {formatMessage({ id: 'select-all' })}
      </Checkbox>
      <IconButton
        size="small"
        icon="icon-shanchu"
        label={formatMessage({ id: 'common-delete' })}
        title={busyTip}
        disabled={busyTip !== undefined || selectedKeys.length === 0}
        onClick={onDelete}
      />
      <KitButton size="small" type="primary" onClick={() => select(undefined)}>
        {formatMessage({ id: 'common-action-cancel' })}
      </KitButton>
    </>
  );
}

/**
 * `doomed` has at least one entry, as the list draws the dialog only then.
 */
interface DeleteDialogProps {
  screen: ScreenRecord;
  doomed: readonly KeptLiveBkg[];
  onClose(): void;
}

/**
 * Warns in two steps. Use in any layer of the editor replaces the plain question, and use in an
 * enabled program layer of this screen adds an alert above it. Neither blocks the deletion.
 */
function DeleteDialog({ screen, doomed, onClose }: DeleteDialogProps) {
  const formatMessage = useFormatMessage();
  // Compares the device as well as the id, since two devices may use the same id. The source type
  // comes first, because another kind of source could carry an equal number.
  const isOneShown = ({ sn, source: { general } }: EditorLayer) =>
    general.sourceType === LayerSourceType.liveBKG &&
    doomed.some((item) => item.sn === sn && item.id === general.sourceId);
  // Looks at all layers in the store, whatever their screen or region, so this can be true without
  // the alert.
  const isUsed = useEditorStore(({ layerList }) => layerList.some(isOneShown));
  // Narrower than `isUsed`: the layer must belong to the program region of this screen and must
  // not be switched off. Both selectors follow the store, so the warnings change while the
  // question is open.
  const isOnAir = useEditorStore(({ layerList }) =>
    getScreenLayers(screen.guid, layerList, [RegionFlag.PGM]).some(
      (layer) => layer.enable !== OnOff.off && isOneShown(layer),
    ),
  );
  // The plural text starts at two entries.
  const questionId = doomed.length > 1 ? 'livebkg-is-delete-selected-plural' : 'livebkg-is-delete-selected';

  async function act() {
    // All entries go in one call. A failure is returned to the dialog and skips the log line,
    // which therefore records successful deletions alone.
    const failure = await deleteLiveBKGSource(doomed);
    if (failure) return failure;
    // Several entries are logged by their number, a single one by its id: three give `数量: 3`, one
    // with the id 7 gives `: 7`.
    businessLogger.info(`删除 LiveBKG 源${doomed.length > 1 ? `数量: ${doomed.length}` : `: ${doomed[0]?.id}`}`);
    return undefined;
  }

  return (
    <ActionDialog
      titleId="common-delete"
      okId="common-action-yes"
      cancelId="common-action-no"
      isDangerous
      act={act}
      onClose={onClose}
    >
      <strong>{doomed.map(({ name }) => name).join(', ')}</strong>
      {isOnAir && (
        <Alert type="error" showIcon title={formatMessage({ id: 'livebkg-on-air' }, { name: screen.name })} />
      )}
      <p>{formatMessage({ id: isUsed ? 'live-bkg-used-del-tip' : questionId })}</p>
    </ActionDialog>
  );
}

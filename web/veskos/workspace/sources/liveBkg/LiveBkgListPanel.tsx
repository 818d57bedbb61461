import { Alert, Checkbox } from 'antd';
import { ListChecks, Pencil } from 'lucide-react';
import { useState } from 'react';
import { toggleEntry } from '../../../../common/toggleEntry';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { hasBusyDevice } from '../../../device/capabilities/deviceState';
import { getScreenLayers } from '../../../device/layerRules/layerLookup';
import { ConfigManage } from '../../../foundation/config/configManage';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType } from '../../../foundation/enums/source';
import { businessLogger } from '../../../foundation/logging/logger';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import type { LiveBkgItem } from '../../../foundation/types/source';
import { leaveEdit } from '../../../foundation/ui/editGuard';
import { IconButton } from '../../../foundation/ui/IconButton';
import { NoSelectionView } from '../../../foundation/ui/NoSelectionView';
import { NoSourceTip } from '../../../foundation/ui/NoSourceTip';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { areAllTicked, tickShown } from '../../../foundation/utils/tickShown';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { enterEditLiveBKGMode } from '../../../layers/liveBkg/editLiveBkg';
import { isEditingLiveBkg, useLiveBkgEditStore } from '../../../layers/liveBkg/liveBkgEditStore';
import { deleteLiveBKGSource } from '../../../layers/liveBkg/saveLiveBkg';
import { canvasHostAtom } from '../../canvas/canvasHost';
import { LiveBkgSourceCard } from './LiveBkgSourceCard';
import './liveBkgList.css';

/** The live backgrounds of the activated screen, to be dropped on it, renamed, deleted and edited. */
export function LiveBkgListPanel({ search }: { search: string }) {
  const screen = useEditorStore(({ activatedScreenData }) => activatedScreenData);
  if (!screen || screen.mosaic.outputs.length === 0) return <NoSourceTip sourceText={LayerSourceTabLabel.LiveBKG} />;
  // The key ends all choices and questions with their screen, as the device of the next one may use the same ids.
  return <LiveBkgList key={screen.guid} {...{ screen, search }} />;
}

function LiveBkgList({ screen, search }: { screen: ScreenRecord; search: string }) {
  const formatMessage = useFormatMessage();
  const isBusy = useEditorStore(({ activeScreenDeviceInfo }) => hasBusyDevice(activeScreenDeviceInfo));
  const stored = useLiveBkgEditStore(({ currentScreenLiveBkgList }) => currentScreenLiveBkgList);
  /** The ids of the ticked live backgrounds in the selection mode, and otherwise undefined. */
  const [ticked, select] = useState<readonly number[]>();
  const [doomedIds, askToDelete] = useState<readonly number[]>();

  // Another console may have deleted some meanwhile.
  const selectedIds = ticked?.filter((id) => stored.some((item) => item.id === id));
  const items = stored
    .filter(({ name }) => name.toLowerCase().includes(search.toLowerCase()))
    .toSorted((a, b) => a.serial - b.serial);
  const busyTip = isBusy ? formatMessage({ id: 'device-is-busy' }) : undefined;

  const toggle = (id: number) => selectedIds && select(toggleEntry(selectedIds, id));

  return (
    <div className="live-bkg-list-container">
      <div className="live-bkg-operates">
        {selectedIds ? (
          <SelectionTools {...{ items, selectedIds, select, busyTip }} onDelete={() => askToDelete(selectedIds)} />
        ) : (
          <ListTools busyTip={busyTip} onSelect={() => select([])} />
        )}
      </div>
      {items.length === 0 ? (
        <NoSelectionView
          icon="icon-information-line"
          message={formatMessage({ id: search ? 'search-data-empty' : 'livebkg-source-no-data' })}
        />
      ) : (
        <ul data-is-big={ConfigManage.getExpandCfg()?.isBigConsole}>
          {items.map((item) => (
            <LiveBkgSourceCard
              key={item.id}
              {...{ item, screen }}
              obstacle={busyTip}
              choice={selectedIds && { isChosen: selectedIds.includes(item.id), onToggle: () => toggle(item.id) }}
              onDelete={() => askToDelete([item.id])}
            />
          ))}
        </ul>
      )}
      {doomedIds && (
        <DeleteDialog
          {...{ screen }}
          ids={doomedIds}
          onDeleted={() => select(selectedIds?.filter((id) => !doomedIds.includes(id)))}
          onClose={() => askToDelete(undefined)}
        />
      )}
    </div>
  );
}

function ListTools({ busyTip, onSelect }: { busyTip: string | undefined; onSelect(): void }) {
  const formatMessage = useFormatMessage();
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

interface SelectionToolsProps {
  /** The live backgrounds in the list. */
  items: readonly LiveBkgItem[];
  selectedIds: readonly number[];
  select(ids: readonly number[] | undefined): void;
  busyTip: string | undefined;
  onDelete(): void;
}

function SelectionTools({ items, selectedIds, select, busyTip, onDelete }: SelectionToolsProps) {
  const formatMessage = useFormatMessage();
  const shownIds = items.map(({ id }) => id);
  const isAll = areAllTicked(selectedIds, shownIds);
  return (
    <>
      <Checkbox
        checked={isAll}
        indeterminate={!isAll && selectedIds.length > 0}
        disabled={busyTip !== undefined}
        onChange={() => select(tickShown(selectedIds, shownIds))}
      >
        {formatMessage({ id: 'select-all' })}
      </Checkbox>
      <IconButton
        size="small"
        icon="icon-shanchu"
        label={formatMessage({ id: 'common-delete' })}
        title={busyTip}
        disabled={busyTip !== undefined || selectedIds.length === 0}
        onClick={onDelete}
      />
      <KitButton size="small" type="primary" onClick={() => select(undefined)}>
        {formatMessage({ id: 'common-action-cancel' })}
      </KitButton>
    </>
  );
}

interface DeleteDialogProps {
  screen: ScreenRecord;
  ids: readonly number[];
  onDeleted(): void;
  onClose(): void;
}

function DeleteDialog({ screen, ids, onDeleted, onClose }: DeleteDialogProps) {
  const formatMessage = useFormatMessage();
  const names = useLiveBkgEditStore(({ currentScreenLiveBkgList: list }) =>
    list.flatMap(({ id, name }) => (ids.includes(id) ? name : [])).join(', '),
  );
  const isOneShown = ({ sn, source: { general } }: EditorLayer) =>
    sn === screen.snList[0] && general.sourceType === LayerSourceType.liveBKG && ids.includes(general.sourceId);
  const isUsed = useEditorStore(({ layerList }) => layerList.some(isOneShown));
  const isOnAir = useEditorStore(({ layerList }) =>
    getScreenLayers(screen.guid, layerList, [RegionFlag.PGM]).some(
      (layer) => layer.enable !== OnOff.off && isOneShown(layer),
    ),
  );
  const questionId = ids.length > 1 ? 'livebkg-is-delete-selected-plural' : 'livebkg-is-delete-selected';

  async function act() {
    const failure = await deleteLiveBKGSource(ids);
    if (failure) return failure;
    businessLogger.info(`删除 LiveBKG 源${ids.length > 1 ? `数量: ${ids.length}` : `: ${ids[0]}`}`);
    onDeleted();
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
      <strong>{names}</strong>
      {isOnAir && (
        <Alert type="error" showIcon title={formatMessage({ id: 'livebkg-on-air' }, { name: screen.name })} />
      )}
      <p>{formatMessage({ id: isUsed ? 'live-bkg-used-del-tip' : questionId })}</p>
    </ActionDialog>
  );
}

import { ArrowLeft } from 'lucide-react';
import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { PanelRadio } from '../../../kit/controls/smallControls';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType, LiveBkgType } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useEditGuard } from '../../foundation/ui/editGuard';
import { leaveEdit } from '../../foundation/ui/leaveEdit';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { clearLiveBKGSourceList, exitEditLiveBKGMode, switchLiveBKGType } from '../../layers/liveBkg/editLiveBkg';
import { hasUnsavedLiveBkg, useLiveBkgEditStore } from '../../layers/liveBkg/liveBkgEditStore';
import { saveLiveBKGConfig } from '../../layers/liveBkg/saveLiveBkg';
import './liveBkg.css';

const TYPES = [LiveBkgType.interface, LiveBkgType.screen];
const TYPE_TEXTS = ['livebkg-type-interface', 'screen-name'];

/** The bar above the canvas while a live background is edited. */
export function LiveBkgEditor() {
  const formatMessage = useFormatMessage();
  const item = useLiveBkgEditStore(({ currentEditItem }) => currentEditItem);
  const obstacleId = useDeviceObstacle(item?.sn ?? '', 'edit');
  const isBusy = obstacleId !== undefined;
  const isOnAir = useDeviceValue(item?.sn, DeviceStoreKey.layerList, (layers) =>
    Boolean(
      item && isSourceShownIn(RegionFlag.PGM, { sourceId: item.id, sourceType: LayerSourceType.liveBKG }, layers),
    ),
  );
  const [isSaving, setSaving] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const discardQuestion = useEditGuard(useLiveBkgEditStore(hasUnsavedLiveBkg));
  const busyTip = obstacleId && formatMessage({ id: obstacleId });

  function chooseType(index: number): void {
    const type = TYPES[index] ?? LiveBkgType.interface;
    switchLiveBKGType(type);
    businessLogger.info(`切换 LiveBKG 类型: ${type === LiveBkgType.interface ? '接口' : '屏幕'}`);
  }

  function clearSources(): void {
    if (clearLiveBKGSourceList()) businessLogger.info('临时清空 LiveBKG sourceList 操作完成');
    else businessLogger.warn('清空 LiveBKG sourceList 操作失败');
  }

  async function save(): Promise<void> {
    setSaving(true);
    const isSaved = await saveLiveBKGConfig();
    setSaving(false);
    if (isSaved) businessLogger.info('保存 LiveBKG 配置操作完成');
    else businessLogger.warn('保存 LiveBKG 配置操作失败');
  }

  return (
    <Toolbar label={formatMessage({ id: 'layer-source-tab-live-bkg' })}>
      <KitButton icon={<ArrowLeft size={16} aria-hidden />} onClick={() => leaveEdit(exitEditLiveBKGMode)}>
        {formatMessage({ id: 'device-upgrade-back' })}
      </KitButton>
      <hr />
      <strong className="ellipsis live-bkg-name" title={item?.name}>
        {item?.name}
      </strong>
      {isOnAir && <mark className="tag programme">PGM</mark>}
      <span className="spring" />
      <PanelRadio
        tabArray={TYPE_TEXTS}
        clickedIndex={TYPES.indexOf(item?.type ?? LiveBkgType.interface)}
        disabled={isBusy}
        title={busyTip}
        onClick={chooseType}
      />
      <KitButton disabled={isBusy || !item?.sourceList.length} title={busyTip} onClick={clearSources}>
        {formatMessage({ id: 'top-toolbar-clear' })}
      </KitButton>
      <KitButton
        type="primary"
        loading={isSaving}
        disabled={isBusy || !item}
        title={busyTip}
        onClick={() => (isOnAir ? setAsking(true) : void save())}
      >
        {formatMessage({ id: 'common-action-save' })}
      </KitButton>
      {discardQuestion}
      {isAsking && (
        <ActionDialog
          titleId="layer-source-tab-live-bkg"
          okId="common-action-save"
          act={async () => {
            // A failure is told by the save itself, and everything stays as it was edited.
            await save();
            return undefined;
          }}
          onClose={() => setAsking(false)}
        >
          <strong>{item?.name}</strong>
          <p>{formatMessage({ id: 'mosaic-merged-source-save-on-air' })}</p>
        </ActionDialog>
      )}
    </Toolbar>
  );
}

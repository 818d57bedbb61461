import { Checkbox } from 'antd';
import { LayoutGrid, List, ListChecks } from 'lucide-react';
import { useCallback, useState } from 'react';
import { toggleEntry } from '../../../common/toggleEntry';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { hostTaps } from '../../../kit/gestures/hostTaps';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useIsProjectRead } from '../../api/stores/useIsProjectRead';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SceneSettingOption } from '../../foundation/enums/editor';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { useTicks } from '../../foundation/ui/useTicks';
import { useEditorStore } from '../../layers/layerEditorStore';
import { presetsAtom } from '../list/presets';
import { findListObstacle, getLoadTarget } from '../load/loadObstacles';
import { useSwitchingFact } from '../switching/useSwitchingFact';
import { LoadTargetToggleButton } from './LoadTargetToggleButton';
import { PresetSceneList } from './PresetSceneList';
import { presetDialogAtom } from './presetDialog';
import { SceneOptions } from './SceneOptions';
import { getSceneDisplayOption } from './sceneDisplayOption';
import './presetListPanel.css';

const VIEW_KEY = 'preset-list-view';

const openSave = () => presetDialogAtom.set({ kind: 'save' });

/** The list of presets. A press on one loads it into the target that the panel shows. */
export function PresetListPanel() {
  const formatMessage = useFormatMessage();
  const presets = useAtomValue(presetsAtom);
  const chosenTarget = useEditorStore(({ loadToState }) => loadToState);
  const target = useDeviceListStore(({ deviceList }) => getLoadTarget(deviceList, chosenTarget));
  const isTargetFixed = useDeviceListStore(
    ({ deviceList }) => getLoadTarget(deviceList, RegionFlag.PVW) === RegionFlag.PGM,
  );
  const wantsSerial = useEditorStore((state) => state.sceneSettingCheckbox.includes(SceneSettingOption.showSerial));
  // The description tells which options there are, and comes later than its device.
  const firstSn = useDeviceListStore(({ deviceList }) => deviceList[0]?.sn);
  useDeviceSection(firstSn, DeviceStoreKey.xml);
  const offer = useDeviceListStore(({ deviceList }) => getSceneDisplayOption(deviceList));
  const [hasCards, setHasCards] = useState(() => pageStorage.getItem(VIEW_KEY) !== 'list');
  const obstacle = useSwitchingFact(() => findListObstacle(presets, target));
  const isEmpty = presets.length === 0;
  const isRead = useIsProjectRead();
  const serials = presets.map(({ serial }) => serial);
  const [ticked, setSelection] = useTicks(serials);
  if (isEmpty && ticked) setSelection(undefined);
  const tick = useCallback((serial: number) => setSelection((old = []) => toggleEntry(old, serial)), [setSelection]);

  const endSelection = () => setSelection(undefined);

  function switchView(): void {
    pageStorage.setItem(VIEW_KEY, hasCards ? 'list' : 'cards');
    setHasCards(!hasCards);
  }

  const tools = firstSn && (
    <>
      <IconButton icon="icon-add-line" label={formatMessage({ id: 'preset-save' })} onClick={openSave} />
      {!isEmpty && (
        <IconButton
          icon={ListChecks}
          label={formatMessage({ id: 'preset-select-several' })}
          aria-pressed={Boolean(ticked)}
          onClick={() => setSelection(ticked ? undefined : [])}
        />
      )}
      <IconButton
        icon={hasCards ? List : LayoutGrid}
        label={formatMessage({ id: hasCards ? 'preset-view-list' : 'preset-view-cards' })}
        onClick={switchView}
      />
    </>
  );

  return (
    <PanelSection
      className="preset-list-panel"
      title={formatMessage({ id: 'screen-preset-tab' })}
      note={presets.length || ''}
      tools={tools}
    >
      {firstSn && (
        <div ref={hostTaps} className="preset-body" data-on-air={target === RegionFlag.PGM && !ticked}>
          <div className="top-btn">
            {ticked ? (
              <SelectionBar serials={serials} ticked={ticked} onChange={setSelection} onDeleted={endSelection} />
            ) : (
              <>
                <LoadTargetToggleButton target={target} isFixed={isTargetFixed} />
                {offer !== 'none' && <SceneOptions offer={offer} />}
              </>
            )}
          </div>
          {isEmpty ? (
            <div className="no-rows">
              <p>{formatMessage({ id: isRead ? 'preset-list-empty' : 'preset-list-unknown' })}</p>
              {isRead && <KitButton onClick={openSave}>{formatMessage({ id: 'preset-save' })}</KitButton>}
            </div>
          ) : (
            <PresetSceneList
              presets={presets}
              hasCards={hasCards}
              showsSerial={offer !== 'showSerial' || wantsSerial}
              obstacle={obstacle}
              ticked={ticked}
              onTick={tick}
              onDeleted={endSelection}
            />
          )}
        </div>
      )}
    </PanelSection>
  );
}

interface SelectionBarProps {
  serials: readonly number[];
  ticked: readonly number[];
  /** Takes the new selection, or nothing to end the selection mode. */
  onChange(ticked: readonly number[] | undefined): void;
  onDeleted(): void;
}

function SelectionBar({ serials, ticked, onChange, onDeleted }: SelectionBarProps) {
  const formatMessage = useFormatMessage();
  const areAllTicked = ticked.length === serials.length;
  const isNoneTicked = ticked.length === 0;
  return (
    <>
      <Checkbox
        checked={areAllTicked}
        indeterminate={!areAllTicked && !isNoneTicked}
        onChange={() => onChange(areAllTicked ? [] : serials)}
      >
        {formatMessage({ id: 'common-action-All' })}
      </Checkbox>
      <KitButton
        danger
        className="delete-ticked"
        disabled={isNoneTicked}
        title={isNoneTicked ? formatMessage({ id: 'preset-select-first' }) : undefined}
        onClick={() => presetDialogAtom.set({ kind: 'delete', serials: ticked, onDeleted })}
      >
        {formatMessage({ id: 'delete' })} ({ticked.length})
      </KitButton>
      <IconButton
        icon="icon-close-line"
        label={formatMessage({ id: 'common-action-cancel' })}
        onClick={() => onChange(undefined)}
      />
    </>
  );
}

import { useEffect, useMemo, useState } from 'react';
import { hasBusyDevice } from '../../device/capabilities/obstacles';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { leaveEdit } from '../../foundation/ui/leaveEdit';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton } from '../../foundation/ui/SidePanel';
import { useEditorStore } from '../../layers/layerEditorStore';
import { handleSlotActive } from '../../layers/liveBkg/editLiveBkg';
import { useLiveBkgEditStore } from '../../layers/liveBkg/liveBkgEditStore';
import { initializeSlotList, type LiveBkgSlot } from '../../layers/liveBkg/liveBkgSlots';
import { changeBKGName } from '../../layers/liveBkg/saveLiveBkg';
import { InlineName } from './InlineName';
import './liveBkg.css';

/**
 * The slots for live backgrounds on the activated screen. While one is edited, they stand in the place of the lists of
 * screens and presets.
 */
export function LiveBkgSlotListPanel() {
  const formatMessage = useFormatMessage();
  const screen = useEditorStore(({ activatedScreenData }) => activatedScreenData);
  const isBusy = useEditorStore(({ activeScreenDeviceInfo }) => hasBusyDevice(activeScreenDeviceInfo));
  const item = useLiveBkgEditStore(({ currentEditItem }) => currentEditItem);
  const { slotList, handleChangeBKGName } = useLiveBkgSlotList();
  const guid = screen?.guid;
  const active = slotList.find(({ serial }) => serial === item?.serial);

  useEffect(() => {
    const first = slotList.find(({ isAdded }) => isAdded) ?? slotList[0];
    if (!active && first && guid) handleSlotActive(first, guid);
  }, [active, slotList, guid]);

  return (
    <PanelSection
      className="livebkg-slot-list-container"
      title={formatMessage({ id: 'layer-source-tab-live-bkg' })}
      note={screen?.name}
      tools={<FoldButton />}
    >
      <ul title={isBusy ? formatMessage({ id: 'device-is-busy' }) : undefined}>
        {slotList.map((slot) => (
          <li key={slot.serial} className="list-row" data-chosen={slot === active} data-serial={slot.serial}>
            <button
              type="button"
              aria-pressed={slot === active}
              disabled={isBusy}
              onClick={() => guid && slot !== active && leaveEdit(() => handleSlotActive(slot, guid))}
            >
              <span className="serial quiet">{String(slot.serial).padStart(2, '0')}</span>
              {slot !== active && (
                <span className={slot.isAdded ? 'name ellipsis' : 'name ellipsis quiet'}>{slot.name}</span>
              )}
            </button>
            {slot === active && (
              <InlineName
                name={slot.name}
                label={formatMessage({ id: 'rename' })}
                onRename={isBusy ? undefined : (name) => handleChangeBKGName(slot, name)}
              />
            )}
          </li>
        ))}
      </ul>
    </PanelSection>
  );
}

/** The slots with their names. A new name shows at once, until it is reported or could not be saved. */
function useLiveBkgSlotList() {
  const formatMessage = useFormatMessage();
  const screen = useEditorStore(({ activatedScreenData }) => activatedScreenData);
  const stored = useLiveBkgEditStore(({ currentScreenLiveBkgList }) => currentScreenLiveBkgList);
  const description = useDeviceSection(screen?.snList[0], DeviceStoreKey.xml);
  const [renamed, setRenamed] = useState<{ serial: number; name: string; over: unknown }>();
  const [guid, type, sn] = [screen?.guid, screen?.type, screen?.snList[0]];
  const slots = useMemo(
    () => (type === undefined ? [] : initializeSlotList(guid, type, sn)),
    [guid, type, sn, stored, description, formatMessage],
  );
  const isRenamed = ({ serial }: LiveBkgSlot) => serial === renamed?.serial && renamed.over === stored;
  const slotList = slots.map((slot) => (renamed && isRenamed(slot) ? { ...slot, name: renamed.name } : slot));

  async function handleChangeBKGName({ id, serial }: LiveBkgSlot, name: string): Promise<void> {
    setRenamed({ serial, name, over: stored });
    if (!(await changeBKGName(id, name, slots))) setRenamed(undefined);
  }

  return { slotList, handleChangeBKGName };
}

/*
 * Joins the switch for roaming, the commands of edit mode and the list of presets. Edit mode is
 * the list of ticks itself: undefined means that it is off, and an empty list that it is on with
 * nothing ticked. The presets come from the store behind useKvmPresetList, and the same store is
 * passed down to the cards, so edits and deletions meet in one place.
 */
import { Checkbox } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { CustomSwitch } from '../../../../kit/controls/smallControls';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { keptRoaming } from '../../../device/reports/serviceData';
import { KvmRoamingState } from '../../../foundation/enums/peripherals';
import { kvmRoamingState } from '../../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { IconButton } from '../../../foundation/ui/IconButton';
import { InfoDialog } from '../../../foundation/ui/InfoDialog';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTicks } from '../../../foundation/ui/useTicks';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { KvmPresetListView } from './KvmPresetListView';
import { switchRoaming } from './switchRoaming';
import { useKvmPresetList } from './useKvmPresetList';

/** The panel that sets up which remote computers the console's keyboard and mouse work, and on which screens. */
export function KvmSettingsPanel() {
  const formatMessage = useFormatMessage();
  const { kvmPresetList, presets, isRead, failure, readAgain } = useKvmPresetList();
  const roaming = useAtomValue(kvmRoamingState);
  // The result is not used here, because the switch is drawn from the atom above.
  useServiceReading(keptRoaming.read);
  /** The ids of the presets to delete in edit mode, and otherwise undefined. */
  const [ticked, setTicked] = useTicks(kvmPresetList.map(({ id }) => id));
  const [mustKeepOne, setMustKeepOne] = useState(false);

  function deleteTicked(): void {
    if (!ticked) return;
    // At least one preset has to stay. The ticks are kept when this stops the deletion, so that
    // one can be taken back after the message.
    if (!presets.leavesOne(ticked)) {
      setMustKeepOne(true);
      return;
    }
    // The deletion is not awaited: edit mode ends at once.
    void presets.deleteKvm(ticked);
    setTicked(undefined);
  }

  // A failure replaces the panel only before the first successful reading. Later the presets
  // already read stay in view.
  if (failure && !isRead) return <ReadingFailure failure={failure} onRetry={readAgain} />;
  // Without the first condition an empty list would count as fully ticked, 0 being equal to 0.
  // With 2 of 3 ticked this is false and the box shows its state in between.
  const isAllTicked = kvmPresetList.length > 0 && ticked?.length === kvmPresetList.length;
  // In this state the switch is drawn as off and locked, with the reason as its title.
  const isUnavailable = roaming === KvmRoamingState.DEFAULT;
  return (
    <section className="kvm-settings">
      <header>
        <label htmlFor="kvm-roaming">{formatMessage({ id: 'kvm-setting-label' })}</label>
        <CustomSwitch
          id="kvm-roaming"
          checked={roaming === KvmRoamingState.OPEN}
          disabled={isUnavailable}
          title={isUnavailable ? formatMessage({ id: 'kvm-roaming-unavailable' }) : undefined}
          onChange={() => void switchRoaming()}
        />
        <span className="spring" />
        {ticked ? (
          <>
            <IconButton
              icon="top-toolbars-delete"
              label={formatMessage({ id: 'common-delete' })}
              disabled={ticked.length === 0}
              onClick={deleteTicked}
            />
            <Checkbox
              checked={isAllTicked}
              indeterminate={!isAllTicked && ticked.length > 0}
              onChange={() => setTicked(isAllTicked ? [] : kvmPresetList.map(({ id }) => id))}
            >
              {formatMessage({ id: 'select-all' })}
            </Checkbox>
            <KitButton onClick={() => setTicked(undefined)}>{formatMessage({ id: 'common-action-cancel' })}</KitButton>
          </>
        ) : (
          <KitButton data-command="edit-kvm" disabled={kvmPresetList.length === 0} onClick={() => setTicked([])}>
            {formatMessage({ id: 'common-action-edit' })}
          </KitButton>
        )}
      </header>
      {isRead && (
        <KvmPresetListView kvmPresetList={kvmPresetList} presets={presets} ticked={ticked} onTick={setTicked} />
      )}
      {mustKeepOne && (
        <InfoDialog titleId="media-panel-kvm-title" onClose={() => setMustKeepOne(false)}>
          {formatMessage({ id: 'kvm-setting-delete-tips' })}
        </InfoDialog>
      )}
    </section>
  );
}

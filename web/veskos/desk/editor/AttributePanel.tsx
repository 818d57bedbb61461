import { useState } from 'react';
import { useStore } from 'zustand';
import { ControlKind } from '../../foundation/enums/desk';
import type { MessageId } from '../../foundation/messages/lookup';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ControlFunctionTab } from './ControlFunctionTab';
import { isTBarControl } from './deskControls';
import { clearActiveKey } from './editorActions';
import { KeyFunctionTab } from './KeyFunctionTab';
import { MidiTab } from './MidiTab';

const TABS = ['common-func-settings', 'common-midi-management'] as const satisfies readonly MessageId[];
const [, MIDI] = TABS;

/**
 * The properties of the key, knob or fader that is selected. The panel is always there, so that no key moves under a
 * hand.
 */
export function AttributePanel() {
  const formatMessage = useFormatMessage();
  const [tab, setTab] = useState<(typeof TABS)[number]>(TABS[0]);
  const isVisible = useStore(CustomConfigStore, (state) => state.attrSetVisiable);
  const kind = useStore(CustomConfigStore, (state) => state.activeKeyType);
  const chosen = useStore(CustomConfigStore, (state) => state.activeKey);
  const keyBoardData = useStore(CustomConfigStore, (state) => state.keyBoardData);
  // The selected key is read from the configuration, as it may have changed since it was selected.
  const control =
    chosen && 'key' in chosen
      ? keyBoardData.flatMap(({ children }) => children).find(({ key }) => key === chosen.key)
      : chosen;

  function close(): void {
    clearActiveKey();
    CustomConfigStore.setState({ attrSetVisiable: false });
  }
  const title = formatMessage({ id: 'common-attr-setting' });
  const isTBar = isTBarControl(kind, control);
  const isEmpty = !isVisible || !control || kind === undefined;
  return (
    <aside className="side-panel" data-side="right" data-expanded data-empty={isEmpty} aria-label={title}>
      <PanelSection
        className="attributes"
        title={title}
        tools={
          control &&
          isVisible && (
            <IconButton
              icon="icon-close-line1"
              label={formatMessage({ id: 'common-operation-close' })}
              onClick={close}
            />
          )
        }
      >
        {isEmpty ? (
          <p className="tab-note">{formatMessage({ id: 'please-selecte' })}</p>
        ) : (
          <>
            {!isTBar && (
              <PanelRadioTabs
                tabArray={TABS}
                clickedIndex={TABS.indexOf(tab)}
                onClick={(index) => setTab(TABS[index] ?? TABS[0])}
              />
            )}
            <div className="tab-content">
              {isTBar || tab === MIDI ? (
                <MidiTab control={control} kind={kind} />
              ) : kind === ControlKind.key ? (
                <KeyFunctionTab activeKey={control as KeyButton} />
              ) : (
                <ControlFunctionTab control={control} kind={kind} />
              )}
            </div>
          </>
        )}
      </PanelSection>
    </aside>
  );
}

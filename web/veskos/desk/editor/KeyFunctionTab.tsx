import { useState } from 'react';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { CustomSwitch } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { logger } from '../../foundation/logging/logger';
import type { KeyEventAction } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { FactList } from '../../foundation/ui/FactList';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { AREA_KEY_MODES } from '../constants';
import { findKeyConfig, isControlKey } from '../keys/paging';
import { CustomConfigStore } from '../stores/customConfigStore';
import { changeDraft } from './editorActions';
import { KeyStyleBlock } from './KeyStyleBlock';
import { findKeyFunc, isKeyBound, updateKeyAttr } from './keyEdits';
import {
  eventCmdListParam,
  formatCommand,
  formateAction,
  formateData,
  formateEventTime,
  formatOperation,
} from './keyEventFormat';
import { getKeyTitle } from './keyTitle';
import { MacroPanel } from './MacroPanel';
import './controlTabs.css';

/** The tab that says what a key does, how it looks, and whether it is on. */
export function KeyFunctionTab({ activeKey }: { activeKey: KeyButton }) {
  const formatMessage = useFormatMessage();
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  const [resetCount, setResetCount] = useState(0);
  const entry = findKeyConfig(activeKey, draftConfig);
  const { isMulKey, open: isOpen = true } = entry ?? {};
  // The keys that control the small console keep their function when their area shows other objects.
  const objectMode = isControlKey(activeKey) ? undefined : AREA_KEY_MODES[activeKey.type];
  const keyMode = objectMode ?? entry?.keyMode ?? activeKey.keyMode;
  const shownMode = isMulKey ? ConsoleKeyCode.multipleOperations : keyMode;
  const names = getKeyTitle(shownMode, activeKey.title, formatMessage, draftConfig?.deviceModel);
  const title = isOpen ? names.title : names.customTitle;
  const keyFunc = findKeyFunc({ keyMode }, draftConfig);

  function setOpen(isOn: boolean): void {
    const { areaFixId, key, pageIndex } = activeKey;
    logger.info(
      `设置功能按键开关: areaFixId=${areaFixId}, key=${key}, pageIndex=${pageIndex}, keyMode=${keyMode}, isOpen=${isOn}`,
    );
    changeDraft((config) => updateKeyAttr(config, activeKey, { open: isOn }));
  }
  function resetCommon(): void {
    if (entry?.keyStyles) changeDraft((config) => updateKeyAttr(config, activeKey, { keyStyles: undefined }));
    setResetCount(resetCount + 1);
  }

  return (
    <div className="control-tab">
      {title && <h3 className="ellipsis">{title}</h3>}
      <KeyStyleBlock key={`${activeKey.key}/${activeKey.pageIndex}/${resetCount}`} button={activeKey} />
      <KitButton size="small" onClick={resetCommon}>
        {formatMessage({ id: 'common-action-reset' })}
      </KitButton>
      {isKeyBound({ keyMode, isMulKey }) && (
        <>
          <div className="switch">
            <span className="ellipsis">{names.modeTitle}</span>
            <CustomSwitch size="small" aria-label={names.modeTitle} checked={isOpen} onChange={setOpen} />
          </div>
          {isMulKey ? <MacroPanel activeKey={activeKey} /> : <ActionList actions={keyFunc?.eventCmdList} />}
        </>
      )}
    </div>
  );
}

/** Lists what the key does when it is pressed, held or clicked twice. */
function ActionList({ actions }: { actions: readonly KeyEventAction[] | undefined }) {
  const formatMessage = useFormatMessage();
  return (
    <FoldingSection titleId="event-setting">
      {formateData(actions).map((action, place) => (
        <section key={eventCmdListParam(action, place)} className="event-card">
          <h3>{`${formatMessage({ id: 'function' })}${place + 1}`}</h3>
          <FactList
            className="facts"
            facts={[
              ['action', formatOperation(formateAction(action), formatMessage)],
              ['press-time', formateEventTime(action)],
              ['command', formatCommand(action.command, formatMessage)],
            ]}
          />
        </section>
      ))}
    </FoldingSection>
  );
}

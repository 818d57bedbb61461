import { useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { KeyOperationKind } from '../../foundation/enums/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CustomConfigStore } from '../stores/customConfigStore';
import { changeDraft } from './editorActions';
import { formatOperation } from './keyEventFormat';
import { MacroEditor } from './MacroEditor';
import { buildOperations, findMacro, getOperationLabel, MACRO_PRESS_TIME_MS, saveOperations } from './macroCards';

/** The macro that a key runs: when it does so, and its commands in their order. */
export function MacroPanel({ activeKey }: { activeKey: KeyButton }) {
  const formatMessage = useFormatMessage();
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  const [isEditing, setEditing] = useState(false);
  const operations = useMemo(() => buildOperations(activeKey, draftConfig), [activeKey, draftConfig]);
  const { operation, pressTime } = findMacro(activeKey, draftConfig) ?? {};

  return (
    <FoldingSection titleId="event-setting">
      <section className="event-card">
        <h3>{formatMessage({ id: 'function' })}</h3>
        <dl>
          <dt>{formatMessage({ id: 'action' })}</dt>
          <dd>{formatOperation(operation ?? KeyOperationKind.keyUp, formatMessage)}</dd>
          <dt>{formatMessage({ id: 'press-time' })}</dt>
          <dd>{`< ${pressTime || MACRO_PRESS_TIME_MS}ms`}</dd>
          <dt>{formatMessage({ id: 'command' })}</dt>
          <dd>
            <KitButton size="small" onClick={() => setEditing(true)}>
              {formatMessage({ id: operations.length > 0 ? 'common-action-edit' : 'common-add' })}
            </KitButton>
          </dd>
          {operations.map((card, place) => [
            <dt key={`delay ${place}`}>{`${formatMessage({ id: 'action-delay-time' })} ${card.delayTime} ms`}</dt>,
            <dd key={`command ${place}`}>{getOperationLabel(card, formatMessage)}</dd>,
          ])}
        </dl>
      </section>
      {isEditing && (
        <MacroEditor
          operations={operations}
          onCancel={() => setEditing(false)}
          onSave={(cards) => {
            changeDraft((config) => saveOperations(config, activeKey, cards));
            setEditing(false);
          }}
        />
      )}
    </FoldingSection>
  );
}

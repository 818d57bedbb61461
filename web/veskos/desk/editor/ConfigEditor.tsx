import { useEffect } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { nameDefaultConfig } from '../files/configList';
import { ItemDragBox, onStopDrag } from '../panel/itemDrag';
import { AttributePanel } from './AttributePanel';
import { ConfigFunctionPanel } from './ConfigFunctionPanel';
import { customPresenter } from './customPresenter';
import { useTemporaryConfigSave } from './draftStorage';
import { EditorKeys } from './EditorKeys';
import { isSavingAtom } from './saveConfiguration';
import './configEditor.css';

/** The editor of the configuration that is open in `CustomConfigStore`. */
export function ConfigEditor() {
  const formatMessage = useFormatMessage();
  const editor = customPresenter();
  const isSaving = useAtomValue(isSavingAtom);
  useTemporaryConfigSave();
  // A function that was picked and waits for a key is dropped when the editor closes.
  useEffect(() => onStopDrag, []);

  return (
    <div className="config-editor">
      <header>
        <KitButton onClick={editor.cancelSaveConfig}>{formatMessage({ id: 'config-back-to-console' })}</KitButton>
        <h1 className="ellipsis">{editor.config && nameDefaultConfig(editor.config).configName}</h1>
        <KitButton disabled={editor.saveToDisable || isSaving} onClick={editor.saveAsAnotherConfig}>
          {formatMessage({ id: 'common-action-save-as' })}
        </KitButton>
        <KitButton type="primary" disabled={editor.saveDisable || isSaving} onClick={editor.saveConfig}>
          {formatMessage({ id: 'common-action-save' })}
        </KitButton>
      </header>
      {/* The editor cannot be used while a copy is made. What was changed then would belong to neither. */}
      <div className="parts" inert={isSaving}>
        <SidePanel name="desk-functions" side="left" label={formatMessage({ id: 'function' })}>
          <PanelSection className="functions" title={formatMessage({ id: 'function' })} tools={<FoldButton />}>
            <ConfigFunctionPanel />
          </PanelSection>
        </SidePanel>
        <EditorKeys />
        <AttributePanel />
      </div>
      <ItemDragBox />
    </div>
  );
}

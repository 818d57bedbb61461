import { useEffect } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { loadControlEvents, loadCustomKeyFunctions } from '../files/functionLists';
import { ItemDragBox } from '../panel/itemDrag';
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
  const { config, draftConfig, locale } = editor;
  const deviceModel = draftConfig?.deviceModel ?? ConsoleDeviceModel.pc;
  useTemporaryConfigSave();
  useEffect(() => {
    // Both name the functions in the page's language.
    void locale;
    loadCustomKeyFunctions(deviceModel);
    loadControlEvents(deviceModel);
  }, [deviceModel, locale]);

  return (
    <div className="config-editor">
      <header>
        <KitButton onClick={editor.cancelSaveConfig}>{formatMessage({ id: 'config-back-to-console' })}</KitButton>
        <h1 className="ellipsis">{config?.configName}</h1>
        <KitButton disabled={editor.saveToDisable || isSaving} onClick={editor.saveAsAnotherConfig}>
          {formatMessage({ id: 'common-action-save-as' })}
        </KitButton>
        <KitButton type="primary" disabled={editor.saveDisable || isSaving} onClick={editor.saveConfig}>
          {formatMessage({ id: 'common-action-save' })}
        </KitButton>
      </header>
      {/* What was changed while a copy is made would belong to neither. */}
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

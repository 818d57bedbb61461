import type { MessageId } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton } from '../../foundation/ui/SidePanel';
import { useEditorStore } from '../../layers/layerEditorStore';
import { ScreenAttrPanelHost } from '../../screens/panels/ScreenAttrColumn';
import { ApplyFailureNotice } from '../layerPresets/ApplyFailureNotice';
import { LayerPresetPanel } from '../layerPresets/LayerPresetPanel';
import { LayerAttributePanel } from './LayerAttributePanel';
import './attributeSide.css';

const TABS = ['page.screen.layer', 'layer-presets', 'screen-attribute'] as const satisfies readonly MessageId[];

const CONTENTS = [LayerAttributePanel, LayerPresetPanel, ActiveScreenAttributes];

/** The tab that the operator has chosen, by its place. It stays while other pages are open. */
const chosenTabAtom = createAtom('attribute-side-tab', 0);

/**
 * The properties of what the operator works on, the selected layers or the active screen, and the kept looks of layers.
 */
export function AttributeSide() {
  const tab = useAtomValue(chosenTabAtom);
  const Content = CONTENTS[tab] ?? LayerAttributePanel;
  return (
    <div className="attribute-side">
      <PanelRadioTabs tabArray={TABS} clickedIndex={tab} onClick={chosenTabAtom.set} />
      <ApplyFailureNotice />
      <Content />
    </div>
  );
}

function ActiveScreenAttributes() {
  const formatMessage = useFormatMessage();
  const screen = useEditorStore(({ activatedScreenData }) => activatedScreenData);
  return (
    <PanelSection className="screen-attr" title={screen?.name ?? ''} tools={<FoldButton />}>
      {screen ? (
        // What was typed for one screen must never be applied to the next.
        <ScreenAttrPanelHost key={screen.guid} screen={screen} />
      ) : (
        <p className="nothing quiet">{formatMessage({ id: 'editor-please-select-the-screen-first' })}</p>
      )}
    </PanelSection>
  );
}

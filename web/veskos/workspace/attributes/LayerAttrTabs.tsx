import { type ReactNode, useMemo } from 'react';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Section } from '../../../kit/form/section';
import { KnobScope } from '../../device/settings/KnobScope';
import { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import type { MessageId } from '../../foundation/messages/lookup';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { borderSection } from '../../layers/attributes/borderSection';
import { flipSection } from '../../layers/attributes/flipSection';
import { maskSection } from '../../layers/attributes/maskSection';
import type { EditorLayer } from '../../layers/editorTypes';
import { AdvancedSections } from './AdvancedSections';
import { EffectSections } from './EffectSections';
import { KeyingSection } from './KeyingSection';
import { LayerNameFields } from './LayerNameFields';
import {
  currentLayerAttrTabAtom,
  LayerAttrTab,
  type LayerOffer,
  listLayerAttrTabs,
  useLayerFeatureSupport,
} from './layerAttrTabs';
import { OsdPictureLayerPanel } from './OsdPictureLayerPanel';
import { OsdTextPanel } from './osd/OsdTextPanel';
import { useSelectedLayers } from './useSelectedLayers';

const { base, effect, advanced, cutout } = LayerAttrTab;

const TITLES: Readonly<Record<LayerAttrTab, MessageId>> = {
  [base]: 'tab-attribute-base',
  [effect]: 'tab-attribute-effect',
  [advanced]: 'tab-attribute-advanced',
  [cutout]: 'tab-attribute-cutout',
};

const PLACES: Readonly<Record<LayerAttrTab, readonly UiContextArea[]>> = {
  [base]: [UiContextArea.edit, UiContextArea.layer, UiContextArea.layerAttrBase],
  [effect]: [UiContextArea.edit, UiContextArea.layer, UiContextArea.layerAttrEffect],
  [advanced]: [UiContextArea.edit, UiContextArea.layer, UiContextArea.layerAttrAdvanced],
  [cutout]: [UiContextArea.edit, UiContextArea.layer, UiContextArea.layerAttrCutout],
};

const CONTENTS: Readonly<Record<LayerAttrTab, (props: { offer: LayerOffer }) => ReactNode>> = {
  [base]: BaseSections,
  [effect]: EffectSections,
  [advanced]: AdvancedSections,
  [cutout]: KeyingSection,
};

/** The attributes of the selected layers. `children` stands above the sections of the first tab. */
export function LayerAttrTabs({ children }: { children: ReactNode }) {
  const offer = useLayerFeatureSupport();
  const chosen = useAtomValue(currentLayerAttrTabAtom);
  const tabs = useMemo(() => listLayerAttrTabs(offer), [offer]);
  const shown = tabs.includes(chosen) ? chosen : base;
  const Content = CONTENTS[shown];
  return (
    <>
      {tabs.length > 1 && (
        <div className="layer-attr-tab">
          <PanelRadioTabs
            tabArray={tabs.map((tab) => TITLES[tab])}
            clickedIndex={tabs.indexOf(shown)}
            onClick={(index) => currentLayerAttrTabAtom.set(tabs[index] ?? base)}
          />
        </div>
      )}
      <KnobScope type={ConsoleFunctionType.layerParamAdjustment} preConditions={PLACES[shown]}>
        {shown === base && children}
        {shown === base && !offer.isTextOsd && <LayerNameFields offer={offer} />}
        <Content key={shown} offer={offer} />
      </KnobScope>
    </>
  );
}

/** Draws a section by itself, so that a changed setting does not draw the whole panel again. */
export const LayerSection = <Value,>({ section }: { section: Section<EditorLayer, Value> }) => (
  <SettingSection section={section} things={useSelectedLayers()} />
);

function BaseSections({ offer }: { offer: LayerOffer }) {
  if (offer.isPictureOsd) return <OsdPictureLayerPanel offer={offer} />;
  if (offer.isTextOsd) return <OsdTextPanel />;
  if (offer.isSelmSeriesAuxLayer) return null;
  return (
    <>
      {offer.isSupportBorder && <LayerSection section={borderSection} />}
      {offer.isSupportMask && <LayerSection section={maskSection} />}
      {offer.isSupportFlip && <LayerSection section={flipSection} />}
    </>
  );
}

import { resetFields } from '../../../kit/form/changeField';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { groupByDevice } from '../../device/layerRules/layersByDevice';
import {
  COLOUR_SWITCH_SECTIONS,
  LAYER_CHANNEL_SECTIONS,
  layerColourSection,
  layerImageQualitySetting,
  opacitySection,
  opacitySetting,
} from '../../layers/attributes/effectSections';
import { shadowSection, shadowSetting } from '../../layers/attributes/shadowSection';
import type { EditorLayer } from '../../layers/editorTypes';
import { inTurn } from '../../layers/history/inTurn';
import { runLayerEdits } from '../../layers/history/layerHistory';
import type { LayerOffer } from './layerAttrTabs';
import { useSelectedLayers } from './useSelectedLayers';

/** Resets the colours and the opacity of layers, as one step of the undo. */
function resetPicture(layers: readonly EditorLayer[]): void {
  const resets = [layerColourSection, ...LAYER_CHANNEL_SECTIONS].map(resetFields);
  const edits = groupByDevice(layers).map(([, own]) =>
    inTurn(
      layerImageQualitySetting.toEdit(own, (current, layer) =>
        resets.reduce((value, reset) => reset(value, layer), current),
      ),
      opacitySetting.toEdit(own, resetFields(opacitySection)),
    ),
  );
  void runLayerEdits(layers, edits);
}

/** The sections of the tab "Effect". */
export function EffectSections({ offer }: { offer: LayerOffer }) {
  const layers = useSelectedLayers();
  return (
    <>
      {offer.isSupportEffect && (
        <>
          <SettingSection section={layerColourSection} things={layers} onReset={() => resetPicture(layers)}>
            <SectionRows section={opacitySection} things={layers} />
            {COLOUR_SWITCH_SECTIONS.map((section) => (
              <SectionRows key={section.titleId} section={section} things={layers} />
            ))}
          </SettingSection>
          {LAYER_CHANNEL_SECTIONS.map((section) => (
            <SettingSection key={section.titleId} section={section} things={layers} />
          ))}
        </>
      )}
      {offer.isSupportShadow && !offer.isPGM && (
        <SettingSection
          section={shadowSection}
          things={layers}
          onReset={() => void shadowSetting.set(layers, resetFields(shadowSection))}
        />
      )}
    </>
  );
}

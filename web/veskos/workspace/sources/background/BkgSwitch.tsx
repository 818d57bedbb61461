import { SectionRows } from '../../../../kit/form/SectionRows';
import { nameLayer } from '../../../layers/actions/layerRefs';
import { backgroundSwitchSection } from '../../../layers/attributes/backgroundSettings';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findActiveBackground } from '../../../layers/lookups/findActiveBackground';

/** Switches the background of the activated screen on and off. */
export function BkgSwitch() {
  const layer = useEditorStore(findActiveBackground);
  return (
    <div className="bkg-switch-container">
      {layer && <SectionRows key={nameLayer(layer)} section={backgroundSwitchSection} things={[layer]} />}
    </div>
  );
}

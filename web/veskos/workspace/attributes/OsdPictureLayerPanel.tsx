import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { section } from '../../device/settings/section';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { opacitySection } from '../../layers/attributes/effectSections';
import { findOsdPictureUrl, osdSwitchSetting } from '../../layers/attributes/osdPicture';
import type { LayerOffer } from './layerAttrTabs';
import { useSelectedLayers } from './useSelectedLayers';

const osdSwitchSection = section({
  titleId: 'layer-source-tab-osd-picture',
  setting: osdSwitchSetting,
  fields: [{ kind: 'switch', path: '', labelId: 'layer-osd-enable' }],
});

/** The attributes of a picture that lies over a screen. */
export function OsdPictureLayerPanel({ offer }: { offer: LayerOffer }) {
  const formatMessage = useFormatMessage();
  const [layer] = useSelectedLayers();
  useDeviceSection(layer?.sn, DeviceStoreKey.pictureList);
  if (!layer) return null;
  const url = findOsdPictureUrl(layer);
  return (
    <SettingSection
      section={osdSwitchSection}
      things={[layer]}
      above={
        url && <img className="osd-picture" src={url} alt={formatMessage({ id: 'layer-source-tab-osd-picture' })} />
      }
    >
      {offer.isSupportOsdImgOpacity && <SectionRows section={opacitySection} things={[layer]} />}
    </SettingSection>
  );
}

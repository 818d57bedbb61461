import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useObstacle } from '../../../kit/form/useObstacle';
import { section } from '../../device/settings/section';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { osdOpacitySection } from '../../layers/attributes/effectSections';
import { findOsdPictureUrl, osdSwitchSetting } from '../../layers/attributes/osdPicture';
import type { EditorLayer } from '../../layers/editorTypes';
import { clearOsdPicture } from '../../layers/osd/clearOsdPicture';
import type { LayerOffer } from './layerAttrTabs';
import { useSelectedLayers } from './useSelectedLayers';

const osdSwitchSection = section({
  titleId: 'layer-source-tab-osd-picture',
  setting: osdSwitchSetting,
  fields: [{ kind: 'switch', path: '', labelId: 'layer-osd-enable' }],
});

/** The attributes of a picture that lies over all layers of a screen. */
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
      {url && <ClearButton layer={layer} />}
      {offer.isSupportOsdImgOpacity && <SectionRows section={osdOpacitySection} things={[layer]} />}
    </SettingSection>
  );
}

function ClearButton({ layer }: { layer: EditorLayer }) {
  const formatMessage = useFormatMessage();
  const obstacle = useObstacle(osdSwitchSetting, layer) as MessageId | undefined;
  return (
    <KitButton
      size="small"
      danger
      disabled={obstacle !== undefined}
      title={obstacle && formatMessage({ id: obstacle })}
      onClick={() => void clearOsdPicture(layer)}
    >
      {formatMessage({ id: 'osd-picture-clear' })}
    </KitButton>
  );
}

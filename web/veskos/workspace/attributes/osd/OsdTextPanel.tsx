import { useMemo, useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../../kit/form/SettingSection';
import { useObstacle } from '../../../../kit/form/useObstacle';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { section } from '../../../device/settings/section';
import { OsdComponentType } from '../../../foundation/enums/layer';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import type { OsdComponent } from '../../../foundation/types/osd';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { nameLayer } from '../../../layers/actions/layerRefs';
import { osdSwitchSetting } from '../../../layers/attributes/osdPicture';
import type { EditorLayer } from '../../../layers/editorTypes';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { listComponents } from '../../../layers/osd/listComponents';
import { getOsdPartName, osdSections } from '../../../layers/osd/osdSections';
import { clearOsd, osdSetting } from '../../../layers/osd/osdSetting';
import { isSupportQWeather } from '../../../layers/osd/osdSupport';
import { useSelectedLayers } from '../useSelectedLayers';
import { FontTools } from './FontTools';
import { OsdWordField } from './OsdWordField';
import { WeatherOsdSettings } from './WeatherOsdSettings';
import './osdTextPanel.css';

const switchSection = section({
  titleId: 'layer-source-tab-text-osd',
  setting: osdSwitchSetting,
  fields: [{ kind: 'switch', path: '', labelId: 'osd-layer-switch' }],
});

/** The texts that lie over a programme. One of them is selected here or on the canvas, and shows its settings. */
export function OsdTextPanel() {
  const [layer] = useSelectedLayers();
  const selectedIds = useEditorStore(({ selectedComponentIds }) => selectedComponentIds);
  if (!layer) return null;
  const components = listComponents(layer);
  const selected = components.filter(({ componentId }) => selectedIds.includes(componentId));
  const [only] = selected.length === 1 ? selected : [];
  return (
    <>
      <SettingSection section={switchSection} things={[layer]}>
        {/* The key withdraws the question about one layer's texts when a key of the desk selects another layer. */}
        <ComponentList key={nameLayer(layer)} layer={layer} components={components} selected={selected} />
      </SettingSection>
      {only && <ComponentSections key={`${nameLayer(layer)} ${only.componentId}`} layer={layer} component={only} />}
    </>
  );
}

interface ComponentListProps {
  layer: EditorLayer;
  components: readonly OsdComponent[];
  selected: readonly OsdComponent[];
}

function ComponentList({ layer, components, selected }: ComponentListProps) {
  const formatMessage = useFormatMessage();
  const [isAsking, setAsking] = useState(false);
  const select = ({ componentId }: OsdComponent) => useEditorStore.getState().setSelectedComponentIds([componentId]);
  const obstacle = useObstacle(osdSetting, layer) as MessageId | undefined;
  const hint: MessageId = components.length === 0 ? 'osd-empty' : 'osd-edit-tips';
  const notice = obstacle ?? (selected.length === 1 ? undefined : hint);
  return (
    <div className="osd-components">
      {components.map((component) => (
        <KitButton
          key={component.componentId}
          size="small"
          type={selected.includes(component) ? 'primary' : 'default'}
          aria-pressed={selected.includes(component)}
          onClick={() => select(component)}
        >
          {formatMessage({ id: getOsdPartName(component.componentType) })}
        </KitButton>
      ))}
      {notice && (
        <p className="quiet" role="status">
          {formatMessage({ id: notice })}
        </p>
      )}
      {components.length > 0 && (
        <KitButton
          size="small"
          danger
          disabled={obstacle !== undefined}
          title={obstacle && formatMessage({ id: obstacle })}
          onClick={() => setAsking(true)}
        >
          {formatMessage({ id: 'osd-clear' })}
        </KitButton>
      )}
      {isAsking && (
        <ActionDialog
          titleId="common-title-tips"
          okId="common-action-ok"
          obstacle={obstacle && formatMessage({ id: obstacle })}
          act={async () => void (await clearOsd(layer))}
          onClose={() => setAsking(false)}
        >
          <p>{formatMessage({ id: obstacle ?? 'clear-osd-confirm' })}</p>
        </ActionDialog>
      )}
    </div>
  );
}

function ComponentSections({ layer, component }: { layer: EditorLayer; component: OsdComponent }) {
  const { componentId, componentType } = component;
  useDeviceSection(layer.sn, DeviceStoreKey.osdFontList);
  const { place, font, content, setting } = useMemo(
    () => osdSections(componentId, componentType),
    [componentId, componentType],
  );
  const isText = componentType === OsdComponentType.text || componentType === OsdComponentType.dynamicText;
  const isDisabled = useObstacle(setting, layer) !== undefined;
  return (
    <>
      <SettingSection
        section={content}
        things={[layer]}
        above={
          <>
            {isText && <OsdWordField layer={layer} component={component} setting={setting} isDisabled={isDisabled} />}
            {component.weather && (
              <WeatherOsdSettings
                sn={layer.sn}
                isDisabled={isDisabled}
                data={component.weather}
                isSupportQWeather={isSupportQWeather(layer.sn)}
                onChange={(weather) => void setting.set([layer], (held) => ({ ...held, weather }))}
              />
            )}
          </>
        }
      />
      <SettingSection section={place} things={[layer]} />
      <SettingSection section={font} things={[layer]} above={<FontTools sn={layer.sn} isDisabled={isDisabled} />} />
    </>
  );
}

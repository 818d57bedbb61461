import { Clock, CloudSun, type LucideIcon, MoveHorizontal, Type } from 'lucide-react';
import type { KeyboardEvent } from 'react';
import { CustomSwitch } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { useEmptyText } from '../../../device/hooks/useEmptyText';
import { holdsPictures } from '../../../device/sources/sourceTabs';
import { OsdComponentType } from '../../../foundation/enums/layer';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType, PictureType, LayerSourceTabLabel as Tab } from '../../../foundation/enums/source';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import type { OsdTemplate } from '../../../foundation/types/osd';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { SearchedText } from '../../../foundation/ui/SearchedText';
import { type LibrarySource, matchesSearch } from '../../../inputs/sources/librarySource';
import { isInTheWay } from '../../../layers/actions/isInTheWay';
import { osdSwitchSetting } from '../../../layers/attributes/osdPicture';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { getDeviceOsdLayer, restoreOsdLayer } from '../../../layers/osd/dropOsd';
import { listComponents } from '../../../layers/osd/listComponents';
import { isOsdPresetDisabled } from '../../../layers/osd/osdSupport';
import { DeviceFold } from '../DeviceFold';
import { DeviceGallery } from '../gallery/DeviceGallery';
import { GalleryTransferProgress } from '../gallery/GalleryTransferProgress';
import type { SourceListProps } from '../InputSourceWithGroup';
import { pressBarredTile, pressSource } from '../pressSource';
import { putWithoutPointer } from '../putWithoutPointer';
import { useSourceFold } from '../useSourceFold';
import './osdPresets.css';

/** What can be shown over the whole programme of a device: texts, a clock and the weather, or a picture. */
export function OsdPresetPanel({ snList, search }: SourceListProps) {
  return (
    <div className="osd-panel">
      {snList.map((sn) => (
        <OsdPresetGroup key={sn} sn={sn} search={search} />
      ))}
    </div>
  );
}

function OsdPresetGroup({ sn, search }: { sn: string; search: string }) {
  const formatMessage = useFormatMessage();
  const [isOpen, toggleFold] = useSourceFold(`osd ${sn}`);
  const describeEmpty = useEmptyText([sn]);
  const templates = useDeviceSection(sn, DeviceStoreKey.osdTemplateList) ?? [];
  const presets = templates.map((template) => ({ template, source: toSource(sn, template) }));
  const unsupported = formatMessage({ id: 'osd-unsupported' });
  useDeviceSection(sn, DeviceStoreKey.xml);
  return (
    <DeviceFold
      sn={sn}
      isOpen={isOpen}
      onToggle={toggleFold}
      tools={<OsdSwitch sn={sn} />}
      notice={!isOpen && <GalleryTransferProgress sn={sn} kind={PictureType.OSD} />}
    >
      {(obstacle) => (
        <>
          <div className="osd-panel-container">
            <h4 className="list-header">{formatMessage({ id: 'osd-preset' })}</h4>
            {presets.length === 0 && <p className="quiet">{describeEmpty('osd-preset-empty')}</p>}
            <ul>
              {presets
                .filter(({ source }) => matchesSearch(source, search))
                .map(({ template, source }) => (
                  <OsdPresetItem
                    key={template.id}
                    template={template}
                    source={source}
                    obstacle={obstacle ?? (isOsdPresetDisabled(sn, template) ? unsupported : undefined)}
                  />
                ))}
            </ul>
          </div>
          {holdsPictures(sn, PictureType.OSD) && (
            <DeviceGallery sn={sn} search={search} tab={Tab.OSDPicture} titleId={Tab.Picture} />
          )}
        </>
      )}
    </DeviceFold>
  );
}

function toSource(sn: string, { id, name }: OsdTemplate): LibrarySource {
  const { width, height } = readDeviceScreenList(sn)[0]?.mosaic.window ?? { width: 0, height: 0 };
  return { sn, sourceType: LayerSourceType.textOSD, sourceId: id, name, width, height };
}

/**
 * Shows or hides what lies over the programme of the device. It is there without an OSD layer too, since the gallery opens
 * only once there is one.
 */
function OsdSwitch({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const layer = useEditorStore(() => getDeviceOsdLayer(sn));
  if (!layer && !holdsPictures(sn, PictureType.OSD)) return null;

  function turn(isOn: boolean): void {
    if (!layer) void restoreOsdLayer(sn);
    else if (!isInTheWay(osdSwitchSetting.findObstacle(layer) as MessageId | undefined)) {
      void osdSwitchSetting.set([layer], () => (isOn ? OnOff.on : OnOff.off));
    }
  }

  return (
    <CustomSwitch
      size="small"
      aria-label={formatMessage({ id: 'osd-layer-switch' })}
      checked={layer?.enable === OnOff.on}
      onChange={turn}
    />
  );
}

const ICONS: Record<OsdComponentType, LucideIcon> = {
  [OsdComponentType.text]: Type,
  [OsdComponentType.dynamicText]: MoveHorizontal,
  [OsdComponentType.time]: Clock,
  [OsdComponentType.weather]: CloudSun,
};

interface OsdPresetItemProps {
  template: OsdTemplate;
  source: LibrarySource;
  /** Why the preset cannot be used now. */
  obstacle: string | undefined;
}

function OsdPresetItem({ template, source, obstacle }: OsdPresetItemProps) {
  const isShown = useEditorStore(() => {
    const layer = getDeviceOsdLayer(source.sn);
    const isOn = layer?.enable === OnOff.on && listComponents(layer).length > 0;
    return isOn && layer.osd?.preset?.id === template.id;
  });
  const types = [...new Set(template.preset.osdInfo.text?.components.map(({ componentType }) => componentType))];

  function putOnAir(event: KeyboardEvent): void {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    if (obstacle) toast.warning(obstacle);
    else if (!event.repeat) putWithoutPointer(source);
  }

  return (
    <li>
      <button
        type="button"
        className="osd-preset"
        data-name={source.name}
        aria-disabled={Boolean(obstacle)}
        title={obstacle}
        onPointerDown={({ nativeEvent }) =>
          obstacle ? pressBarredTile(nativeEvent, obstacle) : pressSource(nativeEvent, source)
        }
        onContextMenu={(event) => event.preventDefault()}
        onKeyDown={putOnAir}
      >
        {isShown && <OsdPresetDot />}
        <span>
          <SearchedText text={source.name} />
        </span>
        {types.map((type) => {
          const Icon = ICONS[type];
          return <Icon key={type} size={14} aria-hidden />;
        })}
      </button>
    </li>
  );
}

interface OsdPresetDotProps {
  color?: string;
  /** The size of the mark, in pixels. */
  size?: { w?: number; h?: number };
}

/** Marks the preset that is on air. */
export function OsdPresetDot({ color = '#17CF2A', size }: OsdPresetDotProps) {
  const { w, h } = { w: 6, h: 6, ...size };
  return <i className="osd-preset-dot" style={{ width: w, height: h, background: color }} />;
}

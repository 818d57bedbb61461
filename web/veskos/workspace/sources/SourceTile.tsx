import { Crop, Link2, type LucideIcon, PanelsLeftRight } from 'lucide-react';
import { type KeyboardEvent, memo, type ReactNode } from 'react';
import { toast } from '../../../kit/toast/toast';
import { isScreenSource } from '../../device/sources/sourceKinds';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import { type LibrarySource, toSourceKey } from '../../inputs/sources/librarySource';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findSourceScreen } from '../../layers/lookups/shownSources';
import { ScreenPicture } from '../screenList/ScreenPicture';
import { CropMenu } from './CropMenu';
import { pressSource } from './pressSource';
import { putWithoutPointer } from './putWithoutPointer';

const KIND_ICONS: Partial<Record<LayerSourceType, LucideIcon>> = {
  [LayerSourceType.crop]: Crop,
  [LayerSourceType.splice]: PanelsLeftRight,
};

const useIsShownIn = (region: RegionFlag, source: LibrarySource) =>
  useDeviceValue(source.sn, DeviceStoreKey.layerList, (layers) =>
    isSourceShownIn(region, source, layers, readDeviceLiveBkgSourceList(source.sn)),
  );

/** A screen is shown as its layers, since few devices send its picture. */
function TilePicture({ source }: { source: LibrarySource }) {
  const screen = useEditorStore(({ screenListModel }) =>
    isScreenSource(source.sourceType) ? findSourceScreen(source, screenListModel) : undefined,
  );
  if (!screen) return <SourcePicture {...source} />;
  return (
    <ScreenPicture
      screen={screen}
      region={source.sourceType === LayerSourceType.PVW ? RegionFlag.PVW : RegionFlag.PGM}
    />
  );
}

interface SourceTileProps {
  source: LibrarySource;
  /** Why the sources of its device cannot be used now. */
  obstacle?: string;
  /** What else can be done with it. */
  menu?: ReactNode;
  /** Set while sources are being chosen. A click then chooses this one, and it cannot be dragged. */
  choice?: { isChosen: boolean; onToggle(): void };
}

export const SourceTile = memo(({ source, obstacle, menu, choice }: SourceTileProps) => {
  const formatMessage = useFormatMessage();
  const isOnAir = useIsShownIn(RegionFlag.PGM, source);
  const isInPreview = useIsShownIn(RegionFlag.PVW, source);
  const { name, alias, signal, width, height, isShared } = source;
  const KindIcon = KIND_ICONS[source.sourceType];
  const trouble = signal && signal.tone !== 'good' ? formatMessage({ id: signal.textId }) : undefined;
  const format = trouble ?? ((source.sourceType !== LayerSourceType.crop && signal?.timing) || `${width}×${height}`);
  const origin = [alias, isShared && formatMessage({ id: 'device.source.global' }), format].filter(Boolean).join(' · ');

  function putOnPreview(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || choice) return;
    event.preventDefault();
    if (obstacle) toast.warning(obstacle);
    else if (!event.repeat) putWithoutPointer(source);
  }

  return (
    <li
      className="source-tile card-with-menu"
      data-source={toSourceKey(source)}
      data-name={name}
      data-pgm={isOnAir}
      data-pvw={isInPreview}
    >
      <button
        type="button"
        className="grip"
        aria-disabled={Boolean(obstacle)}
        aria-pressed={choice?.isChosen}
        title={[name, origin, obstacle ?? formatMessage({ id: 'source-library-how' })].join('\n')}
        onClick={choice?.onToggle}
        onPointerDown={({ nativeEvent }) => {
          if (choice) return;
          if (obstacle) toast.warning(obstacle);
          else pressSource(nativeEvent, source);
        }}
        // A tile that took the focus from the mouse would make a second layer at the next Enter.
        onMouseDown={(event) => event.preventDefault()}
        onContextMenu={(event) => event.preventDefault()}
        onKeyDown={putOnPreview}
      >
        <span className="picture" data-tone={signal?.tone}>
          <TilePicture source={source} />
          <span className="origin">
            {isShared && <Link2 size={12} aria-hidden />}
            {KindIcon && <KindIcon size={12} aria-hidden />}
            {alias}
          </span>
          {trouble && <span className="trouble">{trouble}</span>}
          <span className="uses">
            {isInPreview && <mark className="tag preview">PVW</mark>}
            {isOnAir && <mark className="tag programme">PGM</mark>}
          </span>
        </span>
        <span className="name" data-tone={signal?.tone}>
          {name}
        </span>
      </button>
      {!obstacle && !choice && (menu ?? <CropMenu source={source} />)}
    </li>
  );
});

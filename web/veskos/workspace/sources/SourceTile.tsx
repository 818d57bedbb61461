import { Crop, Link2, type LucideIcon, PanelsLeftRight } from 'lucide-react';
import { memo, type ReactNode } from 'react';
import { SourceBackupRole } from '../../device/sources/backupPairRules';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SearchedText } from '../../foundation/ui/SearchedText';
import { formatSize } from '../../foundation/utils/formatTiming';
import { type LibrarySource, toSourceKey } from '../../inputs/sources/librarySource';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { CropMenu } from './CropMenu';
import { pressSource } from './pressSource';
import { type SourceChoice, SourceGrip } from './SourceGrip';
import { TilePicture } from './TilePicture';

const KIND_ICONS: Partial<Record<LayerSourceType, LucideIcon>> = {
  [LayerSourceType.crop]: Crop,
  [LayerSourceType.splice]: PanelsLeftRight,
};

const useIsShownIn = (region: RegionFlag, source: LibrarySource) =>
  useDeviceValue(source.sn, DeviceStoreKey.layerList, (layers) =>
    isSourceShownIn(region, source, layers, readDeviceLiveBkgSourceList(source.sn)),
  );

/** Says which source of a backup pair is shown. */
function BackupMark({ role }: { role: SourceBackupRole }) {
  const isBackup = role === SourceBackupRole.backup;
  const title = useFormatMessage()({ id: isBackup ? 'backup-source' : 'main-source' });
  return (
    <abbr className="backup-mark" data-backup={isBackup} title={title}>
      {isBackup ? 'BAK' : 'MAIN'}
    </abbr>
  );
}

interface SourceTileProps {
  source: LibrarySource;
  /** Why the sources of its device cannot be used now. */
  obstacle?: string;
  /** The menu with what else can be done with the source. */
  menu?: ReactNode;
  choice?: SourceChoice;
}

export const SourceTile = memo(({ source, obstacle, menu, choice }: SourceTileProps) => {
  const formatMessage = useFormatMessage();
  const isOnAir = useIsShownIn(RegionFlag.PGM, source);
  const isInPreview = useIsShownIn(RegionFlag.PVW, source);
  const { name, alias, signal, width, height, isShared, roleOnAir } = source;
  const KindIcon = KIND_ICONS[source.sourceType];
  const trouble = signal && signal.tone !== 'good' ? formatMessage({ id: signal.textId }) : undefined;
  const format =
    trouble ?? ((source.sourceType !== LayerSourceType.crop && signal?.timing) || formatSize({ width, height }));
  const origin = [alias, isShared && formatMessage({ id: 'device.source.global' }), format].filter(Boolean).join(' · ');

  return (
    <li
      className="source-tile card-with-menu"
      data-source={toSourceKey(source)}
      data-name={name}
      data-pgm={isOnAir}
      data-pvw={isInPreview}
    >
      <SourceGrip
        source={source}
        obstacle={obstacle}
        choice={choice}
        tip={[name, origin]}
        press={pressSource}
        onClick={choice?.onToggle}
      >
        <span className="picture" data-tone={signal?.tone}>
          <TilePicture source={source} />
          {trouble && <span className="trouble">{trouble}</span>}
          <span className="head">
            <span className="origin">
              {isShared && <Link2 size={12} aria-hidden />}
              {KindIcon && <KindIcon size={12} aria-hidden />}
              {alias && (
                <span>
                  <SearchedText text={alias} />
                </span>
              )}
              {roleOnAir !== undefined && <BackupMark role={roleOnAir} />}
            </span>
            <span className="uses">
              {isInPreview && <mark className="tag preview">PVW</mark>}
              {isOnAir && <mark className="tag programme">PGM</mark>}
            </span>
          </span>
        </span>
        <span className="name" data-tone={signal?.tone}>
          <SearchedText text={name} />
        </span>
      </SourceGrip>
      {!obstacle && !choice && (menu ?? <CropMenu source={source} />)}
    </li>
  );
});

import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType } from '../../../foundation/enums/source';
import { colon } from '../../../foundation/messages/colon';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { LibrarySource } from '../../../inputs/sources/librarySource';
import { isSourceShownIn } from '../../../inputs/sources/sourceUse';
import type { KeptLiveBkg } from '../../../layers/liveBkg/liveBkgEditStore';
import { renameLiveBKGSourceInList } from '../../../layers/liveBkg/saveLiveBkg';
import { InlineName } from '../../liveBkg/InlineName';
import { pressAndHoldSource } from '../pressSource';
import { type SourceChoice, SourceGrip } from '../SourceGrip';
import { LiveBkgPicture } from './LiveBkgPicture';

interface LiveBkgSourceCardProps {
  item: KeptLiveBkg;
  screen: ScreenRecord;
  /** Why the live background cannot be used now. */
  obstacle: string | undefined;
  choice: SourceChoice | undefined;
  onDelete(): void;
}

/** Makes a source of a live background. It belongs to its screen, and covers all of it. */
const toLibrarySource = ({ sn, id, name }: KeptLiveBkg, { mosaic }: ScreenRecord): LibrarySource => ({
  sn,
  sourceType: LayerSourceType.liveBKG,
  sourceId: id,
  name,
  width: mosaic.window.width,
  height: mosaic.window.height,
  sourceTab: LayerSourceTabLabel.LiveBKG,
});

export function LiveBkgSourceCard({ item, screen, obstacle, choice, onDelete }: LiveBkgSourceCardProps) {
  const formatMessage = useFormatMessage();
  const source = toLibrarySource(item, screen);
  const { sn } = source;
  const useShownIn = (region: RegionFlag) =>
    useDeviceValue(sn, DeviceStoreKey.layerList, (layers) => isSourceShownIn(region, source, layers));
  const [isOnAir, isInPreview] = [useShownIn(RegionFlag.PGM), useShownIn(RegionFlag.PVW)];
  const serial = String(item.serial).padStart(2, '0');

  return (
    <li
      className="source-tile card-with-menu live-bkg-card"
      data-name={item.name}
      data-serial={item.serial}
      data-pgm={isOnAir}
      data-pvw={isInPreview}
    >
      <SourceGrip
        source={source}
        obstacle={obstacle}
        choice={choice}
        tip={[item.name]}
        label={`${serial} ${item.name}`}
        press={pressAndHoldSource}
        onClick={() => !obstacle && choice?.onToggle()}
      >
        <span className="picture">
          <LiveBkgPicture {...source} />
          <span className="head">
            <span className="origin">{serial}</span>
            <span className="uses">
              {isInPreview && <mark className="tag preview">PVW</mark>}
              {isOnAir && <mark className="tag programme">PGM</mark>}
              {item.isUsed === OnOff.on && !isInPreview && !isOnAir && (
                <mark className="tag">{formatMessage({ id: 'device-engineering-used' })}</mark>
              )}
            </span>
          </span>
        </span>
      </SourceGrip>
      <InlineName
        name={item.name}
        label={formatMessage({ id: 'rename' })}
        onRename={choice || obstacle || item.id <= 0 ? undefined : (name) => renameLiveBKGSourceInList(item, name)}
      />
      {!choice && !obstacle && (
        <IconButton
          className="more"
          size="small"
          icon="icon-shanchu"
          label={`${formatMessage({ id: 'common-delete' })}${colon()}${item.name}`}
          onClick={onDelete}
        />
      )}
    </li>
  );
}

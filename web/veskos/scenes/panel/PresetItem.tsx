import { Checkbox } from 'antd';
import { Save } from 'lucide-react';
import { memo } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { leaveFocus } from '../../../kit/controls/leaveFocus';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { PresetLoadType } from '../../foundation/enums/presets';
import { colon } from '../../foundation/messages/colon';
import { changeInBatch } from '../../foundation/stores/changeBatch';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { SceneThumbnail } from '../../layers/SceneThumbnail';
import { listPresetLooks } from '../list/presetLook';
import { loadPresetFromList } from '../load/loadPresetFromList';
import { presetDialogAtom } from './presetDialog';

interface PresetItemProps {
  preset: AggregatedPreset;
  hasPicture: boolean;
  showsSerial: boolean;
  /** Why no preset can be loaded now. A press then only tells it. */
  obstacle: string | undefined;
  /** Whether the load of this preset runs or waits. */
  isLoading: boolean;
  /**
   * Whether the preset is ticked in the selection mode, where a press ticks it and loads nothing. Undefined outside
   * that mode.
   */
  isTicked?: boolean;
  onTick(serial: number): void;
}

export const PresetItem = memo(function PresetItem(props: PresetItemProps) {
  const { preset, hasPicture, showsSerial, obstacle, isLoading, isTicked, onTick } = props;
  const formatMessage = useFormatMessage();
  const { serial, name, currentRegion, sceneInfoList } = preset;
  const looks = hasPicture ? listPresetLooks(preset) : [];
  const isInPreview = Boolean(currentRegion & RegionUsage.pvw);
  const isOnAir = Boolean(currentRegion & RegionUsage.pgm);
  const isRelative = sceneInfoList.some(({ loadType }) => loadType === PresetLoadType.relative);
  const screenNames = new Set(
    sceneInfoList.flatMap(({ screens }) => screens.flatMap((one) => (one.exist ? one.name : []))),
  );
  const tip = [
    name,
    isTicked === undefined && obstacle,
    [...screenNames].join(', ') || formatMessage({ id: 'preset-screens-gone' }),
    isRelative && formatMessage({ id: 'preset-relative-tip' }),
  ];

  const commands = [
    {
      key: 'overwrite',
      icon: <Save aria-hidden />,
      label: formatMessage({ id: 'preset-overwrite' }),
      onClick: () => presetDialogAtom.set({ kind: 'save', serial }),
    },
    {
      key: 'rename',
      icon: <KitIcon type="icon-bianji" />,
      label: formatMessage({ id: 'rename' }),
      onClick: () => presetDialogAtom.set({ kind: 'rename', serial }),
    },
    {
      key: 'delete',
      icon: <KitIcon type="icon-shanchu" />,
      label: formatMessage({ id: 'delete' }),
      danger: true,
      onClick: () => presetDialogAtom.set({ kind: 'delete', serials: [serial] }),
    },
  ];

  return (
    <div
      className={hasPicture ? 'preset-item card-with-menu' : 'preset-item'}
      data-serial={serial}
      data-name={name}
      data-shown={isOnAir ? 'programme' : isInPreview ? 'preview' : undefined}
      data-ticked={isTicked}
    >
      <button
        type="button"
        className="load"
        title={tip.filter(Boolean).join('\n')}
        aria-busy={isLoading}
        aria-disabled={isTicked === undefined && obstacle !== undefined}
        aria-pressed={isTicked}
        // The item takes no focus from a click: the keys still belong to the layers, and the space bar does not load
        // the preset again.
        onMouseDown={leaveFocus}
        // The second click of a double click would load the preset again, or take its tick back.
        onClick={({ detail: clickCount }) => {
          if (clickCount > 1) return;
          if (isTicked !== undefined) onTick(serial);
          else void changeInBatch(() => loadPresetFromList(serial));
        }}
      >
        {hasPicture && (
          <span className="picture">
            {looks.map(({ guid, ...look }) => (
              <span key={guid} style={{ flexGrow: look.screen.width / look.screen.height }}>
                <SceneThumbnail {...look} />
              </span>
            ))}
          </span>
        )}
        <span className="caption">
          {showsSerial && <span className="quiet">{serial}</span>}
          <span className="name ellipsis">{name}</span>
        </span>
        <span className="marks">
          {isLoading && <KitIcon type="icon-loader-4-line" />}
          {isInPreview && <mark className="tag preview">PVW</mark>}
          {isOnAir && <mark className="tag programme">PGM</mark>}
        </span>
      </button>
      {isTicked === undefined ? (
        <PopupMenu items={commands} placement="bottomRight">
          <IconButton
            className="more"
            size="small"
            icon="icon-more"
            label={`${name}${colon()}${formatMessage({ id: 'common.more' })}`}
          />
        </PopupMenu>
      ) : (
        <Checkbox className="more" aria-label={name} tabIndex={-1} checked={isTicked} onChange={() => onTick(serial)} />
      )}
    </div>
  );
});

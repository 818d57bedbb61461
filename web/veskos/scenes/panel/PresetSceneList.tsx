import { type KeyboardEvent, useRef } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { PresetLoad } from '../load/PresetLoad';
import { turnsAtom } from '../switching/Turn';
import { PresetItem } from './PresetItem';
import { presetDialogAtom } from './presetDialog';

interface PresetSceneListProps {
  presets: readonly AggregatedPreset[];
  hasCards: boolean;
  showsSerial: boolean;
  /** Why no preset can be loaded now. */
  obstacle: string | undefined;
  /** The serials of the ticked presets in the selection mode, and otherwise undefined. */
  ticked: readonly number[] | undefined;
  onTick(serial: number): void;
  /** Is called when the presets of a question were deleted, while that is still open. */
  onDeleted(): void;
}

/** How far beyond the view rows are drawn, so that an arrow key finds the next one there. */
const DRAWN_BEYOND_PX = 200;

/** The presets as a list or as cards. Only the rows in view are drawn. Arrow keys move the focus and load nothing. */
export function PresetSceneList(props: PresetSceneListProps) {
  const { presets, hasCards, showsSerial, obstacle, ticked, onTick, onDeleted } = props;
  const loading = useAtomValue(turnsAtom).flatMap((turn) => (turn instanceof PresetLoad ? turn.wanted.serial : []));
  const scroller = useRef<VirtuosoHandle>(null);
  const columns = hasCards ? 2 : 1;

  /** Moves the focus to the preset at this place, which may not be drawn yet. */
  function focusPlace(list: HTMLElement, place: number): void {
    const item = `[data-serial="${presets[place]?.serial}"] .load`;
    const focus = () => list.querySelector<HTMLElement>(item)?.focus();
    scroller.current?.scrollIntoView({
      index: Math.floor(place / columns),
      done: () => requestAnimationFrame(focus),
    });
  }

  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const serial = Number((event.target as HTMLElement).closest<HTMLElement>('.preset-item')?.dataset.serial);
    if (!serial) return;
    if (event.key === 'Home') focusPlace(event.currentTarget, 0);
    else if (event.key === 'End') focusPlace(event.currentTarget, presets.length - 1);
    else if (event.key === 'F2' && !ticked) presetDialogAtom.set({ kind: 'rename', serial });
    else if (event.key === 'Delete') {
      presetDialogAtom.set({ kind: 'delete', serials: ticked?.length ? ticked : [serial], onDeleted });
    } else if (!(event.repeat && event.key === 'Enter')) return;
    // The page's shortcuts would act on the selected layer, and a held Enter key would load again and again.
    event.preventDefault();
  }

  return (
    <Virtuoso
      key={columns}
      ref={scroller}
      className="preset-scene-list"
      data-view={hasCards ? 'cards' : 'list'}
      tabIndex={-1}
      totalCount={Math.ceil(presets.length / columns)}
      increaseViewportBy={DRAWN_BEYOND_PX}
      onKeyDown={onKeyDown}
      itemContent={(row) => (
        <div className="preset-row">
          {presets.slice(row * columns, (row + 1) * columns).map((preset) => (
            <PresetItem
              key={preset.serial}
              preset={preset}
              hasPicture={hasCards}
              showsSerial={showsSerial}
              isLoading={loading.includes(preset.serial)}
              obstacle={obstacle}
              isTicked={ticked?.includes(preset.serial)}
              onTick={onTick}
            />
          ))}
        </div>
      )}
    />
  );
}

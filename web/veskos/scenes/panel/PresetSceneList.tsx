import { type KeyboardEvent, useRef, useState } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { sceneLoadTasksAtom } from '../load/SceneLoadScheduler';
import { PresetItem } from './PresetItem';
import { presetDialogAtom } from './presetDialog';

interface PresetSceneListProps {
  presets: readonly AggregatedPreset[];
  hasCards: boolean;
  showsSerial: boolean;
  /** Only in the selection mode. */
  ticked: readonly number[] | undefined;
  onTick(serial: number): void;
}

/** An arrow key finds the next row drawn already. */
const DRAWN_BEYOND_PX = 200;

/** Only the rows in view are drawn. Arrow keys move the focus and load nothing. */
export function PresetSceneList({ presets, hasCards, showsSerial, ticked, onTick }: PresetSceneListProps) {
  const { active, pending } = useAtomValue(sceneLoadTasksAtom);
  const scroller = useRef<VirtuosoHandle>(null);
  const [focusedSerial, setFocusedSerial] = useState<number>();
  const [drawnRows, setDrawnRows] = useState({ startIndex: 0, endIndex: 0 });
  const columns = hasCards ? 2 : 1;
  const rowOf = (place: number) => Math.floor(place / columns);
  const focusedPlace = presets.findIndex(({ serial }) => serial === focusedSerial);
  const isFocusedDrawn = rowOf(focusedPlace) >= drawnRows.startIndex && rowOf(focusedPlace) <= drawnRows.endIndex;
  const tabStop = presets[isFocusedDrawn ? focusedPlace : drawnRows.startIndex * columns];

  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const list = event.currentTarget;
    const serial = Number((event.target as HTMLElement).closest<HTMLElement>('.preset-item')?.dataset.serial);
    const place = presets.findIndex((preset) => preset.serial === serial);
    if (place < 0) return;
    const last = presets.length - 1;
    const steps = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns, Home: -last, End: last };
    const step = steps[event.key as keyof typeof steps];

    if (step !== undefined) {
      const next = Math.min(Math.max(place + step, 0), last);
      const focus = () => list.querySelector<HTMLElement>(`[data-serial="${presets[next]?.serial}"] .load`)?.focus();
      focus();
      scroller.current?.scrollIntoView({ index: rowOf(next), done: () => requestAnimationFrame(focus) });
      setFocusedSerial(presets[next]?.serial);
    } else if (event.key === 'F2' && !ticked) presetDialogAtom.set({ kind: 'rename', serial });
    else if (event.key === 'Delete') {
      presetDialogAtom.set({ kind: 'delete', serials: ticked?.length ? ticked : [serial] });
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
      rangeChanged={setDrawnRows}
      onKeyDown={onKeyDown}
      itemContent={(row) => (
        <div className="preset-row">
          {presets.slice(row * columns, (row + 1) * columns).map((preset) => (
            <PresetItem
              key={preset.serial}
              preset={preset}
              hasPicture={hasCards}
              showsSerial={showsSerial}
              isLoading={preset.serial === active?.serial || preset.serial === pending?.serial}
              isTabStop={preset === tabStop}
              isTicked={ticked?.includes(preset.serial)}
              onTick={onTick}
            />
          ))}
        </div>
      )}
    />
  );
}

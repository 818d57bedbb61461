/*
 * Draws one KVM preset as a card in which its name, input, number of screens, screen sizes and
 * main screen can be edited. The card keeps only what concerns the view, such as the selected
 * screen and whether the name is being typed; the settings come from the preset it is given. Edits
 * go through one hand on the store's setting, as functions that turn the old settings into new
 * ones, while activation goes straight to the store. The tiles report the number of the screen
 * that was picked, and the two size fields then work on that screen.
 */
import { Checkbox, Radio, Tooltip } from 'antd';
import { useState } from 'react';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { KitInput } from '../../../../kit/controls/textInputs';
import { useTypedText } from '../../../../kit/controls/useTypedText';
import { useDrawing } from '../../../../kit/form/useDrawing';
import { useHand } from '../../../../kit/form/useHand';
import { KVM_SCREEN_COUNT_RANGE, KVM_SOURCE_OPTIONS } from '../../../desk/media/kvmPresets';
import { OnOff } from '../../../foundation/enums/screen';
import { logger } from '../../../foundation/logging/logger';
import { colon } from '../../../foundation/messages/colon';
import type { KvmPresetRecord } from '../../../foundation/types/peripherals';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { KvmPresetStore } from './kvmPresetStore';
import { countPages, type KvmSettings, resizeScreen, setScreenCount, TILES_PER_PAGE } from './kvmScreens';
import { swipeDirection } from './swipeDirection';

const NAME_MAX_LENGTH = 64;
/**
 * The side is both the property that is read from the selected screen and the key of the change
 * given to resizeScreen, so it has to match the field names of a screen.
 */
const SIZES = [
  { side: 'screenWidth', labelId: 'kvm-setting-screen-width', min: 800, max: 8192 },
  { side: 'screenHeight', labelId: 'kvm-setting-screen-height', min: 600, max: 8192 },
] as const;

interface KvmPresetCardProps {
  preset: KvmPresetRecord;
  presets: KvmPresetStore;
  /** Whether the preset is ticked in edit mode. Undefined outside that mode. */
  isTicked?: boolean;
  /**
   * Called with the new state of the tick, and only reachable while isTicked is defined, since
   * otherwise a radio button takes the place of the checkbox.
   */
  onTick(isTicked: boolean): void;
}

/** The card of a KVM preset: which input shows the remote computer, and the screens among which the mouse moves. */
export function KvmPresetCard({ preset, presets, isTicked, onTick }: KvmPresetCardProps) {
  const formatMessage = useFormatMessage();
  const hand = useHand(presets.presetSetting, [preset]);
  const { id, name, source, active, mediaScreens, mainScreenIndex } = preset;
  const [drawing, drawAnew] = useDrawing();
  const [isNaming, setNaming] = useState(false);
  // Holds the number of the screen and not its record, so that the sizes shown come from the
  // current preset after each edit.
  const [wantedScreen, setWantedScreen] = useState<number>();
  // If screen 4 was picked and the count drops to 3, the first screen is selected instead. With no
  // screens this is undefined, which disables the size fields.
  const selected = mediaScreens.find(({ screenIndex }) => screenIndex === wantedScreen) ?? mediaScreens[0];
  const label = (labelId: Parameters<typeof formatMessage>[0]['id']) => formatMessage({ id: labelId });
  // The change is handed over as a function, so that it can be applied to newer settings than
  // those drawn here and alters only the fields that it names.
  const set = (change: (settings: KvmSettings) => KvmSettings) => void hand.set(change);

  return (
    <article className="kvm-preset" data-preset={id} aria-label={name}>
      <header>
        {isTicked === undefined ? (
          <Radio
            aria-label={`${label('kvm-setting-activate')}${colon()}${name}`}
            checked={active === OnOff.on}
            onChange={() => void presets.updatePresetActive(id)}
          />
        ) : (
          <Checkbox aria-label={name} checked={isTicked} onChange={({ target }) => onTick(target.checked)} />
        )}
        {isNaming ? (
          <PresetName
            name={name}
            rename={(next) => set((settings) => ({ ...settings, name: next }))}
            onEnd={() => setNaming(false)}
          />
        ) : (
          <>
            <h2 className="ellipsis" title={name}>
              {name}
            </h2>
            <IconButton icon="icon-bianji" label={label('common-action-edit')} onClick={() => setNaming(true)} />
          </>
        )}
      </header>

      <div className="row">
        <span>
          {label('kvm-setting-source')}
          <Tooltip title={label('kvm-setting-source-tips')} trigger={['hover', 'focus', 'click']}>
            <button type="button" className="help" aria-label={label('kvm-setting-source-tips')}>
              <KitIcon type="icon-information-line" />
            </button>
          </Tooltip>
        </span>
        <SelectWithSuffix
          aria-label={label('kvm-setting-source')}
          value={source}
          options={[...KVM_SOURCE_OPTIONS]}
          onChange={(next) => set((settings) => ({ ...settings, source: next }))}
        />
      </div>

      <h3>{label('kvm-setting-screen-label')}</h3>
      <div className="row">
        <span>{label('kvm-setting-add-screen-label')}</span>
        <KitInputNumber
          aria-label={label('kvm-setting-add-screen-label')}
          {...KVM_SCREEN_COUNT_RANGE}
          value={mediaScreens.length}
          onComplete={(count) => {
            // Leaving the field also hands in a number that has not changed.
            if (count !== mediaScreens.length) set((settings) => setScreenCount(settings, count, id));
          }}
        />
      </div>
      <ScreenTiles preset={preset} selectedIndex={selected?.screenIndex} onSelect={setWantedScreen} />

      <h3>
        {label('kvm-setting-screen-ratio')} {selected?.screenIndex}
      </h3>
      {SIZES.map(({ side, labelId, min, max }) => (
        <div key={side} className="row">
          <span>{label(labelId)}</span>
          <KitInputNumber
            // The key begins the field anew, so that nothing typed for one screen is saved for the next.
            key={`${selected?.screenIndex} ${drawing}`}
            aria-label={label(labelId)}
            min={min}
            max={max}
            suffix="px"
            disabled={!selected}
            value={selected?.[side] ?? 0}
            onComplete={(length) => {
              // A visit to the field without a new length must end before the hand is used, or it
              // would count as an edit.
              if (!selected || length === selected[side]) return;
              // When the move is not taken, a new drawing changes the key of the size fields. They
              // are mounted afresh and show the stored length in place of the typed one.
              if (!hand.move((settings) => resizeScreen(settings, selected.screenIndex, { [side]: length })))
                drawAnew();
              // This follows a move that was not taken as well, so the hand is let go in either
              // case.
              hand.release(true);
            }}
          />
        </div>
      ))}

      <div className="row">
        <span>{label('kvm-setting-main-screen')}</span>
        <SelectWithSuffix
          aria-label={label('kvm-setting-main-screen')}
          value={mainScreenIndex}
          options={mediaScreens.map(({ screenIndex }) => ({ value: screenIndex, label: String(screenIndex) }))}
          onChange={(next) => set((settings) => ({ ...settings, mainScreenIndex: next }))}
        />
      </div>
    </article>
  );
}

/**
 * The card swaps this field for the heading once onEnd is called, whether or not a new name was
 * handed in.
 */
interface PresetNameProps {
  name: string;
  rename(name: string): void;
  onEnd(): void;
}

/** The field for the name, which is there until it is left. An empty name is given up: the card would have no title. */
function PresetName({ name, rename, onEnd }: PresetNameProps) {
  const formatMessage = useFormatMessage();
  // An empty text is falsy, so rename is skipped and the old name stays, while onEnd still closes
  // the field.
  const { field } = useTypedText({ value: name, take: (next) => void (next && rename(next)), onEnd });
  const label = formatMessage({ id: 'kvm-setting-preset-placeholder' });
  return (
    <KitInput
      {...field}
      autoFocus
      aria-label={label}
      placeholder={label}
      maxLength={NAME_MAX_LENGTH}
      onFocus={({ target }) => target.select()}
    />
  );
}

/** Runs a handler and logs its failure, so that the page stays usable after a fault in a swipe. */
const logged = (name: string, handle: (event: React.TouchEvent) => void) => (event: React.TouchEvent) => {
  // This catches only what the handler throws while it runs. Both handlers here are synchronous,
  // so that covers them whole.
  try {
    handle(event);
  } catch (error) {
    logger.error(`[kvm-list-item] ${name} failed`, error);
  }
};

interface ScreenTilesProps {
  preset: KvmPresetRecord;
  /**
   * Undefined when the preset has no screens; no tile is then drawn as pressed.
   */
  selectedIndex: number | undefined;
  onSelect(screenIndex: number): void;
}

/** The screens of a preset as tiles, on pages that are turned by the arrows or a finger. */
function ScreenTiles({ preset: { mediaScreens, mainScreenIndex }, selectedIndex, onSelect }: ScreenTilesProps) {
  const formatMessage = useFormatMessage();
  const [wantedPage, setPage] = useState(1);
  // Where the finger came down. A cancelled touch clears it, so that a touch end without a new
  // start turns no page.
  const [start, setStart] = useState<React.Touch>();
  const pageCount = countPages(mediaScreens);
  // The limit is applied when drawing, since screens can be removed while a later page is open.
  // From page 4 of 16 screens, a cut to 5 screens leaves one page, and the smaller of 4 and 1
  // shows page 1.
  const page = Math.min(wantedPage, pageCount);
  // Counts from the page that is drawn and not from the wanted one, which may lie past the end.
  // The limits matter for swipes, because only the arrows are disabled on the first and last page.
  const turn = (step: number) => setPage(Math.min(Math.max(page + step, 1), pageCount));

  const touchStartEvent = ({ changedTouches }: React.TouchEvent) => setStart(changedTouches[0]);

  function touchEndEvent({ changedTouches }: React.TouchEvent): void {
    // A finger that was lifted is listed among the changed touches and no longer among the current
    // ones.
    const end = changedTouches[0];
    // Directions up and down match neither case below, so scrolling the page over the tiles does
    // not turn them.
    const direction = start && end && swipeDirection(start, end);
    if (direction === 'next') turn(1);
    if (direction === 'previous') turn(-1);
  }

  return (
    <div
      className="screen-tiles"
      onTouchStart={logged('touchStartEvent', touchStartEvent)}
      onTouchEnd={logged('touchEndEvent', touchEndEvent)}
      onTouchCancel={() => setStart(undefined)}
    >
      <IconButton
        icon="icon-arrow-left-s-line"
        label={formatMessage({ id: 'command-page-up' })}
        disabled={page === 1}
        onClick={() => turn(-1)}
      />
      <ul>
        {mediaScreens.slice((page - 1) * TILES_PER_PAGE, page * TILES_PER_PAGE).map(({ screenIndex }) => {
          const isMain = screenIndex === mainScreenIndex;
          return (
            <li key={screenIndex}>
              <button
                type="button"
                className="list-row"
                aria-pressed={screenIndex === selectedIndex}
                title={isMain ? formatMessage({ id: 'kvm-setting-main-screen' }) : undefined}
                onClick={() => onSelect(screenIndex)}
              >
                {screenIndex}
                {isMain && <KitIcon type="icons-subtract" />}
              </button>
            </li>
          );
        })}
      </ul>
      <IconButton
        icon="icon-arrow-right-s-line"
        label={formatMessage({ id: 'command-page-down' })}
        disabled={page === pageCount}
        onClick={() => turn(1)}
      />
    </div>
  );
}

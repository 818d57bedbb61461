import dayjs, { type Dayjs } from 'dayjs';
import { Pause, Play, SkipBack } from 'lucide-react';
import { type ReactNode, useCallback, useMemo, useState, useSyncExternalStore } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import {
  CustomSwitch,
  KitTimePicker,
  KitTimeRangePicker,
  SelectWithSuffix,
} from '../../../../kit/controls/smallControls';
import { KitInput } from '../../../../kit/controls/textInputs';
import { useLiveState } from '../../../../kit/controls/useLiveState';
import { toast } from '../../../../kit/toast/toast';
import { TimecodePlayState, TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import { timecodeLiveState, timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { TimecodeRecord } from '../../../foundation/types/consoleSettings';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { usePlanDatePickerLocale } from '../../schedule/editor/planPickers';
import { TIMECODE_FPS_OPTIONS, TIMECODE_SOURCE_OPTIONS } from './timecodeOptions';
import {
  captureTimecode,
  changeFps,
  changeMemory,
  changePlayState,
  changeRange,
  changeSource,
  moveGenerator,
} from './timecodeSettings';
import {
  chooseCapturedTime,
  choosePickedRange,
  choosePickedTime,
  chooseStart,
  isHexadecimal,
  isUserBit,
  toSecond,
} from './timecodeTimes';

const FORMAT = 'HH:mm:ss';
const USER_BIT_LENGTH = 8;

type TimeRange = [start: Dayjs | null, end: Dayjs | null];

/** Gives a timecode as a picker takes it, on a day on which the clock is changed in no time zone. */
const toDayjs = (timecode: string) => (timecode ? dayjs(`2024-01-10T${toSecond(timecode)}`) : null);

/** The form for the settings of the timecode. Each is sent as soon as it is changed. */
export function TimecodeSettingsForm() {
  const formatMessage = useFormatMessage();
  const record = useAtomValue(timecodeSettingsState);
  const { selectedSource, isFrameDisplay, isKeepOutput } = record;
  return (
    <div className="timecode-form">
      <Row labelId="dorazi-timecode-source">
        <SelectWithSuffix
          aria-label={formatMessage({ id: 'dorazi-timecode-source' })}
          value={selectedSource}
          options={TIMECODE_SOURCE_OPTIONS.map(({ label, value }) => ({ label, value }))}
          onChange={(next) => changeSource({ selectedSource: next })}
        />
      </Row>
      {selectedSource === TimecodeSourceKind.GEN && <GeneratorRows record={record} />}
      <UserBitRow userBit={record.userBit} />
      <Row labelId="dorazi-timecode-framedisplay">
        <CustomSwitch<OnOff>
          aria-label={formatMessage({ id: 'dorazi-timecode-framedisplay' })}
          checked={isFrameDisplay}
          checkedValue={OnOff.on}
          uncheckedValue={OnOff.off}
          onChange={(next) => changeMemory({ isFrameDisplay: next })}
        />
      </Row>
      <Row labelId="dorazi-timecode-keepoutput">
        <CustomSwitch<OnOff>
          aria-label={formatMessage({ id: 'dorazi-timecode-keepoutput' })}
          checked={isKeepOutput}
          checkedValue={OnOff.on}
          uncheckedValue={OnOff.off}
          onChange={(next) => changeMemory({ isKeepOutput: next })}
        />
      </Row>
    </div>
  );
}

function Row({ labelId, children }: { labelId: MessageId; children: ReactNode }) {
  return (
    <div className="row">
      <span>{useFormatMessage()({ id: labelId })}</span>
      <div>{children}</div>
    </div>
  );
}

/** The fields that only the console's own generator has. */
function GeneratorRows({ record }: { record: TimecodeRecord }) {
  const formatMessage = useFormatMessage();
  const locale = usePlanDatePickerLocale();
  const { captureTime, startTime, endTime, fps } = record;
  const isPlaying = record.state === TimecodePlayState.PLAY;
  const hint = isPlaying ? formatMessage({ id: 'dorazi-timecode-playing' }) : undefined;
  const applicable = chooseCapturedTime(captureTime, record);
  // Given another object, the picker would drop what is half picked.
  const range = useMemo<TimeRange>(() => [toDayjs(startTime), toDayjs(endTime)], [startTime, endTime]);
  /** The range while it is being picked. */
  const [, live] = useLiveState<TimeRange | undefined>(undefined);

  function setRange(): void {
    const times = live.get();
    live.set(undefined);
    const [start = '', end = ''] = (times ?? []).map((time) => time?.format(FORMAT) ?? '');
    if (!times || (start === toSecond(startTime) && end === toSecond(endTime))) return;
    const chosen = choosePickedRange([start, end], record);
    if (chosen) changeRange(chosen);
    else toast.warning(formatMessage({ id: 'dorazi-timecode-end-before-start' }));
  }

  return (
    <>
      <GeneratorTime record={record} />
      <Row labelId="dorazi-timecode-capture">
        <output className="captured">{toSecond(captureTime)}</output>
        <KitButton data-command="capture-timecode" onClick={() => void captureTimecode()}>
          {formatMessage({ id: 'dorazi-timecode-capture' })}
        </KitButton>
        <KitButton
          type="primary"
          disabled={!applicable}
          title={captureTime && !applicable ? formatMessage({ id: 'dorazi-timecode-at-end' }) : undefined}
          onClick={() => applicable && void moveGenerator(applicable)}
        >
          {formatMessage({ id: 'common-action-apply' })}
        </KitButton>
      </Row>
      <Row labelId="dorazi-timecode-timerang">
        <KitTimeRangePicker
          aria-label={formatMessage({ id: 'dorazi-timecode-timerang' })}
          locale={locale}
          allowClear={false}
          // The picker would exchange an end before the start with it, unasked.
          order={false}
          placeholder={[formatMessage({ id: 'dorazi-timecode-start' }), formatMessage({ id: 'dorazi-timecode-end' })]}
          value={range}
          needConfirm={false}
          onCalendarChange={(times) => live.set(times ?? undefined)}
          onChange={setRange}
          // The picker itself tells nothing when it is left after one end alone was picked.
          onBlur={({ target, relatedTarget }) => target.closest('.ant-picker')?.contains(relatedTarget) || setRange()}
        />
      </Row>
      <Row labelId="dorazi-timecode-fps">
        <SelectWithSuffix
          aria-label={formatMessage({ id: 'dorazi-timecode-fps' })}
          value={fps}
          disabled={isPlaying}
          title={hint}
          options={[...TIMECODE_FPS_OPTIONS]}
          onChange={(next) => changeFps({ fps: next })}
        />
      </Row>
    </>
  );
}

/** The time at which the generator stands, drawn anew each second, with the buttons that move it. */
function GeneratorTime({ record }: { record: TimecodeRecord }) {
  const formatMessage = useFormatMessage();
  const locale = usePlanDatePickerLocale();
  const { state, endTime } = record;
  const isPlaying = state === TimecodePlayState.PLAY;
  const second = useLive(toSecond);
  const isAtEnd = useLive(useCallback((time) => time >= endTime, [endTime]));

  const label = formatMessage({ id: isPlaying ? 'dorazi-timecode-pause' : 'dorazi-timecode-play' });
  const start = chooseStart(record);
  return (
    <Row labelId="dorazi-timecode-info">
      <KitTimePicker
        aria-label={formatMessage({ id: 'dorazi-timecode-info' })}
        locale={locale}
        allowClear={false}
        showNow={false}
        disabled={isPlaying}
        value={toDayjs(second)}
        onChange={(time) => {
          const picked = time && choosePickedTime(time.format(FORMAT), record);
          if (picked) void moveGenerator(picked);
          if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
        }}
      />
      <IconButton
        icon={isPlaying ? Pause : Play}
        data-command="play-timecode"
        label={label}
        disabled={isAtEnd}
        title={isAtEnd ? formatMessage({ id: 'dorazi-timecode-at-end' }) : label}
        onClick={() => changePlayState({ state: isPlaying ? TimecodePlayState.PAUSE : TimecodePlayState.PLAY })}
      />
      <IconButton
        icon={SkipBack}
        label={formatMessage({ id: 'dorazi-timecode-to-start' })}
        disabled={!start}
        onClick={() => start && void moveGenerator(start)}
      />
    </Row>
  );
}

/** Gives a fact about the live time. The view is drawn anew only when this has changed. */
function useLive<Value extends string | boolean>(read: (time: string) => Value): Value {
  return useSyncExternalStore(timecodeLiveState.subscribe, () => read(timecodeLiveState.get().time));
}

/**
 * The field for the user bits. What is typed stays until the field is left, also when it cannot be sent, and while
 * other settings change.
 */
function UserBitRow({ userBit }: { userBit: string }) {
  const formatMessage = useFormatMessage();
  const [typed, setTyped] = useState<string>();
  const [isLeft, setLeft] = useState(false);
  // While it is being typed, a text is wrong only once no further digit can make it right.
  const isFlawed = typed !== undefined && !isUserBit(typed) && (isLeft || !isHexadecimal(typed));
  return (
    <Row labelId="dorazi-timecode-userbit">
      <KitInput
        aria-label={formatMessage({ id: 'dorazi-timecode-userbit' })}
        aria-invalid={isFlawed}
        status={isFlawed ? 'error' : undefined}
        maxLength={USER_BIT_LENGTH}
        value={typed ?? userBit}
        onChange={({ target: { value } }) => {
          setTyped(value);
          setLeft(false);
          if (isUserBit(value)) changeMemory({ userBit: value });
        }}
        onBlur={() => {
          setLeft(true);
          if (typed !== undefined && isUserBit(typed)) setTyped(undefined);
        }}
      />
      {isFlawed && (
        <p className="flaw" role="alert">
          {formatMessage({ id: 'dorazi-timecode-userbit-validate' })}
        </p>
      )}
    </Row>
  );
}

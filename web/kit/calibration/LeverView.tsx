import { Select } from 'antd';
import { useId } from 'react';
import type { LeverDirection } from '../../veskos/foundation/enums/deskConfig';
import { useKitMessage } from '../config/useKitMessage';
import { Fader } from '../controls/fader';
import { colon } from '../locale/colon';
import type { CheckedLever } from './createCalibration';
import { isSegmentLit, TBAR_LIGHT_SEGMENTS, TBAR_TRAVEL_PX } from './leverPicture';

const TBAR = 0;

export interface LeverViewProps {
  /** How far the lever stands above its lower end, of `slideMaxValue`. */
  bottomPos: number;
  lightPosition: number;
  direction: LeverDirection;
  /** The levers to choose from. */
  dropDownItems: readonly CheckedLever[];
  currentCheckType: number;
  onChangeCheckType(lever: number): void;
  isSupportTypeSelect?: boolean;
  slideMaxValue?: number;
  /** The name of the lever, where it is not a T-bar. */
  leverType?: string;
  /** Whether every lever is drawn as a T-bar. */
  isNotSupportSlider?: boolean;
}

/** Draws the lever that is calibrated, as the desk reads it. Where that differs from the hand, it needs calibration. */
export function LeverView(props: LeverViewProps) {
  const { bottomPos, lightPosition, direction, dropDownItems, currentCheckType, onChangeCheckType } = props;
  const { isSupportTypeSelect = true, slideMaxValue = TBAR_TRAVEL_PX, leverType = '', isNotSupportSlider } = props;
  const message = useKitMessage();
  const selectId = useId();
  const name = message(dropDownItems.find(({ key }) => key === currentCheckType)?.value ?? 'ect-lever-type-0');
  const percent = Math.round((bottomPos * 100) / slideMaxValue);
  const isTbar = currentCheckType === TBAR || isNotSupportSlider;

  return (
    <>
      {isSupportTypeSelect && (
        <div className="fenn-field-row">
          <label className="fenn-field-label" htmlFor={selectId}>
            {message('common-check-object')}
          </label>
          <Select
            id={selectId}
            value={currentCheckType}
            options={dropDownItems.map(({ key, value }) => ({ value: key, label: message(value) }))}
            onChange={onChangeCheckType}
          />
        </div>
      )}
      <div className="lever-picture">
        {isTbar ? (
          <>
            <div className="lights" aria-hidden>
              {TBAR_LIGHT_SEGMENTS.map((segment) => (
                <i key={segment} data-lit={isSegmentLit(segment, lightPosition, direction)} />
              ))}
            </div>
            <div
              className="track"
              role="img"
              aria-label={`${name}${colon()}${percent}%`}
              style={{ height: slideMaxValue }}
            >
              <i className="thumb" style={{ bottom: bottomPos }} />
            </div>
          </>
        ) : (
          <Fader key={currentCheckType} name={name} color={undefined} isFixed percent={percent} onPush={() => {}} />
        )}
        {/* This says the place of a fader, which a screen reader cannot reach. */}
        <output aria-hidden={isTbar} aria-live="off">
          {percent}%
        </output>
        <p className="quiet">
          {isTbar
            ? message('ect-tbar-tip', { leverType: leverType || message('ect-lever-type-0') })
            : message('ect-sider-tip')}
        </p>
      </div>
    </>
  );
}

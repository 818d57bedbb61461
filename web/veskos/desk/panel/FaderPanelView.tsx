import { Fader } from '../../../kit/controls/fader';
import { ControlKind, type KnobPushRodIndex } from '../../foundation/enums/desk';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ControlPlace } from './ControlPlace';
import { type ControlPanelProps, listPanelControls } from './controlPanel';
import './controlPanel.css';

/** The value of a fader at its upper end. */
export const FADER_TRAVEL = 4096;

export interface FaderMovement {
  index: KnobPushRodIndex;
  /** The position, from 0 to `FADER_TRAVEL`. */
  value: number;
}

export interface FaderPanelViewProps extends ControlPanelProps {
  onSliderBarUpdate(movement: FaderMovement): void;
  /** The positions of the bound faders by the values that they move, in per cent. */
  pushMidiValues?: readonly { unique: string; value: number }[];
  /** The positions of the real desk's faders when the page was opened, in per cent. */
  pushPostions?: readonly { index: number; percent: number }[];
}

/**
 * The eight faders of the desk. Like those with motors they follow the values that they move, but never under a hand.
 */
export function FaderPanelView(props: FaderPanelViewProps) {
  const { isShowOrder, useType, choice, isSend, onSliderBarUpdate, pushMidiValues = [], pushPostions = [] } = props;
  const formatMessage = useFormatMessage();
  return (
    <div className="control-panel faders">
      {listPanelControls(ControlKind.pushRod, props).map((control) => {
        const { index, number, binding, color } = control;
        const label = formatMessage({ id: `common-check-Sider-${number}` as MessageId });
        const driven = binding && pushMidiValues.find(({ unique }) => unique === binding.unique)?.value;
        return (
          <ControlPlace key={index} control={control} label={label} isShowOrder={isShowOrder} choice={choice}>
            {(name) => (
              <Fader
                name={name}
                color={color}
                isFixed={useType === DeskUseType.configModel}
                percent={driven}
                startPercent={pushPostions.find((position) => position.index === index)?.percent}
                onPush={(percent) => {
                  if (isSend) onSliderBarUpdate({ value: Math.trunc((percent * FADER_TRAVEL) / 100), index });
                }}
              />
            )}
          </ControlPlace>
        );
      })}
    </div>
  );
}

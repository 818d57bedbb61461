import { Tooltip } from 'antd';
import { useKitMessage } from '../config/useKitMessage';
import { KitButton } from '../controls/buttonAndCollapse';
import { type OpaqueColor, OpaqueColorPicker } from '../controls/colorPicker';
import type { BindingMark } from '../controls/faderKnobBadge';
import { KitIcon } from '../controls/iconFont';
import { KitInputNumber, precisionFromStep } from '../controls/numberInput';
import { SliderWithTitle } from '../controls/sliders';
import { CustomSwitch, SelectWithSuffix } from '../controls/smallControls';
import { ExactNumberField } from './ExactNumberField';
import type { FieldState } from './section';

interface FieldControlProps {
  state: FieldState;
  label: string;
  badge?: BindingMark;
  onMove(value: unknown): void;
  onRelease(): void;
  onSet(value: unknown): void;
  /** Returns the field to its default. Missing when there is none. */
  onReset?(): void;
  /** Called when the field holds an entry that cannot be taken, and when it no longer does. */
  onFlaw(isFlawed: boolean): void;
}

/** Draws the control for each kind of field. */
export function FieldControl(props: FieldControlProps) {
  const { state, label, badge, onMove, onRelease, onSet, onReset } = props;
  const { value, mixed, min, max, step, suffix, obstacle } = state;
  const disabled = obstacle !== undefined;
  switch (state.kind) {
    case 'slider':
      return (
        <SliderWithTitle
          min={min}
          max={max}
          step={step}
          suffix={suffix}
          disabled={disabled}
          title={label}
          value={value as number}
          isMixStyle={mixed}
          fadersKnobsConfig={badge}
          showReset={onReset !== undefined}
          onResetItem={onReset}
          onChange={onMove}
          onAfterChange={onRelease}
        />
      );
    case 'number':
      if (state.isExact) return <ExactNumberField {...props} />;
      return (
        <KitInputNumber
          min={min}
          max={max}
          step={step}
          suffix={suffix}
          disabled={disabled}
          mixed={mixed}
          value={value as number}
          precision={precisionFromStep(step)}
          aria-label={label}
          onComplete={(next) => {
            // Nothing is sent when the field is left as it was.
            if (next === value && !mixed) return;
            onMove(next);
            onRelease();
          }}
        />
      );
    case 'select':
      return <SelectField {...props} />;
    case 'buttons':
      return <ButtonsField {...props} />;
    case 'switch':
      return (
        <CustomSwitch
          size="small"
          aria-label={label}
          checked={Boolean(value)}
          mixed={mixed}
          disabled={disabled}
          onChange={onSet}
        />
      );
    case 'colour':
      return (
        <OpaqueColorPicker
          aria-label={label}
          value={value as OpaqueColor}
          isMix={mixed}
          isOfBackground={state.isOfBackground}
          disabled={disabled}
          onChange={onMove}
          onChangeComplete={onRelease}
        />
      );
  }
}

function SelectField({ state, label, onSet }: FieldControlProps) {
  const message = useKitMessage();
  const { value, mixed, options = [], suffix, obstacle } = state;
  return (
    <SelectWithSuffix
      aria-label={label}
      value={value}
      mixed={mixed}
      suffix={suffix}
      disabled={obstacle !== undefined}
      options={options.map(({ value: choice, labelId, obstacle: reason }) => ({
        value: choice,
        label: message(labelId),
        disabled: reason !== undefined,
        title: reason && message(reason),
      }))}
      onChange={onSet}
    />
  );
}

function ButtonsField({ state, label, onSet }: FieldControlProps) {
  const message = useKitMessage();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own
    <div className="fenn-field-buttons" role="group" aria-label={label}>
      {state.options?.map(({ value, labelId, icon, picture: Picture }) => {
        const isChosen = !state.mixed && state.value === value;
        const isNamed = !icon && !Picture;
        return (
          <Tooltip key={value} title={!isNamed && !state.obstacle && message(labelId)} placement="bottomLeft">
            <KitButton
              size="small"
              type={isChosen ? 'primary' : 'default'}
              aria-pressed={isChosen}
              aria-label={message(labelId)}
              disabled={state.obstacle !== undefined}
              icon={Picture ? <Picture /> : icon && <KitIcon type={icon} />}
              data-picture={Picture && ''}
              onClick={() => onSet(value)}
            >
              {isNamed ? message(labelId) : null}
            </KitButton>
          </Tooltip>
        );
      })}
    </div>
  );
}

/*
 * Shows the place and size of layers as four numbers, with optional buttons to lock the ratio and
 * to reset. The antd form holds what is typed: a layout effect writes `initialValues` into it, and
 * the controller reads and writes the same form from outside. Typed numbers leave through
 * `onValuesChange` as a flat change for `handValueChange`, while the fields get
 * `handleValueChangeStop` directly. The state of the lock is not kept here: the button only asks
 * the owner, who gives the new state back as a property.
 */
import { Form, Tooltip } from 'antd';
import { Link2, Unlink2 } from 'lucide-react';
import { useEffect, useLayoutEffect } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import type { BindingMarks } from '../../../kit/controls/faderKnobBadge';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useSteady } from '../../../kit/form/useSteady';
import { useFormatMessage } from '../../messages/lookup';
import { FaderKnobAttrItem } from '../FaderKnobAttrItem';
import {
  type InitialPlace,
  type LayerPlaceController,
  type LayerPlaceValues,
  limitLockedSide,
  PLACE_FIELDS,
  type PlaceKey,
  toPlaceValues,
  useLayerPlaceController,
} from './layerPlace';
import './layerPlacePanel.css';

/**
 * Flat, unlike the form: a typed `{ position: { x: 5 } }` reaches the owner as `{ x: 5 }`.
 */
export type PlaceChange = Readonly<Partial<Record<PlaceKey, number>>>;

interface LayerPlacePanelProps {
  controller?: LayerPlaceController;
  /** The place to begin with. Another one is shown at once. */
  initialValues: InitialPlace;
  /** The knobs and faders that move the fields. */
  fadersKnobsConfig?: BindingMarks;
  /** Whether there is a button that locks the ratio of width to height. */
  isShowAspect?: boolean;
  isLockAspect?: boolean;
  /** Whether the selected layers differ in having their ratio locked. */
  isAspectMixed?: boolean;
  /** The ratio of width to height. */
  aspectValue?: number;
  /**
   * Gets the opposite of `isLockAspect`, also while the layers differ. With `isLockAspect` false,
   * a click on a mixed selection thus asks to lock.
   */
  onLockAspect?(isLocked: boolean): void;
  isDisabled?: boolean;
  /** Why single fields are disabled. */
  disabledConfig?: Readonly<Partial<Record<PlaceKey | 'aspect', string>>>;
  isShowResetBtn?: boolean;
  onReset?(): void;
  titlePosition?: 'top' | 'left';
  /** The unit of the numbers. */
  suffix?: string;
  /** Called as soon as a number is complete. */
  handValueChange?(changed: PlaceChange, all: LayerPlaceValues): void;
  /** Called shortly after the last of several numbers. */
  handleValueChangeStop?(change: PlaceChange): void;
}

/** The panel for the place and size of layers, as numbers. */
export function LayerPlacePanel(props: LayerPlacePanelProps) {
  const { fadersKnobsConfig, isLockAspect = false, isAspectMixed = false, aspectValue = 0, disabledConfig } = props;
  const formatMessage = useFormatMessage();
  const controller = useLayerPlaceController(props.controller);
  const [form] = Form.useForm<LayerPlaceValues>();
  // The effect below depends on this value and not on the property, so the form is written again
  // only when `place` itself changes.
  const [place] = useSteady([props.initialValues]);

  // Runs before the browser paints, so an old place is not seen first. `setFieldsValue` does not
  // fire `onValuesChange`, so the owner hears of no change.
  useLayoutEffect(() => {
    if (place) form.setFieldsValue(toPlaceValues(place));
  }, [form, place]);
  // What `__setProxy` returns becomes the cleanup of the effect.
  useEffect(
    () => controller.__setProxy({ setPlace: form.setFieldsValue, getPlace: () => form.getFieldsValue() }),
    [controller, form],
  );

  const LockIcon = isLockAspect ? Link2 : Unlink2;
  const lockLabel = formatMessage({ id: 'common-aspect-ratio-lock' });
  return (
    <Form
      form={form}
      component="div"
      className="layer-place"
      onValuesChange={({ position, size }: Partial<LayerPlaceValues>, all) =>
        props.handValueChange?.({ ...position, ...size }, all)
      }
    >
      {PLACE_FIELDS.map(({ paramKey, parentField, title }) => {
        // Limits come from the property and not from `place`, so they follow every render. A
        // locked ratio narrows them: with width 64 to 1920, height 100 to 500 and a ratio of 2,
        // the width may go from 200 to 1000.
        const { min, max, mixed } = props.initialValues[paramKey];
        // Its presence alone disables the field, so even an empty text does.
        const obstacle = disabledConfig?.[paramKey];
        return (
          <Tooltip key={paramKey} title={obstacle} placement="topLeft">
            <div data-field={paramKey}>
              <FaderKnobAttrItem
                paramKey={paramKey}
                parentField={parentField}
                mixed={mixed}
                isLockAspect={isLockAspect}
                title={title === 'X' || title === 'Y' ? title : formatMessage({ id: title })}
                param={{ min, max, isDisabled: obstacle !== undefined }}
                fadersKnobsConfigItem={fadersKnobsConfig?.[paramKey]}
                resetAttributeItem={({ ratioEnable, aspect }) =>
                  ratioEnable ? limitLockedSide(paramKey, props.initialValues, Number(aspect)) : {}
                }
                initAspectValue={aspectValue}
                isDisabled={props.isDisabled}
                titlePosition={props.titlePosition}
                suffix={props.suffix}
                onValueChangeStop={props.handleValueChangeStop}
              />
            </div>
          </Tooltip>
        );
      })}
      {(props.isShowAspect || props.isShowResetBtn) && (
        <div className="place-tools">
          {props.isShowAspect && (
            <KitButton
              type="text"
              icon={<LockIcon size={16} aria-hidden />}
              aria-label={lockLabel}
              aria-pressed={isAspectMixed ? 'mixed' : isLockAspect}
              title={disabledConfig?.aspect ?? lockLabel}
              disabled={props.isDisabled || disabledConfig?.aspect !== undefined}
              onClick={() => props.onLockAspect?.(!isLockAspect)}
            >
              {lockLabel}
            </KitButton>
          )}
          {props.isShowResetBtn && (
            <KitButton
              type="text"
              icon={<KitIcon type="icon-icon_zhongzhi" />}
              disabled={props.isDisabled}
              onClick={props.onReset}
            >
              {formatMessage({ id: 'common-action-reset' })}
            </KitButton>
          )}
        </div>
      )}
    </Form>
  );
}

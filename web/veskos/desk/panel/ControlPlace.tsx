/*
 * Lays out one control with its optional number and the field that it moves, and leaves the
 * drawing of the control to its caller. Without a `choice` the result is a plain place. With one,
 * the same content goes into a drop target and gets a button on top that selects the place by its
 * index.
 */
import type { ReactNode, Ref } from 'react';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { ControlChoice, ControlOnPanel } from './controlPanel';
import { ItemDropTarget } from './itemDrag';

interface ControlPlaceProps {
  /**
   * Only the index is required, so a place can be drawn for a control of which nothing else is
   * known.
   */
  control: Pick<ControlOnPanel, 'index'> & Partial<ControlOnPanel>;
  /** The name of the control, such as "Knob 1". */
  label: string;
  isShowOrder: boolean | undefined;
  choice: ControlChoice | undefined;
  /** Draws the control. `name` also says what it moves. */
  children(name: string): ReactNode;
}

/** The place of a knob or fader on the desk, with its number and the field that it moves. */
export function ControlPlace({ control, label, isShowOrder, choice, children }: ControlPlaceProps) {
  const formatMessage = useFormatMessage();
  const { index, number, binding, fieldId } = control;
  // A translated field name goes before the raw `unique` of the binding. With neither, `field` is
  // undefined and is filtered out of the name: "Knob 1" stays "Knob 1", without a trailing comma.
  const field = fieldId ? formatMessage({ id: fieldId as MessageId }) : binding?.unique;
  const content = (
    <>
      {children([label, field].filter(Boolean).join(', '))}
      {isShowOrder && <b>{number}</b>}
      <span className="field ellipsis" title={field}>
        {field}
      </span>
    </>
  );
  // Here the binding of the control itself decides `data-bound`; with a choice, `boundIndices`
  // decides it instead, so the two can differ for the same control.
  if (!choice) {
    return (
      <div className="desk-control" data-bound={binding !== undefined}>
        {content}
      </div>
    );
  }

  const isSelected = choice.selectedIndex === index;
  return (
    <ItemDropTarget target={{ index }} {...choice}>
      {(isWelcoming) => (
        <ChosenPlace isBound={choice.boundIndices.includes(index)} isWelcoming={isWelcoming}>
          {content}
          <button
            type="button"
            className="choose"
            aria-label={label}
            aria-pressed={isSelected}
            title={label}
            onClick={() => choice.onSelect({ index })}
          />
        </ChosenPlace>
      )}
    </ItemDropTarget>
  );
}

interface ChosenPlaceProps {
  ref?: Ref<Element | null>;
  isBound: boolean;
  isWelcoming: boolean | undefined;
  children: ReactNode;
}

const ChosenPlace = ({ ref, isBound, isWelcoming, children }: ChosenPlaceProps) => (
  <div ref={ref as Ref<HTMLDivElement>} className="desk-control" data-bound={isBound} data-welcome={isWelcoming}>
    {children}
  </div>
);

import type { ReactNode } from 'react';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { ControlOnPanel } from './controlPanel';

interface ControlPlaceProps {
  control: ControlOnPanel;
  /** Such as "Knob 1". */
  label: string;
  isShowOrder: boolean | undefined;
  /** Draws the control. Its name says also what it moves. */
  children(name: string): ReactNode;
}

/** The place of a knob or fader on the desk, with its number and the field that it moves. */
export function ControlPlace({ control, label, isShowOrder, children }: ControlPlaceProps) {
  const formatMessage = useFormatMessage();
  const { number, binding, fieldId } = control;
  const field = fieldId ? formatMessage({ id: fieldId as MessageId }) : binding?.unique;
  return (
    <div className="desk-control" data-bound={binding !== undefined}>
      {children([label, field].filter(Boolean).join(', '))}
      {isShowOrder && <b>{number}</b>}
      <span className="field ellipsis" title={field}>
        {field}
      </span>
    </div>
  );
}

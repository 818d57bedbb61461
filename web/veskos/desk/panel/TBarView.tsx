/*
 * Draws a single control through `ControlPlace`, under the fixed `TBAR_CONTROL_INDEX` and without
 * an order number. The text shown with the lever is the name that `ControlPlace` hands to the
 * render function, while `choice` passes through unchanged from the page.
 */
import { TBAR_CONTROL_INDEX } from '../../device/levers/sliders';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ControlPlace } from './ControlPlace';
import type { ControlChoice } from './controlPanel';
import './controlPanel.css';

/** The T-bar of the desk, for a page that lays it out. */
export function TBarView({ choice }: { choice: ControlChoice }) {
  const formatMessage = useFormatMessage();
  return (
    <div className="control-panel t-bar">
      <ControlPlace
        control={{ index: TBAR_CONTROL_INDEX }}
        label={formatMessage({ id: 'common-check-Sider-0' })}
        isShowOrder={false}
        choice={choice}
      >
        {(name) => (
          <>
            <div className="lever" />
            <b>{name}</b>
          </>
        )}
      </ControlPlace>
    </div>
  );
}

import type { ReactNode } from 'react';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { SMALL_PANEL_MODELS } from '../keys/layouts';
import { onPanel } from './DeskKey';
import './controlPanel.css';

/** The left edge of the knobs and faders. On the real panels they are above the function keys at the right end. */
const LEFT = { small: 666, large: 1998 };
const SIZE = { width: 533, height: 460 };

interface ControlsPlaceProps {
  consoleType: ConsoleType;
  /** The place on a panel that has been laid flat. */
  flat?: { left: number; height: number };
  children: ReactNode;
}

/** The place beside the keys for knobs and faders, within a `KeyPanelView`. */
export const ControlsPlace = ({ consoleType, flat, children }: ControlsPlaceProps) => (
  <div
    className="controls-place"
    style={{
      left: onPanel(flat?.left ?? (SMALL_PANEL_MODELS.includes(consoleType) ? LEFT.small : LEFT.large)),
      width: onPanel(SIZE.width),
      height: onPanel(flat?.height ?? SIZE.height),
    }}
  >
    {children}
  </div>
);

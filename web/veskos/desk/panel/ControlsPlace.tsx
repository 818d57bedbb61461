import type { ReactNode } from 'react';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { SMALL_PANEL_MODELS } from '../keys/layouts';
import { onPanel } from './DeskKey';
import './controlPanel.css';

/** Where the real panels have their knobs and faders: above the function keys at the right end. */
const LEFT = { small: 666, large: 1998 };
const SIZE = { width: 533, height: 460 };

/** The place beside the keys for knobs and faders, within a `KeyPanelView`. */
export const ControlsPlace = ({ consoleType, children }: { consoleType: ConsoleType; children: ReactNode }) => (
  <div
    className="controls-place"
    style={{
      left: onPanel(SMALL_PANEL_MODELS.includes(consoleType) ? LEFT.small : LEFT.large),
      width: onPanel(SIZE.width),
      height: onPanel(SIZE.height),
    }}
  >
    {children}
  </div>
);

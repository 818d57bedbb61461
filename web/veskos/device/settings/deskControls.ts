// The page's end of the desk's knobs and faders. The command worker binds them and works out what each turn means, so
// the page only says which values a panel offers, and hears how they are moved.
import { createStore } from 'zustand/vanilla';
import type { BindFieldAttr } from '../../../kit/form/section';
import type { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import { EventBus } from '../../foundation/instances/EventBus';
import type { MidiBindAttribute } from '../../foundation/types/deskConfig';

/** What the panel in view offers to the desk's knobs and faders. The first value that asks for a control gets it. */
export interface SetBindsPayload {
  binds: readonly { unique: string }[];
  /** The areas of the page in which the operator is. */
  preConditions: readonly UiContextArea[];
  type: ConsoleFunctionType | undefined;
  attrs: readonly BindFieldAttr[];
  /** Whether the bindings of the desk are unknown, so that all are made anew even if nothing else has changed. */
  isAnew?: true;
  /** Whether another view binds the controls by itself, so that none of these values is bound. */
  isHeld?: boolean;
}

/** A bound value as a knob or fader has moved it. */
export interface MovedValue {
  id: BindFieldAttr['id'];
  realValue: { unique: string; value: number };
  fieldsAttrs: readonly BindFieldAttr[];
  /** Whether the page has taken up a later click first, which may have changed the selection. */
  isBeforeClick?: boolean;
}

const NOTHING: SetBindsPayload = { binds: [], preConditions: [], type: undefined, attrs: [] };

let panel = NOTHING; // @owner view
let sendPanel: ((panel: SetBindsPayload) => void) | undefined;
let isWaiting = false;
let holderCount = 0;

/** The controls that are bound now. @owner view */
export const boundControls = createStore<{ list: readonly MidiBindAttribute[] }>(() => ({ list: [] }));

export const controlMoves = new EventBus<{ move: MovedValue }>();

/** Changes what the panel in view offers. Changes that are made together go out as one message. */
export function offerToControls(changes: Partial<SetBindsPayload>): void {
  panel = { ...panel, ...changes };
  if (!isWaiting) queueMicrotask(send);
  isWaiting = true;
}

function send(): void {
  isWaiting = false;
  sendPanel?.(panel);
  panel = { ...panel, isAnew: undefined };
}

/** Frees all knobs and faders, so that the next panel binds its own. */
export const freeControls = () => offerToControls({ ...NOTHING, isAnew: true });

/**
 * Keeps the command worker from binding anything, for a view that binds the controls by itself. Gives the function that
 * has the panel in view bound again.
 */
export function holdControls(): () => void {
  const change = (by: number) => {
    holderCount += by;
    offerToControls({ isHeld: holderCount > 0 });
  };
  change(1);
  return () => change(-1);
}

/**
 * Connects the panels to the command worker, which binds the controls. Called when that worker has started. Gives the
 * function that disconnects them.
 */
export function connectDeskControls(setBinding: (panel: SetBindsPayload) => void): () => void {
  sendPanel = setBinding;
  if (panel.binds.length > 0 || panel.isHeld) send();
  return () => {
    sendPanel = undefined;
    boundControls.setState({ list: [] });
  };
}

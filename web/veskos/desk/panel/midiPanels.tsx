// The knobs and faders of a desk on the screen, which move what the real ones would.
import { useMemo, useState } from 'react';
import { ControlKind } from '../../foundation/enums/desk';
import { useBizModelStore } from '../stores/bizModelStore';
import type { ControlPanelProps } from './controlPanel';
import { FaderPanelView, type FaderPanelViewProps } from './FaderPanelView';
import { KnobPanelView } from './KnobPanelView';
import { MIDI_COMMAND_BYTES, wsPresenter } from './wsPresenter';

/**
 * The panels take the bindings from the store themselves, so a caller cannot hand in others.
 */
type MidiPanelProps = Omit<ControlPanelProps, 'bindings'>;

/** Gives what the controls move at present, and where that has driven the faders. */
export function useDeskBindingValues() {
  // Two selectors, each of which gives a reference that the store holds. One selector that built
  // an object of both would give a new result at every change of the store.
  const bindingResult = useBizModelStore((state) => state.bindingResult);
  const values = useBizModelStore((state) => state.pushProgressValue);
  // The memo keeps the same array until the values change, since map would make a new one with
  // every drawing.
  const pushProgressValue = useMemo(() => values.map((value) => ({ ...value, type: ControlKind.pushRod })), [values]);
  return { bindingResult, pushProgressValue };
}

/**
 * A turn is sent as a direction and a number of ticks, with a fixed adcValue of 1.
 */
export function KnobMidiPanel(props: MidiPanelProps) {
  const { bindingResult } = useDeskBindingValues();
  // The function is passed without being called, so useState makes the presenter at the first
  // drawing and keeps it for later ones.
  const [presenter] = useState(wsPresenter);
  return (
    <KnobPanelView
      {...props}
      bindings={bindingResult}
      onKnokUpdate={({ index, direction, tick }) =>
        presenter.onMIDIUpdate({ index, adcValue: 1, direction, tick }, MIDI_COMMAND_BYTES.KNOB)
      }
    />
  );
}

/**
 * Unlike a knob, a fader sends the place to which it is pushed. A value that is absent goes out as
 * 0.
 */
export function PushRodMidiPanel(props: MidiPanelProps & Pick<FaderPanelViewProps, 'pushPostions'>) {
  const { bindingResult, pushProgressValue } = useDeskBindingValues();
  const [presenter] = useState(wsPresenter);
  return (
    <FaderPanelView
      {...props}
      bindings={bindingResult}
      pushMidiValues={pushProgressValue}
      onSliderBarUpdate={({ value = 0, index = 1 }) =>
        presenter.onMIDIUpdate({ adcValue: value, index }, MIDI_COMMAND_BYTES.PUSH_ROD)
      }
    />
  );
}

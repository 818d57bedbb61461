/*
 * Connects the place panel with the selected layers. Values flow down from the joined states of
 * the layers, and changes flow back through move and release, which the caller supplies. The
 * aspect lock takes its own way through a separate hand. When a move is not taken, the panel is
 * drawn anew, so that it shows the layers and not what was typed.
 */
import { useEffect, useState } from 'react';
import { useDrawing } from '../../../../kit/form/useDrawing';
import { useHand } from '../../../../kit/form/useHand';
import { readAspectRatioModes } from '../../../../veskos/device/capabilities/placementFeatures';
import { AspectLock } from '../../../../veskos/foundation/enums/layer';
import { LayerPlacePanel, type PlaceChange } from '../../../attributes/place/LayerPlacePanel';
import { LayerPlaceController, toPlaceValues } from '../../../attributes/place/layerPlace';
import { type PageMessageId, useFormatMessage } from '../../../messages/lookup';
import { useBindingMarks } from '../faders/faderBindings';
import { aspectSetting } from '../switcher/layerSettings';
import { useSwitcherStore } from '../switcher/switcherStore';
import { isRatioLocked } from './layerPlaces';
import type { LayerFunction, LayerFunctions } from './useLayerFunctions';

interface SelectedPlaceProps {
  functions: LayerFunctions;
  obstacle: PageMessageId | undefined;
  /** Rises whenever a field is left. */
  leaveCount: number;
}

/** Sets the place and size of the selected layers. */
export function SelectedPlace({ functions, obstacle, leaveCount }: SelectedPlaceProps) {
  const { layers, screen, states, ratio, isLocked, move, release } = functions;
  const formatMessage = useFormatMessage();
  const marks = useBindingMarks();
  const description = useSwitcherStore((state) => state.description);
  const aspectHand = useHand(aspectSetting, layers);
  const [drawing, drawAnew] = useDrawing();
  // Kept for as long as this component is mounted, so it outlives the panel, which is replaced
  // whenever the drawing key changes.
  const [controller] = useState(() => new LayerPlaceController());
  // A number may lie between two pixels. If the layers stay where they were, the panel is told nothing new.
  useEffect(() => void controller.setPlace(toPlaceValues(states)), [controller, leaveCount]);

  // The obstacle of the whole switcher comes before that of a single field. The result is
  // undefined if neither exists, which leaves the field open.
  const explain = (key: LayerFunction) => {
    const id = obstacle ?? states[key].obstacle;
    return id && formatMessage({ id });
  };

  function change(changed: PlaceChange): void {
    for (const [key, value] of Object.entries(changed)) {
      // With x shown as 100, entering 100 sends nothing. If x is mixed, 100 is sent all the same,
      // because some layers have another value. A move that returns false leads to a new drawing.
      const { value: shown, mixed } = states[key as keyof PlaceChange];
      // Nothing is sent for a field that was left as it was.
      if ((value !== shown || mixed) && !move(key as keyof PlaceChange, value)) drawAnew();
    }
  }

  // A new key remounts the panel with the current states as its initial values. The aspect has no
  // obstacle of its own and borrows that of the width. The lock counts as mixed only if some
  // layers are locked while the selection as a whole is not.
  return (
    <LayerPlacePanel
      key={drawing}
      controller={controller}
      initialValues={states}
      fadersKnobsConfig={marks}
      suffix={screen.physicalSize?.enable ? undefined : 'px'}
      isShowAspect={layers.every(({ layerIdObj }) => readAspectRatioModes(description, layerIdObj.type).length > 0)}
      isLockAspect={isLocked}
      isAspectMixed={!isLocked && layers.some(isRatioLocked)}
      aspectValue={ratio}
      disabledConfig={{
        x: explain('x'),
        y: explain('y'),
        width: explain('width'),
        height: explain('height'),
        aspect: explain('width'),
      }}
      onLockAspect={(locks) =>
        void aspectHand.set((aspect) => ({ ...aspect, locked: locks ? AspectLock.lock : AspectLock.unlock }))
      }
      handValueChange={change}
      handleValueChangeStop={() => release()}
    />
  );
}

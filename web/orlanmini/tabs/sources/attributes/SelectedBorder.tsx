import { useCallback, useEffect, useRef, useState } from 'react';
import { clamp } from '../../../../common/clamp';
import { isEqual } from '../../../../common/isEqual';
import { useDrawing } from '../../../../kit/form/useDrawing';
import { useHand } from '../../../../kit/form/useHand';
import { useSteady } from '../../../../kit/form/useSteady';
import { LayerBorderController } from '../../../attributes/border/LayerBorderController';
import { LayerBorderPanel } from '../../../attributes/border/LayerBorderPanel';
import { type BorderSide, type LayerBorderValue, toBorderValue } from '../../../attributes/border/layerBorder';
import type { PageMessageId } from '../../../messages/lookup';
import { useBindingMarks } from '../faders/faderBindings';
import { borderSetting } from '../switcher/layerSettings';
import { findLookObstacle } from '../switcher/obstacles';
import { useSwitcherStore } from '../switcher/switcherStore';
import { hasBorder, readBorders, readBorderWidth, readUsualSize, toBorderChange } from './layerBorders';
import type { LayerFunctions } from './useLayerFunctions';

interface SelectedBorderProps {
  functions: LayerFunctions;
  /** Why the switcher takes no changes. */
  obstacle: PageMessageId | undefined;
  /** Rises whenever a field is left. */
  leaveCount: number;
}

/** Sets the border of the selected layers. */
export function SelectedBorder({ functions: { layers, screen }, obstacle: busy, leaveCount }: SelectedBorderProps) {
  const marks = useBindingMarks();
  const deviceType = useSwitcherStore(({ device }) => device?.modelId);
  const description = useSwitcherStore((state) => state.description);
  const hand = useHand(borderSetting, layers);
  const [controller] = useState(() => new LayerBorderController());
  const newest = readBorders(layers, screen, description);
  const [borders = newest] = useSteady([newest]);
  const isShowing = useRef(false);
  const [drawing, drawAnew] = useDrawing();
  /** How many clicks the switcher has not answered yet. The panel shows what they ask for until then. */
  const openClicks = useRef(0);

  const isSupported = layers.every((layer) => hasBorder(description, layer));
  const obstacle = busy ?? (isSupported ? layers.map(findLookObstacle).find(Boolean) : 'msg-border');

  /** Has the panel show what the switcher has. The panel reports this like any other change. */
  const show = useCallback(() => {
    if (openClicks.current > 0) return;
    isShowing.current = true;
    controller.resetBorder();
    isShowing.current = false;
  }, [controller]);
  // New borders appear in the panel only when it is told to show them.
  useEffect(show, [borders, show]);
  // A width may lie between two pixels. If the borders stay as they were, the panel is told nothing new.
  useEffect(() => {
    isShowing.current = true;
    controller.setBorder({ size: toBorderValue(newest.initialValues).size });
    isShowing.current = false;
  }, [controller, leaveCount]);

  /** Resets a width to the one that new layers have. */
  function reset(side: BorderSide, apply: (fields: Partial<LayerBorderValue>) => void): void {
    const { usual, min, max } = readBorderWidth(layers, side, screen, description);
    const { hWidth, vWidth } = controller.getBorder()?.size ?? { hWidth: usual, vWidth: usual };
    apply({ size: { hWidth, vWidth, [side]: clamp(usual, min, max), changedFieldKey: side } });
    // The panel tells of the new width next, but of no end as after a drag.
    queueMicrotask(() => hand.release());
  }

  async function change(changed: Partial<LayerBorderValue>): Promise<void> {
    if (isShowing.current) return;
    const make = toBorderChange(changed, screen, readUsualSize(description, layers[0]));
    const isMoving = changed.size !== undefined || changed.color !== undefined;
    if (isMoving) {
      // Only borders that differ from those of the layers are sent.
      const isNews = layers.some(({ border }) => !isEqual(make(border), border));
      if (isNews && !hand.move(make)) drawAnew();
      return;
    }
    // A click is sent in any case. One before it may not be drawn yet, and this one may take that back.
    openClicks.current++;
    await hand.set(make);
    openClicks.current--;
    show();
  }

  return (
    <LayerBorderPanel
      key={drawing}
      controller={controller}
      deviceType={deviceType}
      obstacle={obstacle}
      {...borders}
      isBorderDisabled={obstacle !== undefined}
      fadersKnobsConfig={marks}
      showReset
      onResetItem={reset}
      onLayerBorderChange={(changed) => void change(changed)}
      onLayerBorderStopChange={() => hand.release()}
    />
  );
}

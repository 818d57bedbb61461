/*
 * Draws the layers of the chosen screen as boxes on a canvas that zooms and pans, and ties them to
 * the selection in the switcher store. One hand for the selected layers that can move is shared by
 * the boxes, so dragging one of them moves the others along. Sources come in by another way: a
 * listener on the section marks the box under the source as target, and a drop selects that layer
 * and shows the source in it. An obstacle of the switcher or the screen stops such drops and is
 * handed to the boxes as well.
 */
import { Empty, Select } from 'antd';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useHand } from '../../../../kit/form/useHand';
import { ALIGNMENT_MODES } from '../../../canvas/guides/alignChild';
import { DragLine } from '../../../canvas/guides/DragLine';
import { ZoomPanCanvas } from '../../../canvas/view/ZoomPanCanvas';
import { useFormatMessage } from '../../../messages/lookup';
import type { RegionProps } from '../regionProps';
import { windowSetting } from '../switcher/layerSettings';
import { findMoveObstacle, findScreenObstacle, hasPreview } from '../switcher/obstacles';
import {
  addsToSelection,
  selectLayers,
  selectScreen,
  useChosenScreen,
  useSelectedLayers,
  useShownLayers,
} from '../switcher/selection';
import { useSwitcherStore } from '../switcher/switcherStore';
import { followSourceDrag } from './followSourceDrag';
import { LayerBox } from './LayerBox';
import { showSource } from './showSource';
import './canvasRegion.css';

/** How near a box must come to another one to snap to it, in pixels of the display. */
const SNAP_REACH_PX = 5;

/**
 * Shows the preview of one screen, with its layers as boxes. A screen that cannot be changed here is shown too, with
 * the reason.
 */
export function CanvasRegion({ obstacle: switcherObstacle, isBig }: RegionProps) {
  const formatMessage = useFormatMessage();
  const region = useRef<HTMLElement>(null);
  const [target, setTarget] = useState<number>();
  const screens = useSwitcherStore((state) => state.screens);
  const exchanges = useSwitcherStore((state) => state.exchanges);
  const screen = useChosenScreen();
  const device = useSwitcherStore((state) => state.device);
  const layers = useShownLayers();
  const selected = useSelectedLayers();
  // Layers with an obstacle of their own stay selected but are left out of the hand, so they keep
  // their place while the rest of the selection moves.
  const movable = selected.filter((layer) => !findMoveObstacle(layer));
  const hand = useHand(windowSetting, movable);
  const screenObstacle = screen && findScreenObstacle(screen, { device });
  // For the boxes an obstacle of the switcher goes before that of the screen. The text in the
  // header differs: it never gives the one of the switcher, and gives that of a selected layer
  // only when neither of these two exists.
  const obstacle = switcherObstacle ?? screenObstacle;
  // The reason is written out, because a finger sees no tooltips.
  const reason = screenObstacle ?? (obstacle ? undefined : selected.map(findMoveObstacle).find(Boolean));

  // The listener below is attached once, yet a drop must heed the obstacle of the latest render.
  // An effect event sees that one, where a plain closure would keep the obstacle of the first
  // render.
  const drop = useEffectEvent((layerId: number, signal: Parameters<typeof showSource>[1]) => {
    if (obstacle) return;
    selectLayers([layerId]);
    void showSource(layerId, signal);
  });
  // Attaching once is enough, because the section is rendered with or without a screen and so
  // stays the same element. What followSourceDrag returns serves as the cleanup.
  useEffect(() => {
    const { current } = region;
    return current
      ? followSourceDrag(current, { onTarget: setTarget, onDrop: (...dropped) => drop(...dropped) })
      : undefined;
  }, []);

  // The reach for snapping is divided by the scale further down, so that it feels the same at each
  // zoom: at a scale of 0.5, the 5 pixels of the display become 10 in the units of the layers.
  return (
    <section
      ref={region}
      className="canvas-region"
      data-on-air={screen && !hasPreview(screen, { device })}
      aria-label={formatMessage({ id: 'mini-canvas-title' })}
    >
      <header>
        <Select
          aria-label={formatMessage({ id: 'mini-canvas-screen' })}
          showSearch={{ optionFilterProp: 'label' }}
          disabled={screens.length === 0}
          value={screen?.guid}
          onChange={selectScreen}
          options={screens.map(({ guid, general }) => ({ value: guid, label: general.name }))}
        />
        {reason && <p role="status">{formatMessage({ id: reason })}</p>}
      </header>
      {screen ? (
        <ZoomPanCanvas
          key={screen.guid}
          content={screen.mosaic.window}
          onGroundClick={(event) => {
            // Clicks on a box bubble up to the ground too. Without this test they would clear the
            // selection that the box has just made.
            const isOnBox = event.target instanceof Element && event.target.closest('.drag-rnd');
            // One more layer may only have been missed.
            if (!isOnBox && !addsToSelection(event)) selectLayers([]);
          }}
        >
          {(scale) => (
            <DragLine
              scale={scale}
              directions={ALIGNMENT_MODES}
              threshold={SNAP_REACH_PX / scale}
              isShowDistance
              isCompact={isBig}
            >
              {layers.map((layer) => {
                // This compares by identity, so the selected layers have to be the very records
                // that are shown, not copies of them.
                const isSelected = selected.includes(layer);
                return (
                  <LayerBox
                    // The key changes with every take: the id then belongs to another layer, which no hand holds.
                    key={`${layer.layerId} ${exchanges[screen.guid] ?? 0}`}
                    layer={layer}
                    scale={scale}
                    obstacle={obstacle}
                    isSelected={isSelected}
                    movable={movable}
                    hand={hand}
                    screen={screen.mosaic.window}
                    isOneOfSeveral={isSelected && selected.length > 1}
                    isTarget={target === layer.layerId}
                  />
                );
              })}
            </DragLine>
          )}
        </ZoomPanCanvas>
      ) : (
        <Empty description={formatMessage({ id: 'mini-canvas-no-screens' })} />
      )}
      {screen && layers.length === 0 && (
        <p className="empty-preview">{formatMessage({ id: 'mini-canvas-no-layers' })}</p>
      )}
    </section>
  );
}

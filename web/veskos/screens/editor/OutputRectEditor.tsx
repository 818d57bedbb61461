/*
 * Draws the outputs, free cells and static boxes of one screen on a surface that can be panned and
 * zoomed. Rectangles stay in the coordinates of the screen until they are drawn, when the viewport
 * turns them into places on the surface. A running gesture or a preview supplies a function that
 * is applied to the stored outputs for display, so what is seen can differ from what is stored.
 * The boxes, the edges and the selection frame all take that same changed list, and so move
 * together.
 */
import { useRef } from 'react';
import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { toViewRect } from '../../../common/geometry/viewport';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { getLayersBoundingBox, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { SpliceMode } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { formatSize } from '../../foundation/utils/formatTiming';
import { DropPreview } from '../allocation/DropPreview';
import { isAmong } from '../mosaic/changeOutputs';
import { hasFreeOutputs } from '../mosaic/findEditObstacle';
import { useScreenStore } from '../stores/screenStore';
import { EdgeLayer } from './EdgeLayer';
import { listStaticBoxes } from './listStaticBoxes';
import { OutputBox } from './OutputBox';
import { OutputSelectionBox } from './OutputSelectionBox';
import { outputPreviewAtom } from './outputPreview';
import { listFreeCells } from './quickGrid';
import { ScreenEmptyTips } from './ScreenEmptyTips';
import { toBoxStyle } from './toBoxStyle';
import { useCanvasController } from './useCanvasController';
import { useOutputPointer } from './useOutputPointer';
import { useViewport } from './useViewport';

interface OutputRectEditorProps {
  screen: ScreenRecord;
  /** Why the outputs can only be looked at, and not changed. */
  obstacle: string | undefined;
  isPanning: boolean;
  /**
   * Despite its name, ScreenWorkArea sets this when there is more than one view. The empty tips
   * then leave out their picture to save room.
   */
  single: boolean;
}

export function OutputRectEditor({ screen, obstacle, isPanning, single }: OutputRectEditorProps) {
  const { guid } = screen;
  const formatMessage = useFormatMessage();
  // Undefined means that another screen is the current one. An empty selection is still an array
  // and therefore truthy, so the current screen keeps its data-work-canvas mark when nothing is
  // selected.
  const selection = useScreenStore((state) => (state.selectedId === guid ? state.selectInterfaces : undefined));
  const isSplicing = useScreenStore(
    (state) => state.selectedId === guid && state.currentSpliceMode === SpliceMode.advancedSplicing,
  );
  const preview = useAtomValue(outputPreviewAtom);
  const ledShares = useLedScreenStore((state) => state.ledScreenList);
  const staticBoxes = listStaticBoxes(screen, ledShares);
  // For a super screen the list is empty, so the pointer and the controller below get no outputs
  // to work on.
  const outputs = screen.isSuperScreen ? [] : screen.mosaic.outputs;
  const freeCells = hasFreeOutputs(screen) ? listFreeCells(screen.mosaic) : [];
  // Built from the stored outputs and not from the shown ones, so the bounds given to the viewport
  // do not shift while an output is dragged. An empty list also decides that the empty tips
  // appear.
  const rects = [...outputs.map(getOutputVisibleRect), ...freeCells, ...staticBoxes.map(({ layout }) => layout)];

  const surface = useRef<HTMLDivElement>(null);
  // Must come before the next two hooks, as both take the control that it returns.
  const control = useViewport(surface, getBoundingRect(rects));
  useCanvasController(guid, outputs, control);
  const pointer = useOutputPointer(surface, { guid, outputs, freeCells, control, obstacle, isPanning });

  const hasDevice = screen.snList.length > 0;
  const { viewport } = control;
  // Goes from screen coordinates to surface coordinates and then to a CSS style. Everything drawn
  // with it follows the same pan and zoom.
  const place = (rect: Rectangle) => toBoxStyle(toViewRect(viewport, rect));
  // A gesture on this surface wins over a preview from elsewhere. The preview atom is shared by
  // all views, so its guid is compared first; otherwise a preview for one screen would alter the
  // others as well.
  const draw = pointer.gesture?.change ?? (preview?.guid === guid ? preview.change : undefined);
  // Without a change, or when the change gives no result, the stored outputs are shown.
  const shown = draw?.(outputs) ?? outputs;
  // Filtered from the shown outputs and not from the stored ones, because the boxes below are
  // marked by identity: a changed copy of an output would not be found among the stored objects.
  const selected = shown.filter(isAmong(selection?.map(bottomInterfaceKey) ?? []));
  // Guides are single coordinates, so they are scaled by hand where they are drawn: a guide at
  // 1920 with a scale of 0.5 and an offset of 100 lands at 1060 pixels. Zero is a valid guide,
  // hence the checks against undefined.
  const { x: guideX, y: guideY } = pointer.gesture?.guides ?? {};
  return (
    <div
      ref={surface}
      className="output-surface"
      role="application"
      // Of several screens, the tools work on the current one.
      data-work-canvas={selection && true}
      aria-label={screen.name}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it takes the keys that select, move and delete outputs.
      tabIndex={0}
    >
      {rects.length === 0 && (
        <ScreenEmptyTips single={single} screenType={screen.type} hasDevice={hasDevice}>
          {hasFreeOutputs(screen) && (
            <p>{formatMessage({ id: hasDevice ? 'output-editor-drag-first' : 'output-editor-drag-here' })}</p>
          )}
        </ScreenEmptyTips>
      )}
      {outputs.length > 1 && <div className="screen-window" style={place(getLayersBoundingBox(shown))} />}
      {freeCells.map((cell) => (
        <div key={`${cell.x} ${cell.y}`} className="free-cell" style={place(cell)} />
      ))}
      {staticBoxes.map(({ id, name, screenName, layout }) => (
        <div key={id} className="output-box dragBorderBox" style={place(layout)}>
          <div className="face">
            <b>{name}</b>
            <span>{screenName}</span>
            <span>{formatSize(layout)}</span>
          </div>
        </div>
      ))}
      {shown.map((output) => (
        <OutputBox
          key={bottomInterfaceKey(output)}
          guid={guid}
          output={output}
          style={place(getOutputVisibleRect(output))}
          isSelected={selected.includes(output)}
          isNotDrag={obstacle !== undefined}
          showsDevice={screen.snList.length > 1}
        />
      ))}
      {!screen.isSuperScreen && (
        <EdgeLayer
          screen={screen}
          outputs={shown}
          selected={selected}
          viewport={viewport}
          isEditable={isSplicing && !obstacle}
        />
      )}
      <OutputSelectionBox outputs={selected} viewport={viewport} isResizable={!obstacle} />
      {guideX !== undefined && (
        <div className="snap-guide" data-axis="x" style={{ left: guideX * viewport.scale + viewport.x }} />
      )}
      {guideY !== undefined && (
        <div className="snap-guide" data-axis="y" style={{ top: guideY * viewport.scale + viewport.y }} />
      )}
      {pointer.band && <div className="rubber-band" style={place(pointer.band)} />}
      <DropPreview guid={guid} viewport={viewport} />
    </div>
  );
}

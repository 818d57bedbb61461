/*
 * Draws the edges of a screen's outputs over the canvas and lets the operator choose and move
 * them. All shapes start in mosaic pixels and pass through the viewport to become boxes on the
 * page. The blending mode decides what can be handled: seams between outputs in basic mode, the
 * numbered areas of a single selected output otherwise. A seam or area that is pressed is chosen
 * in the screen store, from which the pressed state is drawn. Moves of an area go through
 * areaSetting, by arrow key in single steps or by drag as one gesture.
 */
import type { KeyboardEvent, PointerEvent } from 'react';
import type { Rectangle } from '../../../common/geometry/shapes';
import { toViewRect, type Viewport } from '../../../common/geometry/viewport';
import { commitTyping } from '../../../kit/controls/commitTyping';
import { readArrowStep } from '../../../kit/gestures/arrowSteps';
import { trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { toast } from '../../../kit/toast/toast';
import { readFusionLimits, supportsFusion } from '../../device/capabilities/fusionFeatures';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { isOnAny, listPresentShares } from '../../device/screenRules/commonState';
import { EdgeFusionMode, EdgeSide } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { readFusionAreas } from '../blending/areaBlending';
import { type AreaSpot, areaSetting, toAreaSpot } from '../blending/featherSettings';
import { axisOf } from '../blending/outputGrid';
import { readBlending } from '../blending/readBlending';
import { selectBorder, selectFusionArea } from '../blending/selectSeams';
import type { Outputs } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { listFeathers, listGaps, listOverlaps, listSeams, type Seam } from './edgeDrawing';
import { toBoxStyle } from './toBoxStyle';
import './edgeLayer.css';

interface EdgeLayerProps {
  screen: ScreenRecord;
  /** The outputs as they are drawn, which may be ahead of what the devices have. */
  outputs: Outputs;
  /**
   * The areas are drawn when this holds exactly one output.
   */
  selected: Outputs;
  viewport: Viewport;
  /** Whether the edges can be chosen and changed, and not only seen. */
  isEditable: boolean;
}

/** How wide a seam is for the pointer. On the wall an edge is only a line, and a finger needs more. */
const SEAM_WIDTH_PX = 24;

/**
 * The direction in which a feather grows from transparent to full colour. A band on the left side
 * is thus strongest at its left end.
 */
const FADES: Readonly<Record<EdgeSide, string>> = {
  [EdgeSide.none]: '',
  [EdgeSide.top]: 'to top',
  [EdgeSide.bottom]: 'to bottom',
  [EdgeSide.left]: 'to left',
  [EdgeSide.right]: 'to right',
};

/** Overlaps, feathers and bezels of a screen, over its outputs. */
export function EdgeLayer({ screen, outputs, selected, viewport, isEditable }: EdgeLayerProps) {
  const edgeFusion = readBlending(screen);
  // The shares of a screen may differ, so the colour comes from the first present one that has
  // blending switched on.
  const flag = listPresentShares(screen).find(({ edgeFusionFlag }) => edgeFusionFlag.enable)?.edgeFusionFlag;
  const place = (rect: Rectangle) => toBoxStyle(toViewRect(viewport, rect));
  // Undefined while blending is off or no share has it on. The overlap bands are then drawn
  // unmarked and without a colour of their own.
  const mark = edgeFusion.enable && flag ? `rgb(${flag.color.R} ${flag.color.G} ${flag.color.B})` : undefined;
  const isBasic = edgeFusion.mode === EdgeFusionMode.basic;
  // Governs the seams and areas alone. Overlaps are still shown on a screen that cannot blend, as
  // long as it is editable.
  const isBlendable = isEditable && supportsFusion(screen);
  return (
    <div className="edge-layer">
      {listFeathers(screen, outputs).map(({ key, rect, side }) => (
        <div
          key={key}
          className="feather-band"
          style={{ ...place(rect), backgroundImage: `linear-gradient(${FADES[side]}, transparent, var(--feather))` }}
        />
      ))}
      {isBlendable && isBasic && <Seams guid={screen.guid} outputs={outputs} place={place} />}
      {(isEditable || Boolean(edgeFusion.enable)) &&
        listOverlaps(outputs).map(({ key, rect, widthPx }) => (
          <div
            key={key}
            className="overlap-band"
            data-marked={mark !== undefined}
            style={{ ...place(rect), color: mark }}
          >
            {widthPx !== undefined && <span>{widthPx}</span>}
          </div>
        ))}
      {isOnAny(screen, ({ edge }) => edge.enable) &&
        listGaps(outputs).map(({ key, rect, widthPx }) => (
          <div key={key} className="bezel-gap" style={place(rect)}>
            <span>{widthPx}</span>
          </div>
        ))}
      {isBlendable && !isBasic && <Areas screen={screen} outputs={selected} viewport={viewport} />}
    </div>
  );
}

interface SeamsProps {
  guid: string;
  outputs: Outputs;
  place(rect: Rectangle): { left: number; top: number; width: number; height: number };
}

function Seams({ guid, outputs, place }: SeamsProps) {
  const message = useFormatMessage();
  // An axis and not a single seam is compared, so choosing one seam shows all seams of the same
  // axis as pressed.
  const chosen = useScreenStore((state) => axisOf(state.seamSide));
  // Centres the strip on the line of the seam: a vertical seam at 100 gets a button from 88 to
  // 112. The width is added after the change to view pixels, so it stays the same at every zoom.
  const toStyle = ({ rect, side }: Seam) => {
    const { left, top, width, height } = place(rect);
    return side === EdgeSide.right
      ? { left: left - SEAM_WIDTH_PX / 2, top, width: SEAM_WIDTH_PX, height }
      : { left, top: top - SEAM_WIDTH_PX / 2, width, height: SEAM_WIDTH_PX };
  };
  return listSeams(outputs).map((seam) => (
    <button
      key={seam.key}
      type="button"
      className="output-seam"
      data-side={EdgeSide[seam.side]}
      aria-pressed={axisOf(seam.side) === chosen}
      aria-label={message({ id: 'edge-blend-seam' }, { first: seam.first.name, second: seam.second.name })}
      style={toStyle(seam)}
      onPointerDownCapture={(event) => event.stopPropagation()}
      onClick={() => selectBorder(guid, seam.side)}
    />
  ));
}

/** The numbered areas of the selected output. */
function Areas({ screen, outputs, viewport }: { screen: ScreenRecord; outputs: Outputs; viewport: Viewport }) {
  const message = useFormatMessage();
  const current = useScreenStore((state) => state.currentAreaIndex);
  // With no output or with several it would be unclear whose areas are meant, so nothing is drawn.
  // The hooks stand above the return because they must run at each drawing.
  const [output, ...others] = outputs;
  if (!output || others.length > 0) return null;
  const limits = readFusionLimits(output.sn, screen.type, EdgeFusionMode.advanced);
  // Areas count from the corner of their output. With the output at x 1920, an area at x 100 is
  // drawn at 2020 in the mosaic.
  const { x, y } = getOutputVisibleRect(output);
  const areas = readFusionAreas(output, limits);

  function onKeyDown(event: KeyboardEvent, spot: AreaSpot): void {
    const step = readArrowStep(event);
    // Other keys are let through untouched, so Tab and Enter keep their usual effect on the
    // button.
    if (!step || !limits.isAreaAdjustable) return;
    // The arrow keys would otherwise move the output as well.
    event.preventDefault();
    event.stopPropagation();
    void areaSetting.set([spot], (area) => ({ ...area, x: area.x + step.x, y: area.y + step.y }));
  }

  /** Chooses an area. The fields beside the view then show this one, and what was typed belongs to the one before. */
  function choose(currentIndex: number): void {
    commitTyping();
    selectFusionArea({ currentIndex });
  }

  // The chosen area lies in front, where it can be taken hold of.
  return areas
    .toSorted((a, b) => Number(a.index === current) - Number(b.index === current))
    .map((area) => {
      // Sorting has changed the positions in the list, so the area is named by its own index, here
      // and in the key.
      const spot = toAreaSpot(screen, output, area.index);
      return (
        <button
          key={area.index}
          type="button"
          className="fusion-area"
          data-on={Boolean(area.enable)}
          aria-pressed={area.index === current}
          aria-label={message({ id: 'edge-blend-area-number' }, { number: area.index + 1 })}
          style={toBoxStyle(toViewRect(viewport, { ...area, x: x + area.x, y: y + area.y }))}
          onPointerDownCapture={(event) => {
            // Keeps the press from the handlers of the view around it, which lie further out in
            // the tree.
            event.stopPropagation();
            // A finger that goes over other areas must not move them on air. It chooses one by a tap.
            if (event.pointerType === 'touch' && area.index !== current) return;
            // A press chooses at once, so a drag moves an area that is already chosen. The click
            // handler is still needed for a finger's tap and for the keyboard.
            choose(area.index);
            if (event.isPrimary && event.button === 0 && limits.isAreaAdjustable)
              moveFusionAreaByDrag(spot, event, viewport.scale);
          }}
          onClick={() => choose(area.index)}
          onKeyDown={(event) => onKeyDown(event, spot)}
        >
          <span>{area.index + 1}</span>
        </button>
      );
    });
}

/**
 * Moves an area of an output by a drag. The devices follow it. It ends by itself when another console takes the output
 * away.
 */
function moveFusionAreaByDrag(spot: AreaSpot, press: PointerEvent, scale: number): void {
  const { clientX, clientY } = press;
  // Read once at the press. Each move is reckoned from this place and not from the move before, so
  // rounding errors do not add up.
  const start = areaSetting.read(spot);
  // A blocked area is not moved. The drag is followed just to give the warning when it starts, so
  // a plain click stays silent.
  const obstacle = areaSetting.findObstacle(spot);
  if (obstacle) {
    const tell = () => toast.warning(formatMessage({ id: obstacle as Parameters<typeof formatMessage>[0]['id'] }));
    trackPointerDrag(press, { onStart: tell });
    return;
  }
  // Begun at the press, before it is known whether a drag follows. Each way the press can finish
  // must therefore close the gesture.
  const gesture = areaSetting.begin([spot]);
  let last = { x: start.x, y: start.y };
  trackPointerDrag(press, {
    endsWithSecondFinger: true,
    // Pointer distances are in view pixels and are divided by the scale: at 0.5, a way of 30
    // pixels on the page moves the area by 60.
    onMove(event) {
      const next = {
        x: Math.round(start.x + (event.clientX - clientX) / scale),
        y: Math.round(start.y + (event.clientY - clientY) / scale),
      };
      // When zoomed in, several pointer events round to the same pixel. At a scale of 4, a way of
      // 1 pixel is 0.25 and rounds to no move, so nothing is sent.
      if (next.x === last.x && next.y === last.y) return;
      last = next;
      // Replaces the place alone and keeps the other values of the area as the gesture hands them
      // in.
      gesture.move((area) => ({ ...area, ...next }));
    },
    onDrop: () => void gesture.end(),
    onCancel: gesture.cancel,
    // A press without a drag has begun a gesture too, and it is closed here.
    onClick: () => void gesture.end(),
  });
}

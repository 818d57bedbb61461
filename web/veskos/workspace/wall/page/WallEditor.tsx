import { type Ref, useMemo, useRef, useState } from 'react';
import { getBoundingRect, isRectIntersecting } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import { SNAP_DISTANCE_PX, snapRect } from '../../../../common/geometry/snapping';
import { ARROW_STEPS } from '../../../../kit/gestures/arrowSteps';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import { getThemeToken } from '../../../../kit/theme/tokens';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { ScreenType } from '../../../foundation/enums/screen';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { CabinetRecord } from '../../../foundation/types/cabinet';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../../foundation/ui/PopupMenu';
import { isKeyTaken, useShortcuts } from '../../../foundation/ui/useShortcuts';
import { ScreenEmptyTips } from '../../../screens/editor/ScreenEmptyTips';
import { GRID_STEP } from '../diagram/paintWall';
import { WallDiagram, type WallHit, type WallPress } from '../diagram/WallDiagram';
import type { WallControl, WallMark } from '../diagram/WallView';
import {
  describePortPlace,
  isEmptyPlace,
  isInside,
  toPortKey,
  type WallCabinet,
  type WallScene,
} from '../diagram/wallScene';
import { moveEmptyPlaces, removeEmptyPlaces } from '../edit/emptyPlaces';
import { fillRectangle, listWaiting, type SwiftLayout, swiftLayoutAtom } from '../edit/swiftLayout';
import { moveWallCabinets, placeCabinets } from '../edit/wallEdits';
import { areSelected, listSelected, selectOnWall, toCabinetIds, toSelectedKeys } from '../edit/wallSelection';
import { useWallLook, viewOptionsAtom } from '../viewOptions';
import type { OpenWall } from './useOpenWall';
import {
  copyCabinets,
  deleteSelected,
  listWallCommands,
  type MenuPlace,
  pasteCabinets,
  toMenuPlace,
} from './wallCommands';

/** The diagram while the wall is laid out and wired. */
export function WallEditor({ wall, control }: { wall: OpenWall; control: Ref<WallControl> }) {
  const { scene, obstacle } = wall;
  const formatMessage = useFormatMessage();
  const ids = useLedScreenStore(({ currentCabinetIdsMap }) => currentCabinetIdsMap);
  const places = useLedScreenStore(({ currentEmptyCabinetIds }) => currentEmptyCabinetIds);
  const row = useLedScreenStore(({ selectNetworkRow }) => selectNetworkRow);
  const swift = useAtomValue(swiftLayoutAtom);
  const selection = useMemo(() => toSelectedKeys(ids, places), [ids, places]);
  const look = useWallLook(selection, row && toPortKey(row.sn, row.netportID));
  const [marks, setMarks] = useState<readonly WallMark[]>([]);
  const [menuPlace, setMenuPlace] = useState<MenuPlace>();
  const isStroking = useRef(false);
  /** How many moves by the arrow keys the devices have not answered yet. */
  const moveCount = useRef(0);
  // The next project may have other sub-screens by the same keys.
  useProjectEnd([wall.sn], () => setMenuPlace(undefined));
  // The port was chosen beside the diagram, and its button still has the focus.
  useShortcuts({ Escape: row && (() => useLedScreenStore.setState({ selectNetworkRow: undefined })) });

  const known = wall.cabinets.get((swift ?? row)?.sn ?? '') ?? [];
  /** The next cabinets that a drag or a click puts on the wall. */
  const waiting = swift ? listWaiting(swift, known) : row ? getUnplacedRecvCards(known, row.netportID) : [];
  const selected = useMemo(() => listSelected(scene, selection), [scene, selection]);

  /** Puts the next cabinet of the port at this place. Gives false when there is none, or no room for it. */
  function placeNext(point: Point, cabinet: CabinetRecord | undefined): boolean {
    const spot = cabinet && findSpot(scene, cabinet, point);
    if (!row || !cabinet || !spot) return false;
    const { cabinetID, width, height } = cabinet;
    const cabinetPosition = { x: spot.x - spot.canvas.x, y: spot.y - spot.canvas.y };
    const place = { cabinetID, cabinetPosition, cabinetSize: { width, height }, angle: 0 };
    const { canvas, emptyKey } = spot;
    void placeCabinets(row.sn, [{ canvasId: canvas.canvasID, places: [place] }]).then((isTaken) => {
      if (isTaken && emptyKey) void removeEmptyPlaces([emptyKey]);
    });
    return true;
  }

  /** With a port chosen, a stroke over empty places fills them one after the other. */
  function strokePlaces({ point, locate }: WallPress): DragHandlers {
    const queue = [...waiting];
    const place = (at: Point) => {
      if (placeNext(at, queue[0])) queue.shift();
    };
    const filled = new Set<string>();
    const placeOver = (at: Point) => {
      const under = scene.index.findAt(at);
      if (!under || !isEmptyPlace(under) || filled.has(under.key)) return;
      filled.add(under.key);
      place(at);
    };
    isStroking.current = true;
    const end = () => {
      isStroking.current = false;
      setMarks([]);
    };
    return {
      onStart: () => placeOver(point),
      onMove: (event) => placeOver(locate(event)),
      onDrop: end,
      onCancel: end,
      onClick() {
        place(point);
        end();
      },
    };
  }

  function fillSwiftly({ trackBand, point }: WallPress): DragHandlers | undefined {
    const canvas = scene.canvases.find(
      (one) => swift?.canvasIds.includes(one.canvasID) && isInside(point, one) && one.sn === swift.sn,
    );
    if (!swift || !canvas) return undefined;
    const next = waiting.filter(({ slotID }) => slotID === canvas.slotID);
    const toArea = (rect: Rectangle): Rectangle => {
      const [first] = next;
      const corner = first ? snapToCabinets(scene, { ...rect, width: first.width, height: first.height }) : rect;
      return { ...rect, x: corner.x - canvas.x, y: corner.y - canvas.y };
    };
    /** Shows the layout with what the drag adds. One that has been closed meanwhile stays closed. */
    const show = (layout: SwiftLayout) => swiftLayoutAtom.get() && swiftLayoutAtom.set(layout);
    const fill = (rect: Rectangle) => show(fillRectangle(swift, canvas.canvasID, toArea(rect), next));
    return trackBand({
      onMove: ({ rect }) => fill(rect),
      onDrop: ({ rect }) => fill(rect),
      onCancel: () => show(swift),
      onClick: () => fill({ ...point, width: 1, height: 1 }),
    });
  }

  function press(event: WallPress): DragHandlers | undefined {
    if (swift) return fillSwiftly(event) ?? {};
    // A locked wall shows no band, as nothing could be done with the selection.
    if (wall.isLocked) return { onClick: () => pick(event) };
    if (obstacle) return undefined;
    if (row) return strokePlaces(event);
    const { cabinet, isAdding, view, point, locate } = event;
    if (!cabinet || isAdding) return undefined;
    // A finger that pans a wall must not move a cabinet, as that cannot be undone.
    const isFinger = event.event.pointerType === 'touch';
    if (isFinger && !selection.has(cabinet.key)) return { ...event.trackPan(), onClick: () => selectOnWall([cabinet]) };
    const moved = selection.has(cabinet.key) ? selected : [cabinet];
    const keys = new Set(moved.map(({ key }) => key));
    const box = getBoundingRect(moved);
    let by: Point = { x: 0, y: 0 };
    return {
      onStart: () => moved !== selected && selectOnWall(moved),
      onMove(at) {
        const to = locate(at);
        const wanted = { ...box, x: box.x + to.x - point.x, y: box.y + to.y - point.y };
        const snap = findSnap(scene, wanted, keys, SNAP_DISTANCE_PX / view.viewport.scale);
        by = { x: Math.round(wanted.x - box.x + snap.offset.x), y: Math.round(wanted.y - box.y + snap.offset.y) };
        view.showDrag(keys, by, snap.guides);
      },
      onDrop() {
        // The selection has gone if the cabinets were taken off meanwhile, or replaced by those of a backup.
        if (areSelected(moved)) void moveOnWall(wall.guid, moved, by);
        view.showDrag(undefined);
      },
      onCancel: () => view.showDrag(undefined),
      onClick: () => selectOnWall([cabinet]),
    };
  }

  function pick({ cabinet, isAdding }: WallHit): void {
    if (swift || row) return;
    if (!isAdding) selectOnWall(cabinet ? [cabinet] : []);
    else if (cabinet && selection.has(cabinet.key)) selectOnWall(selected.filter(({ key }) => key !== cabinet.key));
    else if (cabinet) selectOnWall([...selected, cabinet]);
  }

  /** Shows where the next cabinet of the chosen port would go. */
  function hover({ point }: WallHit): void {
    const [next] = waiting;
    const spot = !swift && next && !isStroking.current ? findSpot(scene, next, point) : undefined;
    if (!spot || !next) {
      if (marks.length > 0) setMarks([]);
      return;
    }
    const text = describePortPlace(next, wall.shares.find(({ sn }) => sn === row?.sn)?.netPortList ?? []);
    const { width, height } = next;
    setMarks([{ x: spot.x, y: spot.y, width, height, text, colour: getThemeToken('selected'), isFilled: true }]);
  }

  function onKeyDown(event: React.KeyboardEvent<HTMLElement>): void {
    if (isKeyTaken(event.nativeEvent) || swift) return;
    const step = ARROW_STEPS[event.key];
    const [first] = selected;
    // With Caps Lock on, the letters come in upper case.
    const letter = event.ctrlKey || event.metaKey ? event.key.toLowerCase() : undefined;
    if (letter === 'c') copyCabinets(selected);
    else if (letter === 'a') selectOnWall(scene.cabinets);
    else if (obstacle) return;
    else if (letter === 'v') {
      // A key that is held must not paste or ask again and again.
      if (!event.repeat) void pasteCabinets(wall);
    } else if (event.key === 'Delete') {
      if (!event.repeat) void deleteSelected(wall, selected);
    } else if (step && first) {
      // A held key goes at the pace of the devices, or the cabinet would go on moving after it is let go.
      if (!event.repeat || moveCount.current === 0) {
        moveCount.current++;
        // Of several selected cabinets, only the first is moved by a key.
        void moveOnWall(wall.guid, [first], step).finally(() => moveCount.current--);
      }
    } else return;
    event.preventDefault();
  }

  function openMenu(hit: WallHit): void {
    if (hit.cabinet && !selection.has(hit.cabinet.key)) selectOnWall([hit.cabinet]);
    setMenuPlace(toMenuPlace(scene, hit));
  }

  const hintId = swift ? 'wall-swift-hint' : scene.cabinets.some(isEmptyPlace) ? 'wall-port-hint' : 'wall-port-first';
  const items = menuPlace && !swift ? (listWallCommands(wall, selected, menuPlace) ?? []) : [];
  return (
    <PopupMenu trigger="contextMenu" disabled={Boolean(swift)} items={items}>
      <div className="wall-editor">
        <WallDiagram
          scene={scene}
          look={look}
          marks={row && marks}
          pictures={wall.pictures}
          label={formatMessage({ id: 'wall-diagram' })}
          press={press}
          onPick={pick}
          onBand={(caught, isAdding) => selectOnWall(isAdding ? [...new Set([...selected, ...caught])] : caught)}
          onHover={hover}
          onKeyDown={onKeyDown}
          onMenu={swift ? undefined : openMenu}
          control={control}
        />
        {(swift || row) && (
          <p className="hint" role="status">
            {formatMessage({ id: 'wall-swift-left' }, { count: waiting.length })}
            {waiting.length > 0 &&
              ` · ${formatMessage({ id: hintId }, { button: formatMessage({ id: 'wall-draw-places' }) })}`}
          </p>
        )}
        {scene.canvases.length === 0 && <ScreenEmptyTips screenType={ScreenType.LED} hasDevice />}
      </div>
    </PopupMenu>
  );
}

/** The cabinets of a port that are connected but on no canvas, in the order of the cable. */
export const getUnplacedRecvCards = (cabinets: readonly CabinetRecord[] = [], netportID: number) =>
  cabinets
    .filter((cabinet) => cabinet.netportID === netportID && !cabinet.cabinetPosition)
    .toSorted((a, b) => a.cabinetIndex - b.cabinetIndex);

/** Moves what is selected: cabinets on their devices, and empty places in this console. */
export async function moveOnWall(guid: string, moved: readonly WallCabinet[], by: Point): Promise<void> {
  const places = moved.filter(isEmptyPlace).map(({ key }) => key);
  if (places.length > 0) void moveEmptyPlaces(places, by);
  const isTaken = await moveWallCabinets(guid, toCabinetIds(moved), by);
  // After a refusal the cabinets are back where they were, and the empty places belong beside them.
  if (!isTaken && places.length > 0) void moveEmptyPlaces(places, { x: -by.x, y: -by.y });
}

function findSnap(scene: WallScene, wanted: Rectangle, moved: ReadonlySet<string>, reach: number) {
  if (viewOptionsAtom.get().adsorptionObj === 'grid-adsorption') {
    const canvas = scene.canvases.find((one) => isInside(wanted, one)) ?? { x: 0, y: 0 };
    const toGrid = (at: number, origin: number) => Math.round((at - origin) / GRID_STEP) * GRID_STEP + origin - at;
    return { offset: { x: toGrid(wanted.x, canvas.x), y: toGrid(wanted.y, canvas.y) }, guides: {} };
  }
  const near = {
    x: wanted.x - reach,
    y: wanted.y - reach,
    width: wanted.width + 2 * reach,
    height: wanted.height + 2 * reach,
  };
  const targets = [...scene.index.search(near).filter(({ key }) => !moved.has(key)), ...scene.canvases];
  return snapRect(wanted, targets, reach);
}

/**
 * Gives the step by which a cabinet snaps to the edges of those around it. It reaches as far as half of its own size.
 */
function snapToCabinets(scene: WallScene, rect: Rectangle): Point {
  const reach = Math.min(rect.width, rect.height) / 2;
  const { offset } = findSnap(scene, rect, new Set(), reach);
  return { x: Math.round(rect.x + offset.x), y: Math.round(rect.y + offset.y) };
}

interface Spot extends Point {
  canvas: WallScene['canvases'][number];
  emptyKey?: string;
}

/**
 * Finds the spot for a cabinet near this point: on an empty place, or beside what hangs there already, but never on
 * another cabinet or on the canvas of another card.
 */
function findSpot(scene: WallScene, { width, height, slotID }: CabinetRecord, point: Point): Spot | undefined {
  const canvas = scene.canvases.find((one) => isInside(point, one) && one.slotID === slotID);
  const under = scene.index.findAt(point);
  if (!canvas || (under && !isEmptyPlace(under))) return undefined;
  if (under) return { x: under.x, y: under.y, canvas, emptyKey: under.key };
  const centred = { x: point.x - width / 2, y: point.y - height / 2, width, height };
  const spot = { ...centred, ...snapToCabinets(scene, centred) };
  const isTaken = scene.index.search(spot).some((one) => !isEmptyPlace(one) && isRectIntersecting(one, spot));
  return isTaken ? undefined : { x: spot.x, y: spot.y, canvas };
}

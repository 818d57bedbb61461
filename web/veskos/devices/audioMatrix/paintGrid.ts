/*
 * Turns a scene of grid lines and crosspoints into coloured rectangles and letters in a Quads
 * list. What is added later lies over what came before, so the order of the calls decides what
 * covers what. Rows and columns share the same helpers: positions are worked out along and across
 * an axis, and toRect turns them into x and y at the end. listVisible limits the work to the lines
 * in view. paintGrid and paintCrosshair both clear the list they are given, so the crosshair needs
 * a list of its own to be moved without drawing the grid again.
 */
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { AudioChannelState } from '../../foundation/enums/audio';
import type { Letters } from '../../workspace/wall/diagram/Letters';
import { packColour, type WallColours } from '../../workspace/wall/diagram/paintWall';
import type { Quads } from '../../workspace/wall/diagram/Quads';
import {
  type GridLine,
  type GridMeasures,
  type GridPoint,
  type GridScene,
  type GridSwitch,
  getSpanStart,
  getSwitchPlace,
  type HeaderLevel,
  isSwitch,
  linesOf,
  type Span,
  type SwitchName,
  toSpot,
} from './gridScene';
import { AudioMatrixAxis, type ChannelSwitches } from './matrixChannels';

/** The data for drawing the part of the grid that is in view. */
export interface GridPaint {
  letters: Letters;
  colours: WallColours;
  scene: GridScene;
  measures: GridMeasures;
  /**
   * How far the lines have moved under the headers, in pixels. The headers keep their place across
   * the display, so this applies to positions along an axis only.
   */
  scroll: Point;
  /**
   * The whole display with both headers in it. The room for crosspoints is this less the corner.
   */
  size: Size;
}

const LINE_PX = 14;
const PADDING_PX = 5;
/**
 * Kept free between an upright name and what follows it. Names of rows do not use it.
 */
const NAME_GAP_PX = 4;
const POINT_INSET_PX = 4;
const DOT_PX = 6;
const THUMB_PX = 4;
/**
 * Keeps the thumb visible when the content is very long.
 */
const LEAST_THUMB_PX = 24;
const SWITCH_SIGNS: Readonly<Record<SwitchName, string>> = { isMute: 'M', testAudioEnable: 'T' };

/**
 * Makes a rectangle of positions along the lines of an axis and across them, so that both headers are drawn by the same
 * steps.
 */
const toRect = (axis: AudioMatrixAxis, across: number, along: number, acrossPx: number, alongPx: number): Rectangle =>
  axis === AudioMatrixAxis.row
    ? { x: across, y: along, width: acrossPx, height: alongPx }
    : { x: along, y: across, width: alongPx, height: acrossPx };

/** Draws the crosspoints and then, over what reaches out from under them, the headers and the corner. */
export function paintGrid(quads: Quads, paint: GridPaint): void {
  const { scene, measures, scroll, size, colours } = paint;
  const { unitPx } = measures;
  const corner = measureCorner(measures);
  quads.clear();
  paintLines(quads, paint, AudioMatrixAxis.row);
  paintLines(quads, paint, AudioMatrixAxis.col);
  const connected = packColour(colours.selected);
  const inset = scene.isCollapsed ? 2 * POINT_INSET_PX : POINT_INSET_PX;
  for (const { row, column } of scene.points) {
    // A crosspoint is skipped once it lies wholly behind a header or past the far edge. With
    // unitPx 24 and a corner 200 wide, column 0 at scroll.x 23 has x = 177 and still shows a strip
    // of one pixel, while at 24 it has x = 176 and is left out.
    const [x, y] = [corner.width + column * unitPx - scroll.x, corner.height + row * unitPx - scroll.y];
    if (x <= corner.width - unitPx || y <= corner.height - unitPx || x >= size.width || y >= size.height) continue;
    // Starts one pixel in and is one pixel smaller, so that the grid lines at the cell's edges
    // stay visible.
    quads.addRect({ x: x + 1, y: y + 1, width: unitPx - 1, height: unitPx - 1 }, connected, inset);
  }
  const panel = packColour(colours.panel);
  // Covers the crosspoints that have slid to the left under the row header. It must come before
  // the names of the rows, or it would hide them.
  quads.addRect({ x: 0, y: 0, width: corner.width, height: size.height }, panel);
  paintHeader(quads, paint, AudioMatrixAxis.row);
  // Row names that are partly scrolled out reach up into this band, so its panel follows the row
  // header. The corner after it does the same for column names that reach out to the left.
  quads.addRect({ x: 0, y: 0, width: size.width, height: corner.height }, panel);
  paintHeader(quads, paint, AudioMatrixAxis.col);
  quads.addRect({ x: 0, y: 0, ...corner }, panel);
  const edge = packColour(colours['line-strong']);
  quads.addRect({ x: corner.width, y: 0, width: 1, height: size.height }, edge);
  quads.addRect({ x: 0, y: corner.height, width: size.width, height: 1 }, edge);
  for (const axis of [AudioMatrixAxis.row, AudioMatrixAxis.col]) paintThumb(quads, paint, axis);
}

const measureCorner = ({ headers }: GridMeasures): Size => ({
  width: headers[AudioMatrixAxis.row].depthPx,
  height: headers[AudioMatrixAxis.col].depthPx,
});

/** Gives where the lines of an axis begin, which is behind the header of the other one. */
const startOf = (axis: AudioMatrixAxis, { headers }: GridMeasures) =>
  headers[axis === AudioMatrixAxis.row ? AudioMatrixAxis.col : AudioMatrixAxis.row].depthPx;

/**
 * Rows follow one another downwards, so a place along the row axis is a y and its length a height.
 * For columns it is x and width.
 */
const pick = (axis: AudioMatrixAxis, { x, y }: Point) => (axis === AudioMatrixAxis.row ? y : x);
const lengthOf = (axis: AudioMatrixAxis, { width, height }: Size) => (axis === AudioMatrixAxis.row ? height : width);

/** Lists the lines in view, each with its place along the axis on the display. */
function* listVisible(
  { scene, measures, scroll, size }: GridPaint,
  axis: AudioMatrixAxis,
): Generator<[number, GridLine, number]> {
  const { unitPx } = measures;
  const lines = linesOf(scene, axis);
  const [scrolled, length] = [pick(axis, scroll), lengthOf(axis, size)];
  for (let at = Math.floor(scrolled / unitPx); at < lines.length; at++) {
    const along = startOf(axis, measures) + at * unitPx - scrolled;
    const line = lines[at];
    if (!line || along >= length) return;
    yield [at, line, along];
  }
}

/** Draws the lines of the grid: strong ones between cards, and weak ones between the channels of an interface. */
function paintLines(quads: Quads, paint: GridPaint, axis: AudioMatrixAxis): void {
  const { colours, scene, measures, scroll, size } = paint;
  const other = axis === AudioMatrixAxis.row ? AudioMatrixAxis.col : AudioMatrixAxis.row;
  const { depthPx } = measures.headers[axis];
  // The lines stop where the last line of the other axis ends, if that is before the edge of the
  // display. A small matrix therefore does not get lines running into empty space.
  const end = depthPx + linesOf(scene, other).length * measures.unitPx - pick(other, scroll);
  const length = Math.min(end, lengthOf(other, size)) - depthPx;
  const draw = (along: number, colour: number) => quads.addRect(toRect(axis, depthPx, along, length, 1), colour);
  let last: number | undefined;
  for (const [at, line, along] of listVisible(paint, axis)) {
    const isCard = line.cardSpan.first === at;
    const isGroup = line.groupSpan.first === at;
    // The first line of a card may also be the first of its group, so the card is asked about
    // first and wins.
    draw(along, packColour(isCard ? colours['text-quiet'] : colours['line-strong'], isCard ? 0.6 : isGroup ? 1 : 0.45));
    last = along;
  }
  // Lines are drawn at the beginning of each channel only, so the last one in view still needs its
  // closing edge.
  if (last !== undefined) draw(last + measures.unitPx, packColour(colours['line-strong']));
}

function paintHeader(quads: Quads, paint: GridPaint, axis: AudioMatrixAxis): void {
  const { colours, measures } = paint;
  const { depthPx, parts } = measures.headers[axis];
  const [text, quiet] = [packColour(colours.text), packColour(colours['text-quiet'])];
  const edge = packColour(colours.line);
  // Without a part for the level this gives the full depth, and an edge that starts there has no
  // length.
  const startAt = (level: HeaderLevel) => parts.find((part) => part.level === level)?.startPx ?? depthPx;
  // Spans are compared by identity. Lines of the same card or group have to share one Span object,
  // or its name and switches would be painted again for every line.
  const drawn = new Set<Span>();
  for (const [at, line, along] of listVisible(paint, axis)) {
    const { card, group, channel, cardSpan, groupSpan } = line;
    // The edge reaches as far out as the level that begins here: through the whole header for a
    // new card, from the group part for a new group, and otherwise beside the channel alone.
    const from = cardSpan.first === at ? 0 : startAt(groupSpan.first === at ? 'group' : 'channel');
    quads.addRect(toRect(axis, from, along, depthPx - from, 1), edge);
    // This happens at the first line in view, which need not be the first of the card. A card
    // whose beginning is scrolled away still gets its name.
    if (!drawn.has(cardSpan)) paintPart(quads, paint, axis, 'card', cardSpan, card, text);
    if (!drawn.has(groupSpan)) paintPart(quads, paint, axis, 'group', groupSpan, group, text);
    drawn.add(cardSpan).add(groupSpan);
    if (!channel) continue;
    paintPart(quads, paint, axis, 'channel', { first: at, count: 1 }, channel, quiet);
    if (channel.state === undefined) continue;
    // Set in x and y without toRect, which fits rows alone. That is enough because
    // parseAudioMatrixHeader leaves the state undefined for columns.
    const dot = {
      x: startAt('channel') + PADDING_PX,
      y: along + (measures.unitPx - DOT_PX) / 2,
      width: DOT_PX,
      height: DOT_PX,
    };
    if (channel.state === AudioChannelState.online) quads.addRect(dot, packColour(colours.accepted));
    else quads.addOutline(dot, quiet, 1);
  }
}

/**
 * Draws the name and the two switches of a card, an interface or a channel. They stay in view while any of its lines
 * does.
 */
function paintPart(
  quads: Quads,
  paint: GridPaint,
  axis: AudioMatrixAxis,
  level: HeaderLevel,
  span: Span,
  named: ChannelSwitches & { name: string; state?: AudioChannelState },
  colour: number,
): void {
  const { measures, scroll, colours, letters } = paint;
  const part = measures.headers[axis].parts.find((one) => one.level === level);
  if (!part) return;
  const scrolled = pick(axis, scroll);
  // getSpanStart answers in positions of the whole content, so the scroll is taken off again to
  // get a place on the display. getSwitchRect repeats this sum and the centring of the switch
  // below. Change them together, or the frame at the cursor will miss its switch.
  const along = startOf(axis, measures) + getSpanStart(span, scrolled, measures, part) - scrolled;
  // A name with a state leaves room for the dot: it begins 15 pixels in instead of 5. The room
  // below shrinks by the same amount, so the name still ends at the same place.
  const indent = named.state === undefined ? PADDING_PX : PADDING_PX + DOT_PX + 4;
  if (part.isFlat) {
    // A flat name runs along the axis instead of across it, and is cut to the length of two lines.
    const text = shorten(letters, named.name, 2 * measures.unitPx - PADDING_PX);
    letters.write(quads, text, { x: 0, y: 0 }, { x: along + 3, y: part.startPx + 4 }, colour);
  } else {
    const [start, room] = [part.startPx + indent, part.namePx - indent];
    writeName(quads, letters, axis, named.name, start, along, room, measures.unitPx, colour);
  }
  for (const name of ['isMute', 'testAudioEnable'] as const) {
    // Any value but zero counts as on, so the values for an unmuted channel and for a silent test
    // tone must be 0.
    const isOn = Boolean(named[name]);
    const place = getSwitchPlace(part, measures, name);
    const box = toRect(
      axis,
      place.across,
      along + place.along + (measures.unitPx - measures.switchPx) / 2,
      ...([measures.switchPx, measures.switchPx] as const),
    );
    quads.addRect(box, packColour(isOn ? colours.selected : colours.button));
    // In the light theme a button is as white as its panel.
    if (!isOn) quads.addOutline(box, packColour(colours['line-strong']), 1);
    const sign = SWITCH_SIGNS[name];
    const middle = {
      x: Math.round(box.x + (box.width - letters.measure(sign)) / 2),
      y: Math.round(box.y + (box.height - LINE_PX) / 2),
    };
    letters.write(quads, sign, { x: 0, y: 0 }, middle, packColour(isOn ? '#FFFFFF' : colours['text-quiet']));
  }
}

function writeName(
  quads: Quads,
  letters: Letters,
  axis: AudioMatrixAxis,
  name: string,
  across: number,
  along: number,
  roomPx: number,
  unitPx: number,
  colour: number,
): void {
  // A name that stands upright ends at its switch.
  const namePx = axis === AudioMatrixAxis.row ? roomPx : roomPx - NAME_GAP_PX;
  const text = shorten(letters, name, namePx);
  const middle = Math.round(along + (unitPx - LINE_PX) / 2);
  const origin = { x: 0, y: 0 };
  // Upright text is placed by its lower end, from which it is written upwards. That is why the
  // length of the room is added here.
  if (axis === AudioMatrixAxis.row) letters.write(quads, text, origin, { x: across, y: middle }, colour);
  else letters.writeUpwards(quads, text, origin, { x: middle, y: across + namePx }, colour);
}

/** The names that did not fit, by the set of letters and the room. With a new set of letters they are measured anew. */
const shortened = new WeakMap<Letters, Map<string, string>>();

/**
 * Names that fit are stored as well, so a name is measured once for each room. The room stands
 * first in the key and contains no space, so two different pairs cannot give the same key.
 */
function shorten(letters: Letters, name: string, roomPx: number): string {
  const known = shortened.get(letters) ?? new Map<string, string>();
  shortened.set(letters, known);
  const key = `${roomPx} ${name}`;
  let text = known.get(key);
  if (text === undefined) {
    text = name;
    // Drops one more character each time until the text fits. If every character is 8 pixels wide
    // and the room is 32, "Mic 1" becomes "Mic …", which is still 40, and then "Mic…", which fits.
    // At least one character stays, even where that is too wide.
    for (let length = name.length - 1; length > 0 && letters.measure(text) > roomPx; length--) {
      text = `${name.slice(0, length)}…`;
    }
    known.set(key, text);
  }
  return text;
}

/** Draws a scroll bar, which shows how much there is beside what is in view. */
function paintThumb(quads: Quads, { scene, measures, scroll, size, colours }: GridPaint, axis: AudioMatrixAxis): void {
  const { unitPx } = measures;
  const begin = startOf(axis, measures);
  const room = lengthOf(axis, size) - begin;
  const content = linesOf(scene, axis).length * unitPx;
  // Content that fits needs no bar. Leaving here also keeps the division by content - room below
  // from dividing by zero.
  if (room <= 0 || content <= room) return;
  const length = Math.max((room * room) / content, LEAST_THUMB_PX);
  // Scales the scroll by its greatest value, so the thumb ends exactly at the edge even when its
  // length was raised to the minimum. With a room of 400 and a content of 1600 the thumb is 100
  // long. A scroll of 600 puts it at 150, and the greatest scroll, 1200, at 300.
  const start = (pick(axis, scroll) / (content - room)) * (room - length);
  const other = lengthOf(axis === AudioMatrixAxis.row ? AudioMatrixAxis.col : AudioMatrixAxis.row, size);
  quads.addRect(
    toRect(axis, other - THUMB_PX, begin + start, THUMB_PX, length),
    packColour(colours['text-quiet'], 0.6),
  );
}

/** Draws the crosshair with the full names of both channels, or a frame around the switch at the cursor. */
export function paintCrosshair(quads: Quads, paint: GridPaint, cursor: GridPoint | undefined, hasFocus: boolean): void {
  const { colours, measures, scroll, size, scene } = paint;
  const { unitPx } = measures;
  const corner = measureCorner(measures);
  // Without a cursor, a list that is already empty is left untouched. When the cursor goes away,
  // the old crosshair is still removed before the return below.
  if (quads.count > 0 || cursor) quads.clear();
  const spot = cursor && toSpot(cursor, measures);
  if (!spot) return;
  const line = packColour(colours.text, 0.7);
  if (isSwitch(spot)) {
    quads.addOutline(getSwitchRect(paint, spot), line, 2);
    return;
  }
  const [x, y] = [corner.width + spot.column * unitPx - scroll.x, corner.height + spot.row * unitPx - scroll.y];
  for (const across of [y, y + unitPx]) quads.addRect({ x: 0, y: across, width: size.width, height: 1 }, line);
  for (const across of [x, x + unitPx]) quads.addRect({ x: across, y: 0, width: 1, height: size.height }, line);
  if (hasFocus) quads.addOutline({ x, y, width: unitPx + 1, height: unitPx + 1 }, packColour(colours.selected), 2);
  for (const [axis, at, along] of [
    [AudioMatrixAxis.row, spot.row, y],
    [AudioMatrixAxis.col, spot.column, x],
  ] as const) {
    const named = linesOf(scene, axis)[at];
    if (!named) continue;
    const { depthPx } = measures.headers[axis];
    // Hides the usual header text of this line, so that the full name can be read in its place. It
    // leaves out the first pixel to keep the crosshair's lines whole.
    quads.addRect(toRect(axis, 0, along + 1, depthPx, unitPx - 1), packColour(colours.floating));
    const room = depthPx - 2 * PADDING_PX;
    writeName(quads, paint.letters, axis, nameLine(named), PADDING_PX, along, room, unitPx, packColour(colours.text));
  }
}

/** Gives the full name of a line, from its card to its channel. */
export const nameLine = ({ card, group, channel }: GridLine): string =>
  [card.name, group.name, channel?.name].filter(Boolean).join(' · ');

function getSwitchRect({ scene, measures, scroll }: GridPaint, { axis, line: at, level, name }: GridSwitch): Rectangle {
  const part = measures.headers[axis].parts.find((one) => one.level === level);
  const line = linesOf(scene, axis)[at];
  // A channel has no span of its own, so it gets one of a single line below, just as in
  // paintHeader.
  const span = level === 'card' ? line?.cardSpan : level === 'group' ? line?.groupSpan : undefined;
  const scrolled = pick(axis, scroll);
  if (!part) return { x: 0, y: 0, width: 0, height: 0 };
  const start = getSpanStart(span ?? { first: at, count: 1 }, scrolled, measures, part);
  const { switchPx, unitPx } = measures;
  const place = getSwitchPlace(part, measures, name);
  const along = startOf(axis, measures) + start + place.along - scrolled + (unitPx - switchPx) / 2;
  return toRect(axis, place.across, along, switchPx, switchPx);
}

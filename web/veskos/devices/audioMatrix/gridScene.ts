// The lines and crosspoints of the audio matrix as they are drawn, and where on the display they are.
import { clamp } from '../../../common/clamp';
import type { Point, Size } from '../../../common/geometry/shapes';
import { keepIfEqual } from '../../../common/isEqual';
import { listFeeds } from '../../device/audio/crosspoints';
import type { AudioMatrix } from '../../foundation/types/interfaceAudio';
import {
  AudioMatrixAxis,
  type AudioMatrixCell,
  type ChannelCard,
  type ChannelSwitches,
  type InterfaceGroup,
} from './matrixChannels';

/** Lines that lie side by side and share a header. */
export interface Span {
  first: number;
  count: number;
}

/** A line of the grid: one channel, or a whole interface where the grid is collapsed. */
export interface GridLine {
  card: ChannelCard;
  group: InterfaceGroup;
  channel: AudioMatrixCell | undefined;
  cardSpan: Span;
  groupSpan: Span;
}

export interface GridPoint {
  row: number;
  column: number;
}

export interface GridScene {
  rows: readonly GridLine[];
  columns: readonly GridLine[];
  /** The crosspoints where sound passes. */
  points: readonly GridPoint[];
  isCollapsed: boolean;
}

interface SceneSources {
  matrix: AudioMatrix;
  rowCards: readonly ChannelCard[];
  columnCards: readonly ChannelCard[];
  isCollapsed: boolean;
}

export function buildGridScene({ matrix, rowCards, columnCards, isCollapsed }: SceneSources): GridScene {
  const [rows, columns] = [rowCards, columnCards].map((cards) => listLines(cards, isCollapsed)) as [
    GridLine[],
    GridLine[],
  ];
  const [rowPlaces, columnPlaces] = [rows, columns].map(
    (lines) => new Map(lines.flatMap((line, at) => channelsOf(line).map(({ index }) => [index, at] as const))),
  );
  const points = new Map<string, GridPoint>();
  for (const [columnIndex, rowIndex] of listFeeds(matrix).entries()) {
    const [row, column] = [rowPlaces?.get(rowIndex), columnPlaces?.get(columnIndex)];
    if (row !== undefined && column !== undefined) points.set(`${row} ${column}`, { row, column });
  }
  return { rows, columns, points: [...points.values()], isCollapsed };
}

const channelsOf = ({ channel, group }: GridLine) => (channel ? [channel] : group.channels);

function listLines(cards: readonly ChannelCard[], isCollapsed: boolean): GridLine[] {
  const lines: GridLine[] = [];
  for (const card of cards) {
    const cardSpan: Span = { first: lines.length, count: 0 };
    for (const group of card.interfaces) {
      const channels = isCollapsed ? [undefined] : group.channels;
      const groupSpan = { first: lines.length, count: channels.length };
      lines.push(...channels.map((channel) => ({ card, group, channel, cardSpan, groupSpan })));
    }
    cardSpan.count = lines.length - cardSpan.first;
  }
  return lines;
}

export type HeaderLevel = 'card' | 'group' | 'channel';
export type SwitchName = keyof ChannelSwitches;

/** One of the parts of a header, from the edge of the grid to its crosspoints. */
interface HeaderPart {
  level: HeaderLevel;
  startPx: number;
  /** The room for the name. The two switches follow it. */
  namePx: number;
  /** Whether the name and its switches lie along the lines, and so make the header less deep. */
  isFlat: boolean;
}

export interface GridHeader {
  depthPx: number;
  parts: readonly HeaderPart[];
}

export interface GridMeasures {
  unitPx: number;
  switchPx: number;
  /** The header of the rows stands at the left, and that of the columns at the top. */
  headers: Readonly<Record<AudioMatrixAxis, GridHeader>>;
}

const NAME_WIDTHS: readonly (readonly [HeaderLevel, widthPx: number])[] = [
  ['card', 48],
  ['group', 92],
  ['channel', 62],
];
const SWITCHES: readonly SwitchName[] = ['isMute', 'testAudioEnable'];
const GAP_PX = 2;
const FLAT_NAME_PX = 20;

/**
 * Gives the sizes of the grid's parts. A finger needs larger crosspoints and switches than a mouse. With those, the
 * header at the top is flat where its names have two columns, or it would leave few rows in view.
 */
export function measureGrid(isCoarse: boolean, { columns, isCollapsed }: GridScene): GridMeasures {
  const [unitPx, switchPx] = isCoarse ? [44, 40] : [24, 18];
  function measure(isFlatHeader: boolean): GridHeader {
    let depthPx = 0;
    const parts = NAME_WIDTHS.filter(([level]) => level !== 'channel' || !isCollapsed).map(([level, namePx]) => {
      const isFlat = isFlatHeader && level !== 'channel';
      const part = { level, startPx: depthPx, namePx: isFlat ? FLAT_NAME_PX : namePx, isFlat };
      depthPx += part.namePx + (isFlat ? 1 : SWITCHES.length) * (switchPx + GAP_PX) + GAP_PX;
      return part;
    });
    return { depthPx, parts };
  }
  const hasRoom = columns.every(({ groupSpan }) => groupSpan.count >= SWITCHES.length);
  return {
    unitPx,
    switchPx,
    headers: { [AudioMatrixAxis.row]: measure(false), [AudioMatrixAxis.col]: measure(isCoarse && hasRoom) },
  };
}

/** Gives the place of a switch across the lines and along them. The first one in a header part is that for muting. */
export function getSwitchPlace(
  { startPx, namePx, isFlat }: HeaderPart,
  { switchPx, unitPx }: GridMeasures,
  name: SwitchName,
): { across: number; along: number } {
  const [at, across] = [SWITCHES.indexOf(name), startPx + namePx];
  return isFlat ? { across, along: at * unitPx } : { across: across + at * (switchPx + GAP_PX), along: 0 };
}

/**
 * Gives how far the header of a span has moved on with the view, so that its name and switches stay in sight. It is
 * measured from the first line.
 */
export function getSpanStart(
  { first, count }: Span,
  scrolledPx: number,
  { unitPx }: GridMeasures,
  { isFlat }: HeaderPart,
): number {
  return clamp(scrolledPx, first * unitPx, (first + count - (isFlat ? SWITCHES.length : 1)) * unitPx);
}

export interface GridSwitch {
  axis: AudioMatrixAxis;
  /** The line of the grid at which the switch stands. */
  line: number;
  level: HeaderLevel;
  name: SwitchName;
}

/** A part of the grid that can lie under the pointer or the cursor. */
export type GridSpot = GridPoint | GridSwitch;

export const isSwitch = (spot: GridSpot): spot is GridSwitch => 'level' in spot;

const spanOf = (line: GridLine, at: number, level: HeaderLevel): Span =>
  level === 'card' ? line.cardSpan : level === 'group' ? line.groupSpan : { first: at, count: 1 };

export const linesOf = ({ rows, columns }: GridScene, axis: AudioMatrixAxis) =>
  axis === AudioMatrixAxis.row ? rows : columns;

/** Finds the channels that a switch is for, and whether it is on. */
export function findSwitched(scene: GridScene, { axis, line: at, level, name }: GridSwitch) {
  const line = linesOf(scene, axis)[at];
  if (!line) return undefined;
  const { card, group, channel } = line;
  const part = level === 'card' ? card : level === 'group' ? group : channel;
  const all = { card: card.interfaces.flatMap(({ channels }) => channels), group: group.channels, channel: [] };
  return (
    part && {
      name: part.name,
      isOn: Boolean(part[name]),
      channels: channel && part === channel ? [channel] : all[level],
    }
  );
}

/** Finds the part of the grid at a place. `scroll` says how far the crosspoints have been moved out of the view. */
export function findSpot(scene: GridScene, measures: GridMeasures, scroll: Point, point: Point): GridSpot | undefined {
  const { headers, unitPx } = measures;
  const [x, y] = [point.x - headers[AudioMatrixAxis.row].depthPx, point.y - headers[AudioMatrixAxis.col].depthPx];
  const [column, row] = [Math.floor((x + scroll.x) / unitPx), Math.floor((y + scroll.y) / unitPx)];
  if (x >= 0 && y >= 0) return scene.rows[row] && scene.columns[column] && { row, column };
  if (x < 0 && y < 0) return undefined;
  return x < 0
    ? findSwitch(scene, measures, AudioMatrixAxis.row, row, point.x, y + scroll.y, scroll.y)
    : findSwitch(scene, measures, AudioMatrixAxis.col, column, point.y, x + scroll.x, scroll.x);
}

function findSwitch(
  scene: GridScene,
  measures: GridMeasures,
  axis: AudioMatrixAxis,
  at: number,
  acrossPx: number,
  alongPx: number,
  scrolledPx: number,
): GridSwitch | undefined {
  const line = linesOf(scene, axis)[at];
  const part = measures.headers[axis].parts.findLast(({ startPx }) => startPx <= acrossPx);
  if (!line || !part) return undefined;
  const { level } = part;
  const start = getSpanStart(spanOf(line, at, level), scrolledPx, measures, part);
  const name = SWITCHES.findLast((one) => {
    const { across, along } = getSwitchPlace(part, measures, one);
    return across <= acrossPx && alongPx >= start + along && alongPx < start + along + measures.unitPx;
  });
  return name && { axis, line: at, level, name };
}

/**
 * The place of the keyboard's cursor. Numbers below zero lead on into the headers, where each stands for a switch,
 * beginning beside the crosspoints.
 */
export type GridCursor = GridPoint;

export function toSpot({ row, column }: GridCursor, { headers }: GridMeasures): GridSpot | undefined {
  const { parts } = headers[AudioMatrixAxis.row];
  if (row >= 0 && column >= 0) return { row, column };
  const outwards = -Math.min(row, column) - 1;
  const part = parts[parts.length - 1 - Math.floor(outwards / SWITCHES.length)];
  const name = SWITCHES.toReversed()[outwards % SWITCHES.length];
  if (!part || !name) return undefined;
  return column < 0
    ? { axis: AudioMatrixAxis.row, line: row, level: part.level, name }
    : { axis: AudioMatrixAxis.col, line: column, level: part.level, name };
}

/** Moves the cursor, which stays in the grid and in one of its headers. */
export function moveCursor(scene: GridScene, { headers }: GridMeasures, cursor: GridCursor, by: Point): GridCursor {
  const outermost = -headers[AudioMatrixAxis.row].parts.length * SWITCHES.length;
  const row = clamp(cursor.row + by.y, cursor.column < 0 ? 0 : outermost, scene.rows.length - 1);
  const column = clamp(cursor.column + by.x, row < 0 ? 0 : outermost, scene.columns.length - 1);
  return { row, column };
}

/** Gives the cursor's place among other lines. It stays with its channels, and goes with them. */
export function followCursor(before: GridScene, now: GridScene, cursor: GridCursor): GridCursor | undefined {
  function follow(at: number, old: readonly GridLine[], lines: readonly GridLine[]): number | undefined {
    const [held] = old[at] ? channelsOf(old[at]) : [];
    const place = lines.findIndex((line) => channelsOf(line).some(({ key }) => key === held?.key));
    return at < 0 ? at : place < 0 ? undefined : place;
  }
  const row = follow(cursor.row, before.rows, now.rows);
  const column = follow(cursor.column, before.columns, now.columns);
  return row === undefined || column === undefined ? undefined : keepIfEqual(cursor, { row, column });
}

/** Keeps the crosspoints in the view, which is what the headers leave of it. */
export function clampScroll(scene: GridScene, { headers, unitPx }: GridMeasures, { x, y }: Point, size: Size): Point {
  const { row, col } = AudioMatrixAxis;
  const limit = (count: number, length: number, axis: AudioMatrixAxis) =>
    Math.max(count * unitPx + headers[axis].depthPx - length, 0);
  return {
    x: clamp(x, 0, limit(scene.columns.length, size.width, row)),
    y: clamp(y, 0, limit(scene.rows.length, size.height, col)),
  };
}

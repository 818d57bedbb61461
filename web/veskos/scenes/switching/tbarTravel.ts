// The T-bar's move as the page shows it.
import type { ServiceReply } from '../../api/client/serviceReply';
import { isAnyAway } from '../../device/screenRules/commonState';
import { LeverDirection } from '../../foundation/enums/deskConfig';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { writeChangedFields } from '../../foundation/stores/storeFields';
import { useEditorStore } from '../../layers/layerEditorStore';
import { devicesOf, findScreens, getSelectedScreens, guidsOf } from './switchTargets';
import { Turn } from './Turn';
import { buildTakeLayers, TakePictures } from './takePictures';

export const TBAR_END = 100;

/** The way in which the handle goes to complete the next take. */
export const tbarDirectionAtom = createAtom('tbar-direction', LeverDirection.up);

/** A move of the T-bar. It keeps the screens with which it began, whatever is selected later. */
export interface Travel {
  guids: readonly string[];
  /** Screens that rest at other places. They are held as well, and have their turn after this move. */
  others?: readonly string[];
  percent: number;
  /** The place that the devices have, as far as is known. */
  sentPercent: number;
  /** The answer to the last step. */
  lastAnswer?: Promise<ServiceReply>;
  /** Whether a request is on its way, or the edits that have to be sent before the first one. */
  isWaiting: boolean;
  /** Whether this console's hand has moved it, and has not let go of it since. */
  isOwn?: boolean;
  /** Whether the last question about it has got no answer, of which the operator knows. */
  isInDoubt?: boolean;
}

let current: Travel | undefined; // @owner atEnd
let turn: Turn | undefined; // @owner atEnd
let settings = readSettings(); // @owner atEnd
/** The last move's screens and its direction, while no device has confirmed that it has reached the far end. */
let unconfirmed: { guids: readonly string[]; direction: LeverDirection } | undefined; // @owner atEnd
const pictures = new TakePictures();

export const getTravel = () => current;

/** Whether this console's own hand has the T-bar mid-way. Where a device has gone away, nobody can end the move. */
const isTBarInHand = () => Boolean(current?.isOwn && !isAnyAway(findScreens(current.guids)));

/**
 * Gives the move that the T-bar of this console has: one that its hand has made, or that rests on selected screens. Any
 * other is another console's, or waits for a device that is away, and only holds its screens.
 */
export function getTravelInHand(): Travel | undefined {
  const selected = guidsOf(getSelectedScreens());
  return isTBarInHand() || current?.guids.every((guid) => selected.includes(guid)) ? current : undefined;
}

/** The turn of the move, which holds its screens. */
export const getTravelTurn = () => turn;

/** Gives the settings of the move. They are those of its beginning: a key of the desk may set others for the next take. */
export const getTravelSettings = () => settings;

/** Reads the effect and the swap setting with which a move goes on air. */
function readSettings() {
  const { switchEffect, enableSwap } = useEditorStore.getState();
  return { switchEffect, enableSwap };
}

/**
 * Shows a move, and is called again when its percentage or the selection has changed. Without a move, the T-bar rests at
 * its end.
 */
export function showTravel(travel: Travel | undefined): void {
  const before = current;
  current = travel;
  if (travel && !travel.guids.some((guid) => before?.guids.includes(guid))) settings = readSettings();
  if (travel && unconfirmed) {
    const isOld = travel.sentPercent > 0;
    const isSame = travel.guids.some((guid) => unconfirmed?.guids.includes(guid));
    // The devices are still mid-way, so the handle has not changed ends after all.
    if (isOld && isSame) tbarDirectionAtom.set(unconfirmed.direction);
    if (!isOld || isSame) confirmTurn();
  }
  if (before !== travel) {
    pictures.clear();
    turn?.finish(true);
    turn = travel && new Turn(ScreenLoadingType.tbar).hold([...travel.guids, ...(travel.others ?? [])]);
  }
  // A move that was let go comes back only with the choice of its screens, and not with its device.
  if (current && !getTravelInHand()) current.isOwn = false;
  afterBatch(publishTravel);
}

/** Writes the place of the T-bar for the views, and draws it. The request of a step leaves before that. */
function publishTravel(): void {
  const inHand = getTravelInHand();
  writeChangedFields(useEditorStore, {
    isTBarStart: inHand !== undefined,
    tbarPercent: inHand?.percent ?? 0,
  });
  drawTravel(pictures);
}

/** Draws the move again, because the layers of preview and programme may change while the T-bar rests mid-way. */
export const redrawTravel = () => drawTravel(pictures);

export function drawTravel(into: TakePictures): void {
  if (!current) return;
  const timing = { kind: 'manual', progress: current.percent / TBAR_END } as const;
  for (const screen of findScreens(current.guids)) {
    into.show(screen.guid, { ...buildTakeLayers(screen.guid, devicesOf([screen])), timing });
  }
}

export function turnTBarRound(guids: readonly string[]): void {
  const direction = tbarDirectionAtom.get();
  unconfirmed = { guids, direction };
  tbarDirectionAtom.set(direction === LeverDirection.up ? LeverDirection.down : LeverDirection.up);
}

export function confirmTurn(): void {
  unconfirmed = undefined;
}

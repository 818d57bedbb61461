import { flushTrailingCalls } from '../../../kit/controls/useTrailingCall';
import type { GestureRecord } from '../../../kit/form/setting';
import { toast } from '../../../kit/toast/toast';
import { ownedBy } from '../../api/stores/owners';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { lasting } from '../../api/stores/terms';
import { holdRereadsUntil } from '../../device/reread/drawnAhead';
import { isUnseen } from '../../device/reread/missedReports';
import { askDevices, tellWait } from '../../device/settings/deviceRules';
import { trackBusiness } from '../../foundation/logging/businessTracker';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { within } from '../../foundation/utils/within';
import { renewRefs } from './layerRefs';

/** The longest time for which a press waits. What went on air later would be a surprise. */
export const LONGEST_WAIT_MS = 5000;

/** The longest time for which a take or a key waits for edits. */
export const SETTLE_WAIT_MS = 2000;

/** The longest time for which a switch or load waits for edits. */
const LONGEST_WAY_MS = 1000;

/** After this time without an answer, the operator is told which device is waited for. */
const OVERDUE_MS = 2000;

/** A gesture on a setting of layers, or of what they show, as far as a take has to know it. */
export type LayerGesture = Pick<GestureRecord<never, never>, 'end' | 'settled'> & {
  /** Whether this is a key of the desk that waits for a layer. The keys before it, which make that, wait for no such. */
  isWaitingKey?: boolean;
  /** Whether it leaves something in the picture that must not go on air, such as a cursor. A switch waits for its end. */
  isInPicture?: boolean;
};

/** The screens whose layers something is about. Where that is not said, it is about all of its devices. */
type Screens = readonly string[] | undefined;

const meet = (some: Screens, others: Screens) => !some || !others || some.some((guid) => others.includes(guid));

/** The gestures that are not over, or whose last value is not answered yet, with the places of their layers. */
const gestures = ownedBy('project', new Map<LayerGesture, { snList: readonly string[]; screens: Screens }>());

/** The layer edits of one device that are not over, in their order. The first is under way. */
type EditQueue = { screens: Screens; result: Promise<unknown> }[];

const queues = ownedBy('device', new Map<string, EditQueue>());

/** What the edits of a desk key say to the operator, whose eyes are on the stage and not on the page. */
export interface KeyPress {
  /** Adds to a reason for a failure which key has failed, and on what. */
  describe(reason: string): string;
  tellDropped(): void;
}

/** The key that begins its edits now, and the gestures that were open at its press. Its own changes are gestures, too. */
let beginning: { press: KeyPress; open: readonly LayerGesture[] } | undefined; // @owner request

/** The keys whose edits are being carried out, by device. */
const keysUnderWay = ownedBy('device', new Map<string, KeyPress>());

/** Begins what a key of the desk does. The edits that it puts into the queues at once belong to the key. */
export function beginAsKey(press: KeyPress, begin: () => unknown): void {
  beginning = { press, open: listGestures() };
  try {
    void begin();
  } finally {
    beginning = undefined;
  }
}

export const findKeyUnderWay = (sn: string) => keysUnderWay.get(sn);

/** The serial numbers of the devices that have owed the answer to an edit for longer than usual. */
export const overdueDevicesAtom = ownedBy('device', createAtom<readonly string[]>('overdue-edits', []));

function getQueue(sn: string): EditQueue {
  const queue = queues.get(sn) ?? [];
  queues.set(sn, queue);
  return queue;
}

/** Waits for the edits that a device has yet to answer. Gives nothing when there are none. */
export const untilEditsAnswered = (sn: string): Promise<unknown> | undefined => getQueue(sn).at(-1)?.result;

export const hasUnfinishedEdits = (sn: string) => getQueue(sn).length > 0 || listGestures([sn]).length > 0;

/**
 * Puts an edit into the edit queues of its devices. The edits of one device run one at a time, in the order in which
 * the operator made them, so that each builds on the result of the one before. A silent device thus holds up only its
 * own edits. An edit that names no devices waits for all of them. False when the edit fails.
 */
export function enqueueLayerEdit(
  edit: () => Promise<boolean>,
  snList: Iterable<string> = queues.keys(),
  screens?: Screens,
) {
  const devices = [...new Set(snList)];
  const own = devices.map(getQueue);
  const isSameProject = lasting();
  const run = beginning ? toKeyEdit(beginning, edit, devices) : edit;
  const result = Promise.all(own.map((queue) => queue.at(-1)?.result))
    .then(async () => {
      await readUnseenLayers(devices, isSameProject);
      if (!isSameProject()) return false;
      const endTracking = trackBusiness('layer edit');
      return run().finally(endTracking);
    })
    .catch((error) => {
      logger.error('[LayerManage] an edit broke off', error);
      return false;
    })
    .then((isDone) => {
      for (const queue of own) queue.splice(queue.indexOf(queued), 1);
      return isDone;
    });
  const queued = { screens, result };
  for (const queue of own) queue.push(queued);
  holdRereadsUntil(devices, result, Infinity);
  return result;
}

/**
 * Reads the layers of devices whose reports were missed, before an edit is sent there: its ids may name other layers by
 * now. What was meant for a device that does not answer is given up.
 */
async function readUnseenLayers(snList: readonly string[], isSameProject: () => boolean): Promise<void> {
  if (serviceConnectionAtom.get().state === 'lost') return;
  const unseen = snList.filter((sn) => isUnseen(sn, DeviceStoreKey.layerList)).map((sn) => ({ sn }));
  if ((await askDevices(unseen, [DeviceStoreKey.layerList])) !== false || !isSameProject()) return;
  const silent = unseen.filter(({ sn }) => isUnseen(sn, DeviceStoreKey.layerList));
  for (const { sn } of silent) renewRefs(sn);
  if (silent.length > 0) tellWait(silent, true);
}

/**
 * Makes the edit of a desk key, which waits until the gestures that were open at its press are answered. A key whose
 * turn does not come in time is dropped: by then it could hit something else.
 */
function toKeyEdit(
  { press, open }: NonNullable<typeof beginning>,
  edit: () => Promise<boolean>,
  snList: readonly string[],
): () => Promise<boolean> {
  const ahead = listGestures(snList).filter((gesture) => !gesture.isWaitingKey && open.includes(gesture));
  let isDropped = false;
  const timer = setTimeout(() => {
    isDropped = true;
    press.tellDropped();
  }, SETTLE_WAIT_MS);
  return async () => {
    await within(SETTLE_WAIT_MS, Promise.all(ahead.map(({ settled }) => settled)));
    clearTimeout(timer);
    if (isDropped) return false;
    for (const sn of snList) keysUnderWay.set(sn, press);
    return edit().finally(() => {
      for (const sn of snList) keysUnderWay.delete(sn);
    });
  };
}

/** Waits for the answer to an edit that may take long, and notes the device as overdue meanwhile. */
export async function awaitAnswer<Reply>(sn: string, reply: Promise<Reply>): Promise<Reply> {
  const timer = setTimeout(() => overdueDevicesAtom.set([...overdueDevicesAtom.get(), sn]), OVERDUE_MS);
  try {
    return await reply;
  } finally {
    clearTimeout(timer);
    const others = overdueDevicesAtom.get().filter((other) => other !== sn);
    if (others.length < overdueDevicesAtom.get().length) overdueDevicesAtom.set(others);
  }
}

/** Lets a take, a load or a save end this gesture and wait for its last value, which may be refused. */
export function noteLayerGesture(gesture: LayerGesture, snList: readonly string[], screens?: Screens): void {
  gestures.set(gesture, { snList, screens });
  void gesture.settled.then(() => gestures.delete(gesture));
}

/**
 * Ends the gestures on settings of these devices' layers where they are now, though the operator's hand may still be on
 * a control. Without devices it ends all.
 */
export function endLayerGestures(snList?: readonly string[], screens?: Screens): void {
  // A control may hold its newest value back for a moment.
  flushTrailingCalls();
  for (const { end } of listGestures(snList, screens)) void end();
}

const listGestures = (snList?: readonly string[], screens?: Screens) =>
  [...gestures].flatMap(([gesture, about]) =>
    (!snList || about.snList.some((sn) => snList.includes(sn))) && meet(about.screens, screens) ? gesture : [],
  );

/** Waits until all gestures on settings of a device's layers are over and answered. It ends none of them. */
export async function untilGesturesSettled(sn: string): Promise<void> {
  const listOpen = () => listGestures([sn]).map(({ settled }) => settled);
  for (let open = listOpen(); open.length > 0; open = listOpen()) await Promise.all(open);
}

/**
 * Waits until all edits of these devices are answered, or those of these screens alone, and gives whether each was done.
 * Gives nothing when that takes too long.
 */
async function awaitEdits(snList: readonly string[] | undefined, screens: Screens, limitMs: number) {
  endLayerGestures(snList, screens);
  const open = listGestures(snList, screens).map(({ settled }) => settled);
  // The list of devices is made only now, when every device with an edit has its queue.
  const listEdits = () => [...(snList ?? queues.keys())].flatMap((sn) => listQueued(sn, screens));

  // The end of a gesture may put further edits into the queues. Those of a drag that goes on are not waited for.
  async function untilDone(): Promise<unknown[]> {
    const edits = listEdits();
    const outcomes: unknown[] = await Promise.all(open);
    if (open.length > 0) edits.push(...listEdits());
    return [...outcomes, ...(await Promise.all(edits.map(({ result }) => result)))];
  }
  return open.length + listEdits().length === 0 ? [] : within(limitMs, untilDone());
}

/** Waits for the edits that are to be saved. False when one was refused, or is still unanswered: the look would be an old one. */
export const layerEditsSettled = async (
  snList?: readonly string[],
  screens?: Screens,
  limitMs = SETTLE_WAIT_MS,
): Promise<boolean> => (await awaitEdits(snList, screens, limitMs))?.every(Boolean) ?? false;

const listQueued = (sn: string, screens: Screens) => getQueue(sn).filter((edit) => meet(edit.screens, screens));

/**
 * Lets the operator's last changes of these screens reach their devices before a switch or load. What has not left by then
 * is dropped, of which the operator hears: after the switch it would meet another look. Gives nothing when there are none.
 */
export function sendEditsFirst(snList: readonly string[], screens: readonly string[]): Promise<void> | undefined {
  const inPicture = listGestures(snList, screens).flatMap(({ isInPicture, settled }) => (isInPicture ? settled : []));
  endLayerGestures(snList, screens);
  return listLate(snList, screens).length > 0 ? sendEdits(snList, screens, inPicture) : undefined;
}

const listLate = (snList: readonly string[], screens: Screens) =>
  snList.filter((sn) => listQueued(sn, screens).length + listGestures([sn], screens).length > 0);

async function sendEdits(
  snList: readonly string[],
  screens: readonly string[],
  inPicture: readonly Promise<unknown>[],
): Promise<void> {
  if (await awaitEdits(snList, screens, LONGEST_WAY_MS)) return;
  await Promise.all(inPicture);
  const late = listLate(snList, screens);
  if (late.length === 0) return;
  for (const sn of late) renewRefs(sn, 'given up', screens);
  const name = late.map((sn) => readDeviceBaseInfo(sn)?.deviceName ?? sn).join(', ');
  toast.warning(formatMessage({ id: 'switching-edits-dropped' }, { name }));
}

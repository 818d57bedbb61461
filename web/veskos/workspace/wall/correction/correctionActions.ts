// The actions that correct a wall. Adjustments show on the wall at once, but a cabinet forgets them at power-off until
// they are solidified.

import { create } from 'zustand';
import { createQueue } from '../../../../common/createQueue';
import { getBoundingRect } from '../../../../common/geometry/rectangles';
import type { Point } from '../../../../common/geometry/shapes';
import { createSetting } from '../../../../kit/form/createSetting';
import type { Repetition } from '../../../../kit/form/setting';
import { toast } from '../../../../kit/toast/toast';
import { changeInTurn } from '../../../api/changes/changeOrTell';
import { repeatChange } from '../../../api/changes/repeatChange';
import { findRefuser } from '../../../api/changes/tellRefusal';
import { type ChangeReply, cancelledReply, type Failure, unansweredReply } from '../../../api/client/serviceReply';
import type { Body } from '../../../api/contract/index';
import {
  getCorrectionScreenSwitch,
  postCorrectionCabinetCoefficient,
  putCabinetCorrectionAvgcoefficient,
  putCorrectionScreen,
  putCorrectionScreenSwitch,
  putCorrectionSeam,
  putCorrectionSolidify,
  requestCabinetCoefficientOp,
  sendCorrectionDisplayMode,
} from '../../../api/endpoints/correction';
import { getCorrectionFlashAreas } from '../../../api/stores/correctionFlashAreas';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { lasting, lastingOn } from '../../../api/stores/terms';
import { isAway } from '../../../device/settings/deviceRules';
import { CorrectionCoefficientType, CorrectionOpType, DisplayModeKind } from '../../../foundation/enums/cabinets';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { OnOff } from '../../../foundation/enums/screen';
import { formatMessage } from '../../../foundation/messages/lookup';
import { keepOverReload } from '../../../foundation/storage/keepOverReload';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { ScreenColor } from '../../../foundation/types/screenOutput';
import { untilCabinetsAreDone } from '../../../screens/led/untilCabinetsAreDone';
import { isWallLocked } from '../../../screens/led/wallObstacle';
import { readScreen } from '../../../screens/stores/screenStore';
import { toCabinetKey, type WallScene } from '../diagram/wallScene';
import { ALL_SIDES, type CorrectionTarget } from './correctionTargets';
import { coefficientsOf, forgetCoefficients, noteCoefficients, readCoefficients } from './readCoefficients';
import { buildSeamChanges, buildSeamRequest, type SeamChange } from './seamChanges';

export enum AdjustPrecision {
  Fine = 0,
  Coarse = 1,
}

export enum StepDirection {
  up = 0,
  down = 1,
}

type Cabinet = CorrectionTarget['cabinet'];
type Effect = 'light' | 'seams' | 'fullGray' | 'lowGray';

type RefusalOfDevice = Failure & { sn: string };
/** Why cabinets did not take a change. Their device is named unless another one would then pass for having taken it. */
export type Refusal = Failure & Partial<RefusalOfDevice>;

const joinRefusals = (refusals: readonly RefusalOfDevice[]): Refusal | undefined =>
  refusals[0] && { ...refusals[0], sn: findRefuser(refusals.map(({ sn }) => sn)) };

interface CorrectionState {
  /** The seam changes that no device has taken yet. */
  pendingSeams: readonly SeamChange[];
  /** The cabinets that were changed since they were last solidified, by screen. */
  touched: Readonly<Record<string, Readonly<Record<Effect, readonly Cabinet[]>>>>;
}

const STEPS = { [AdjustPrecision.Fine]: 0.01, [AdjustPrecision.Coarse]: 0.05 };
const MAX_COEFFICIENT = 2;
const COLOURS = 3;
const UNTOUCHED: Record<Effect, readonly Cabinet[]> = { light: [], seams: [], fullGray: [], lowGray: [] };

const { LightCoefficient, FullGrayCoefficient, LowGrayCoefficient, seamsCoefficient } = CorrectionCoefficientType;

const EFFECTS: Partial<Record<CorrectionCoefficientType, Effect>> = {
  [LightCoefficient]: 'light',
  [FullGrayCoefficient]: 'fullGray',
  [LowGrayCoefficient]: 'lowGray',
  [seamsCoefficient]: 'seams',
};

/** What the operator is told once coefficients from a file are in the cabinets. */
export const UPLOADED = ['led-coefficient-upload-success-tips', 'led-coefficient-upload-tip2'] as const;

export const useCorrection = create<CorrectionState>(() => ({ pendingSeams: [], touched: {} })); // @owner page

export const getTouched = ({ touched }: CorrectionState, guid: string) => touched[guid] ?? UNTOUCHED;

const setTouched = (guid: string, effect: Effect, cabinets: readonly Cabinet[]) =>
  useCorrection.setState((state) => ({
    touched: { ...state.touched, [guid]: { ...getTouched(state, guid), [effect]: cabinets } },
  }));

function noteTouched(guid: string, effect: Effect, cabinets: readonly Cabinet[]): void {
  const before = getTouched(useCorrection.getState(), guid)[effect];
  setTouched(guid, effect, [...new Map([...before, ...cabinets].map((one) => [one.key, one])).values()]);
}

/**
 * Forgets the changes of cabinets that were taken off the wall. A device refuses to change or save one that it no longer
 * has there, and all others with it.
 */
export function forgetTakenOff(
  guid: string,
  { canvases, cabinets }: { canvases: readonly { sn: string }[]; cabinets: readonly { key: string }[] },
): void {
  const keys = new Set(cabinets.map(({ key }) => key));
  // Nothing is known of the cabinets of a device that has left.
  const isThere = ({ sn, key }: Pick<Cabinet, 'sn' | 'key'>) =>
    keys.has(key) || !canvases.some((canvas) => canvas.sn === sn);
  for (const [effect, before] of Object.entries(getTouched(useCorrection.getState(), guid))) {
    const left = before.filter(isThere);
    if (left.length < before.length) setTouched(guid, effect as Effect, left);
  }
  const { pendingSeams } = useCorrection.getState();
  const sendable = pendingSeams.filter(
    ({ screenId, sn = '', cabinetId }) => screenId !== guid || isThere({ sn, key: toCabinetKey(sn, cabinetId) }),
  );
  if (sendable.length < pendingSeams.length) keepPending(sendable);
}

/**
 * Notes coefficients that cabinets have got in another way than by steps, such as from a file, and would lose at
 * power-off.
 */
export function noteUnsaved(guid: string, type: CorrectionCoefficientType, cabinets: readonly Cabinet[]): void {
  const effect = EFFECTS[type];
  if (effect) noteTouched(guid, effect, cabinets);
}

/** Whether cabinets of this screen would lose coefficients of this type at power-off. */
export function hasUnsaved(state: CorrectionState, guid: string, type: CorrectionCoefficientType): boolean {
  const effect = EFFECTS[type];
  return effect !== undefined && getTouched(state, guid)[effect].length > 0;
}

const keepField = <Field extends keyof CorrectionState>(
  key: string,
  field: Field,
  join: (stored: CorrectionState[Field], now: CorrectionState[Field]) => CorrectionState[Field],
) =>
  keepOverReload<CorrectionState[Field]>(
    key,
    {
      get: () => useCorrection.getState()[field],
      set: (value) => useCorrection.setState({ [field]: value }),
      subscribe: (onChange) => useCorrection.subscribe((now, old) => void (now[field] !== old[field] && onChange())),
    },
    join,
  );

const restorers = [
  keepField('seam-pending-adjustments', 'pendingSeams', (stored, now) => (now.length > 0 ? now : stored)),
  keepField('unsaved-corrections', 'touched', (stored, now) => ({ ...stored, ...now })),
];

/** Brings back what was still to be sent or saved when the page was closed. */
export const restoreCorrection = () => Promise.all(restorers.map((restore) => restore()));

/** Forgets all changes of a device's cabinets, also those that were kept when the page was closed. */
export async function forgetCorrections(sn: string): Promise<void> {
  await restoreCorrection();
  const { touched, pendingSeams } = useCorrection.getState();
  const guids = new Set([...Object.keys(touched), ...pendingSeams.map(({ screenId }) => screenId)]);
  for (const guid of guids) forgetTakenOff(guid, { canvases: [{ sn }], cabinets: [] });
}

const keepPending = (pendingSeams: readonly SeamChange[]) => useCorrection.setState({ pendingSeams });

export const discardPendingSeams = (guid: string) => {
  keepPending(useCorrection.getState().pendingSeams.filter(({ screenId }) => screenId !== guid));
  forgetCoefficients();
};

/** Does the steps one after the other, so that each starts from what the one before has left. */
const inTurn = createQueue(lasting, cancelledReply());

function toStep(value: number, precision: AdjustPrecision, direction: StepDirection): number {
  const by = direction === StepDirection.up ? STEPS[precision] : -STEPS[precision];
  return Math.min(Math.max(Math.round((value + by) * 100) / 100, 0), MAX_COEFFICIENT);
}

/** Says why a wall keeps its coefficients now. Another console may lock it while files or cabinets are read here. */
export function findLock(guid: string): string | undefined {
  const wall = readScreen(guid);
  return wall && isWallLocked(wall) ? formatMessage({ id: 'wall-locked' }) : undefined;
}

/** Reads what a step starts from. Gives the reason when there can be no step. */
const prepareStep = async (guid: string, targets: readonly CorrectionTarget[]) =>
  (await readCoefficients(targets.map(({ cabinet }) => cabinet))) ?? findLock(guid);

/**
 * Changes the picked edges. Of a picked cabinet or module, all four edges are changed. Changes of other edges that are
 * left over, perhaps from days ago, wait until the operator applies them.
 */
export const adjustSeams = (
  guid: string,
  { cabinets }: Pick<WallScene, 'cabinets'>,
  targets: readonly CorrectionTarget[],
  precision: AdjustPrecision,
  direction: StepDirection,
) =>
  inTurn(async (isOpen): Promise<Failure | string | undefined> => {
    const obstacle = await prepareStep(guid, targets);
    if (obstacle) return obstacle;
    const changes = targets.flatMap(({ cabinet, moduleID, side }) =>
      (side === undefined ? ALL_SIDES : [side]).map((edge): SeamChange => {
        const name = moduleID === undefined ? `${edge}` : `${moduleID}-${edge}`;
        const { seams } = coefficientsOf(cabinet);
        const value = toStep(seams[name] ?? 1, precision, direction);
        noteCoefficients(cabinet, { seams: { ...seams, [name]: value } });
        const { sn, cabinetID: cabinetId } = cabinet;
        return { screenId: guid, sn, cabinetId, moduleId: moduleID, side: edge, value };
      }),
    );
    keepPending(buildSeamChanges(changes, useCorrection.getState().pendingSeams));
    return sendSeams(guid, cabinets, changes, isOpen);
  });

/** Sends the seam changes that are left over. They stay in the list until the device has taken them. */
export const applyPendingSeamAdjustments = (guid: string, { cabinets }: Pick<WallScene, 'cabinets'>) =>
  inTurn((isOpen) => sendSeams(guid, cabinets, useCorrection.getState().pendingSeams, isOpen));

async function sendSeams(
  guid: string,
  cabinets: WallScene['cabinets'],
  changes: readonly SeamChange[],
  isOpen: () => boolean,
): Promise<Failure | undefined> {
  const body = buildSeamRequest(guid, buildSeamChanges(changes, []));
  if (body.seams.length === 0) return undefined;
  // The request carries the values themselves, so it does no harm twice.
  const failure = await repeatChange(() => putCorrectionSeam(body), { isOpen });
  if (failure && !failure.isInDoubt) return failure;
  const isChanged = (one: WallScene['cabinets'][number]): one is Cabinet =>
    body.seams.some(({ sn = one.sn, cabinetId }) => sn === one.sn && cabinetId === one.cabinetID);
  // Without an answer the cabinets may have the steps all the same, and would lose them at power-off.
  noteTouched(guid, 'seams', cabinets.filter(isChanged));
  if (failure) return failure;
  keepPending(
    useCorrection.getState().pendingSeams.filter((change) => change.screenId !== guid || !changes.includes(change)),
  );
  return undefined;
}

/**
 * Changes the brightness of the picked cabinets or modules, in all of them or in none. Those of a device that get the
 * same value share a request.
 */
export const adjustBrightness = (
  guid: string,
  { canvases }: Pick<WallScene, 'canvases'>,
  targets: readonly CorrectionTarget[],
  precision: AdjustPrecision,
  direction: StepDirection,
) =>
  inTurn(async (isOpen): Promise<Refusal | string | undefined> => {
    const obstacle = await prepareStep(guid, targets);
    if (obstacle) return obstacle;
    const corner = getBoundingRect([...canvases]);
    const before = new Map(targets.map((target) => [target, readBrightness(target)]));
    const wanted = targets.map((target) => ({
      target,
      values: readAverage(target).map((value) => toStep(value, precision, direction)),
    }));
    const { changed, failure } = await sendBrightness(guid, corner, wanted, isOpen);
    if (!failure) {
      for (const { target, values } of wanted) noteAverage(target, values);
      noteTouched(
        guid,
        'light',
        targets.map(({ cabinet }) => cabinet),
      );
      return undefined;
    }
    if (!isOpen()) return failure;
    // Brighter in some parts alone, the wall would keep an edge through all later steps.
    const { failed } = await sendBrightness(
      guid,
      corner,
      changed.flatMap((target) => before.get(target) ?? []),
      isOpen,
    );
    // Nobody knows what the cabinets have now, so the next step reads it.
    forgetCoefficients();
    // What was put back is as it was, so nothing is in doubt any more, whether that was answered or not.
    if (failed.length === 0) return { ...failure, isInDoubt: undefined, isUnanswered: undefined };
    // Saved, an edge would outlast the next start of the cabinets.
    const uneven = new Set(failed.map(({ cabinet }) => cabinet.key));
    const { light } = getTouched(useCorrection.getState(), guid);
    setTouched(
      guid,
      'light',
      light.filter(({ key }) => !uneven.has(key)),
    );
    return formatMessage({ id: 'wall-correction-uneven' });
  });

/** A picked place with the brightness that it is to have, for each colour. */
interface Brightness {
  target: CorrectionTarget;
  values: number[];
}

/** Sends brightness, and gives the places that failed, and those that have changed or may have. */
async function sendBrightness(guid: string, corner: Point, wanted: readonly Brightness[], isOpen: () => boolean) {
  const alike = new Map<string, { sn: string; values: number[]; members: CorrectionTarget[] }>();
  const isModule = ({ target }: Brightness) => Number(target.moduleID !== undefined);
  // A cabinet's value writes over those of its modules, so these come last.
  for (const { target, values } of wanted.toSorted((a, b) => isModule(a) - isModule(b))) {
    // The devices of a screen may use the same ids, so none shares a request with another.
    const { sn } = target.cabinet;
    const name = [sn, target.moduleID === undefined, ...values].join();
    const group = alike.get(name) ?? { sn, values, members: [] };
    group.members.push(target);
    alike.set(name, group);
  }
  const changed: CorrectionTarget[] = [];
  const failed: CorrectionTarget[] = [];
  const refusals: RefusalOfDevice[] = [];
  const send = async ({ sn, values, members }: { sn: string; values: number[]; members: CorrectionTarget[] }) => {
    const cabinets = members.map(({ cabinet }) => cabinet);
    const { x, y, width, height } = getBoundingRect(cabinets);
    const moduleIds = members.flatMap(({ moduleID }) => moduleID ?? []);
    const body = {
      screenId: guid,
      x: x - corner.x,
      y: y - corner.y,
      w: width,
      h: height,
      values,
      // The area between the picked cabinets may hold some of another device.
      ...nameDevice(guid, sn),
      ...(moduleIds.length > 0 ? { moduleIds } : { cabinetIds: cabinets.map(({ cabinetID }) => cabinetID) }),
    };
    const refusal = await repeatChange(() => putCabinetCorrectionAvgcoefficient(body), { isOpen });
    if (refusal) {
      refusals.push({ ...refusal, sn });
      failed.push(...members);
    }
    if (!refusal || refusal.isInDoubt) changed.push(...members);
  };
  // Each device in its order, and all devices at once: until the last one is done, the wall has an edge.
  await Promise.all(
    [...new Set(wanted.map(({ target }) => target.cabinet.sn))].map(async (sn) => {
      for (const request of alike.values()) if (request.sn === sn) await send(request);
    }),
  );
  return { changed, failed, failure: joinRefusals(refusals) };
}

function readAverage({ cabinet, moduleID }: CorrectionTarget): number[] {
  const { average, modules } = coefficientsOf(cabinet);
  const known = (moduleID === undefined ? undefined : modules[moduleID]) ?? average;
  return Array.from({ length: COLOURS }, (_, at) => known[at] ?? 1);
}

/** Gives all that a step at this place writes over. A cabinet's step does so with what its modules have of their own. */
function readBrightness(target: CorrectionTarget): Brightness[] {
  const { modules } = coefficientsOf(target.cabinet);
  const within = target.moduleID === undefined ? Object.keys(modules).map(Number) : [];
  return [target, ...within.map((moduleID) => ({ ...target, moduleID }))].map((one) => ({
    target: one,
    values: readAverage(one),
  }));
}

function noteAverage({ cabinet, moduleID }: CorrectionTarget, values: number[]): void {
  if (moduleID === undefined) noteCoefficients(cabinet, { average: values, modules: {} });
  else noteCoefficients(cabinet, { modules: { ...coefficientsOf(cabinet).modules, [moduleID]: values } });
}

/** Says whose cabinets a request means. On a wall of one device there are no others. */
const nameDevice = (guid: string, sn: string): { sn?: string } =>
  useLedScreenStore.getState().ledScreenList.filter((share) => share.guid === guid).length > 1 ? { sn } : {};

/** Names cabinets of one device in a request. */
interface CabinetsOfDevice {
  cabinetIds: number[];
  sn?: string;
}

/**
 * Sends a request for each device with its cabinets. Gives the cabinets of the devices that have taken it (`taken`), of
 * those that have or may have (`changed`), and the first refusal. On a wall of several devices each request names its
 * own, because another one may use the same ids. What these requests do is the same once or twice.
 */
async function sendByDevice(
  guid: string,
  cabinets: readonly Cabinet[],
  send: (named: CabinetsOfDevice, own: readonly Cabinet[]) => Promise<ChangeReply>,
): Promise<{ taken: Cabinet[]; changed: Cabinet[]; failure?: Refusal }> {
  const isOpen = lastingOn(cabinets.map(({ sn }) => sn));
  // All at once, so that a silent device does not hold up the others.
  const answers = await Promise.all(
    [...new Set(cabinets.map(({ sn }) => sn))].map(async (sn) => {
      const own = cabinets.filter((cabinet) => cabinet.sn === sn);
      const cabinetIds = own.map(({ cabinetID }) => cabinetID);
      const refusal = await repeatChange(() => send({ cabinetIds, ...nameDevice(guid, sn) }, own), { isOpen });
      return { own, refusal: refusal && { ...refusal, sn } };
    }),
  );
  const taken = answers.flatMap(({ own, refusal }) => (refusal ? [] : own));
  const changed = answers.flatMap(({ own, refusal }) => (!refusal || refusal.isInDoubt ? own : []));
  return { taken, changed, failure: joinRefusals(answers.flatMap(({ refusal }) => refusal ?? [])) };
}

/** Takes the correction of this kind away from the cabinets, that of the steps before it included. */
export const resetCabinetCoefficients = (
  guid: string,
  coefficientType: CorrectionCoefficientType,
  cabinets: readonly Cabinet[],
) =>
  inTurn(async (): Promise<Refusal | string | undefined> => {
    const lock = findLock(guid);
    if (lock) return lock;
    const { changed, failure } = await sendByDevice(guid, cabinets, (named) =>
      requestCabinetCoefficientOp({ screenId: guid, ...named, coefficientType, opType: CorrectionOpType.reset }),
    );
    forgetCoefficients();
    if (changed.length === 0) return failure;
    if (coefficientType === seamsCoefficient) dropPendingSeams(guid, changed);
    const unknown = await untilAllAreDone(changed);
    forgetCoefficients();
    noteUnsaved(guid, coefficientType, changed);
    return failure ?? unknown;
  });

/** Drops the seam changes that were still to be sent for these cabinets. The next step would bring them back. */
function dropPendingSeams(guid: string, cabinets: readonly Cabinet[]): void {
  const isDropped = ({ screenId, sn, cabinetId }: SeamChange) =>
    screenId === guid && cabinets.some((one) => one.cabinetID === cabinetId && one.sn === (sn ?? one.sn));
  keepPending(useCorrection.getState().pendingSeams.filter((change) => !isDropped(change)));
}

/**
 * Waits until the cabinets of all devices are done. Nobody knows the outcome on a device that has left meanwhile, so
 * that is never told as a success.
 */
async function untilAllAreDone(cabinets: readonly Cabinet[]): Promise<Failure | undefined> {
  const isOpen = lasting();
  const areKnown = await Promise.all([...new Set(cabinets.map(({ sn }) => sn))].map(untilCabinetsAreDone));
  // With the project closed, the outcome concerns nobody any more.
  if (!isOpen()) return cancelledReply();
  return areKnown.every(Boolean) ? undefined : unansweredReply();
}

/** Has the cabinets keep these coefficients over a power cut, in all areas of their memory that hold them. */
export async function solidify(
  guid: string,
  coefficientTypes: CorrectionCoefficientType[],
  cabinets: readonly Cabinet[],
  moduleIds: readonly number[] = [],
): Promise<Refusal | undefined> {
  const before = getTouched(useCorrection.getState(), guid);
  const modules = moduleIds.map((moduleID) => ({ moduleID }));
  const { taken, failure } = await sendByDevice(guid, cabinets, (named, own) => {
    const records = own.flatMap(({ record }) => record ?? []);
    const flashAreas = getCorrectionFlashAreas(records, coefficientTypes, modules);
    return putCorrectionSolidify({ screenId: guid, ...named, coefficientTypes, flashAreas });
  });
  const unknown = await untilAllAreDone(taken);
  if (unknown) return failure ?? unknown;
  const saved = new Set(taken.map(({ key }) => key));
  for (const effect of coefficientTypes.flatMap((type) => EFFECTS[type] ?? [])) {
    const now = getTouched(useCorrection.getState(), guid)[effect];
    const left = now.filter(({ key }) => !saved.has(key));
    // The adjustments that were made meanwhile are still to be saved.
    if (now === before[effect] && left.length < now.length) setTouched(guid, effect, left);
  }
  return failure;
}

const solidifyTouched = (guid: string, effect: Effect, type: CorrectionCoefficientType) =>
  solidify(guid, [type], getTouched(useCorrection.getState(), guid)[effect]);

export const saveBrightnessCoefficients = (guid: string) => solidifyTouched(guid, 'light', LightCoefficient);
export const saveSeamCoefficients = (guid: string) => solidifyTouched(guid, 'seams', seamsCoefficient);

export const readCorrectionSwitch = (guid: string) => getCorrectionScreenSwitch({ screenId: guid });

/** Switches a correction on or off. `switchMode` says which coefficients are meant. */
export const setCorrectionSwitch = (isOn: boolean, switchMode: CorrectionCoefficientType, guid: string | undefined) =>
  changeInTurn('', () =>
    putCorrectionScreenSwitch({ enable: isOn ? OnOff.on : OnOff.off, switchMode, screenId: guid ?? '' }),
  );

/** Has the service read coefficients from a file and put them into the cabinets, and then shows them on the screen. */
export async function uploadCoefficients(
  guid: string,
  file: Pick<Body<'POST vexhub/correction/cabinet/coefficient'>, 'coefficientType' | 'path'>,
  cabinets: readonly Cabinet[],
): Promise<Refusal | undefined> {
  const isOpen = lastingOn(cabinets.map(({ sn }) => sn));
  const { changed, failure } = await sendByDevice(guid, cabinets, (named) =>
    postCorrectionCabinetCoefficient({ screenId: guid, ...named, ...file }),
  );
  noteUnsaved(guid, file.coefficientType, changed);
  const unknown = await untilAllAreDone(changed);
  forgetCoefficients();
  if (failure ?? unknown) return failure ?? unknown;
  return (await repeatChange(() => putCorrectionScreen({ screenId: guid }), { isOpen })) ?? untilAllAreDone(cabinets);
}

export interface DisplayChoice {
  type: DisplayModeKind;
  /** The colour, where one is shown. */
  color?: ScreenColor;
}

const describeAway = ({ sn }: { sn: string }) =>
  formatMessage({ id: 'canvas-device-offline' }, { deviceName: readDeviceBaseInfo(sn)?.deviceName ?? sn });

/**
 * Makes the setting of what the screen shows while it is corrected. The programme is always sent, and another kind only
 * when it changes. A kind counts as sent once the service has taken it.
 */
export function createDisplayMode(guid: string, readCanvases: () => readonly unknown[]) {
  const { normal, color: plainColour } = DisplayModeKind;
  let wanted: DisplayChoice = { type: normal };
  // What the wall shows at first is unknown: a page that has died may have left a colour on it.
  let sent: DisplayModeKind | undefined;
  let shownOn: readonly unknown[] = [];
  let refusal: Failure | undefined;

  /** Whether the wall may show something else than the programme, also by a request that was not answered. */
  let isCovered = false;

  const setting = createSetting<string, DisplayChoice, Failure>({
    read: () => wanted,
    nameOf: () => guid,
    receiverOf: () => guid,
    track: () => ({ key: guid, find: () => guid }),
    draw([edit]) {
      if (edit) wanted = edit.value;
    },
    takesOff: ({ type }) => type === normal,
    send: async (_guid, [edit], repetition) => edit && show(edit.value, repetition),
    tellRefusal(_guid, failure) {
      refusal = failure;
    },
    readBack: () => undefined,
  });

  async function send(
    mode: DisplayModeKind,
    repetition: Repetition,
    color?: ScreenColor,
  ): Promise<Failure | undefined> {
    isCovered ||= mode !== normal;
    // Without a canvas the wall can show nothing.
    if (shownOn.length === 0) return undefined;
    const body = { mode, screenIds: [guid], ...(color && { color }) };
    if (mode !== normal) return repeatChange(() => sendCorrectionDisplayMode(body), repetition);
    const shares = useLedScreenStore.getState().ledScreenList.filter((share) => share.guid === guid);
    const [away, present] = [shares.filter(isAway), shares.filter((share) => !isAway(share))];
    const isTorn = present.length > 0 && away.length > 0;
    // While a device is away, a service may refuse the whole wall. So the others are named one by one.
    const requests = isTorn ? present.map(({ sn }) => ({ ...body, sn })) : [body];
    const failures = await Promise.all(
      requests.map((one) => repeatChange(() => sendCorrectionDisplayMode(one), repetition)),
    );
    const failure = failures.find(Boolean);
    isCovered = isTorn || failure !== undefined;
    // These may still show the colour when they are back. Leaving the view sends the programme again, without a word.
    if (isTorn && sent !== normal) toast.warning(away.map(describeAway).join('\n'));
    return failure;
  }

  async function show({ type, color }: DisplayChoice, repetition: Repetition): Promise<Failure | undefined> {
    // The canvases are noted when the wall gets a colour. It still has to lose that when they are gone from the page.
    if ((!isCovered && type !== normal) || shownOn.length === 0) shownOn = readCanvases();
    // A colour that was on its way may have come after the programme, so that is always sent.
    if (type !== sent || type === normal) {
      const failure = await send(type, repetition);
      // Without an answer nobody knows what the wall shows, so the old kind has to be sent again too.
      if (failure?.code === ReplyCode.failure) sent = undefined;
      if (failure) return failure;
      sent = type;
    }
    // The colour may have been taken off meanwhile.
    return type === plainColour && color && wanted.type === type ? send(type, repetition, color) : undefined;
  }

  async function chooseDisplayMode(choice: DisplayChoice): Promise<Failure | undefined> {
    return (await setting.set([guid], () => choice)) ? undefined : refusal;
  }

  return {
    chooseDisplayMode,
    readSent: () => sent ?? normal,
    /**
     * Has the wall show the programme again, so that it does not keep the colour of a correction that nobody looks at
     * any more.
     */
    restore: async (): Promise<Failure | undefined> =>
      isCovered || wanted.type !== normal ? chooseDisplayMode({ type: normal }) : undefined,
  };
}

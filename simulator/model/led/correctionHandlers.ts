/*
 * Answers requests that switch, write, reset, read back and export the colour correction of LED
 * screens. One screen can be spread over devices, so a request that names a screen is first split
 * into parts by getParts, and the cabinets are then picked on each device apart. Settings are held
 * per screen in the device's correction table, and coefficients per cabinet in its coefficients
 * table. The low gray flag sits on the cabinet record itself, and markCorrected and reset move it
 * together with the coefficients.
 */
import * as v from 'valibot';
import { id } from '../../../web/veskos/api/contract/fields';
import type { CORRECTION_ENDPOINTS } from '../../../web/veskos/api/contract/led/correction';
import {
  CorrectionCoefficientType,
  CorrectionObjectType,
  DisplayModeKind,
} from '../../../web/veskos/foundation/enums/cabinets';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { toDiskPath } from '../desk/diskPath';
import { requireWritable, workFor } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { getScreen, getShares } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { type CabinetShare, getCabinet, shareOf } from './lookups';
import type { Coefficients } from './sections';
import { cabinetIdsWithin, canvasesOf, placedCabinetIds } from './settleTopology';
import { CABINET_WORK_MS, workOnCabinets } from './workOnCabinets';

/**
 * The current device may be absent: getParts needs it only to look up a screen by number.
 */
type ScreenStep = Step & { device: DeviceState | undefined };
type ScreenId = string | number;

interface ScreenPart {
  device: DeviceState;
  screen: DeviceScreenInfo;
}

const { allType, LightCoefficient, LowGrayCoefficient, seamsCoefficient } = CorrectionCoefficientType;

const averageFile = v.object({ average: v.array(v.number()) });
/**
 * 200 MiB, that is 209,715,200 bytes. A file of exactly this size still passes.
 */
const MAX_FILE_BYTES = 200 * 2 ** 20;
/** The form of a coefficient file, as an export writes it. */
const coefficientFile = v.pipe(v.array(v.object({ cabinetID: id })), v.nonEmpty());
const importParams = v.object({ cabinetId: id });
const screenExportParams = v.object({ screenId: v.string(), path: v.optional(v.string()) });

export const correctionHandlers: Handlers<typeof CORRECTION_ENDPOINTS> = {
  'GET vexhub/correction/screen/switch': (step) => {
    // Switch changes go to all parts alike, so the first part can speak for the whole screen.
    const { enable, switchMode } = settingsOf(getParts(step, step.query.screenId)[0] ?? refuse('no screen'));
    return { enable, switchMode };
  },
  'PUT vexhub/correction/screen/switch': (step) => {
    const { screenId, enable, switchMode } = step.body;
    if (switchMode !== LowGrayCoefficient) {
      changeSettings(step, screenId, { enable, switchMode });
      return;
    }
    // Low gray has a switch in each cabinet. Cabinets without its data have nothing to switch.
    for (const part of getParts(step, screenId)) {
      // shareOf hands out the device's own cabinet records, so setting a field on them changes the
      // device.
      for (const { cabinetCorrectionParam } of shareOf(requireWritable(part.device), cabinetIdsOf(part)).cabinets) {
        if (cabinetCorrectionParam.lowGrayFlag) {
          cabinetCorrectionParam.correctionEffectSwitch.lowGraySwitchEnable = enable;
        }
      }
    }
  },
  'PUT vexhub/correction/display-mode': (step) => {
    const { screenIds, mode, color, sn } = step.body;
    // The colour goes into the change only if the request has one. An undefined colour would
    // overwrite the stored one when the settings are merged.
    const change = { displayMode: mode, ...(color && { color }) };
    for (const screenId of screenIds) changeSettings(step, screenId, change, sn);
  },
  // The cursor would spoil the plain colour on which the wall is judged.
  'GET cabinet/correction/is-hidden-cursor': ({ device }) => ({
    isHidden: Object.values(device.correction).some(({ displayMode }) => displayMode === DisplayModeKind.color)
      ? OnOff.on
      : OnOff.off,
  }),

  'PUT vexhub/correction/screen': (step) => {
    // No callback is passed to workFor here, so the handler itself changes no coefficient.
    for (const { device } of getParts(step, step.query.screenId)) {
      workFor(step, device, DeviceBusinessState.isCorrectionCoefficient, CABINET_WORK_MS);
    }
  },
  'PUT vexhub/cabinet/correction/avgcoefficient': (step) => {
    const { screenId, x, y, w: width, h: height, values, cabinetIds, moduleIds, sn } = step.body;
    // Without any list each cabinet in the area counts. With lists, a cabinet counts if its own id
    // or that of one of its modules is named.
    const isNamed = ({ cabinetID, cabinetModules }: CabinetRecord) =>
      (!cabinetIds && !moduleIds) ||
      cabinetIds?.includes(cabinetID) ||
      cabinetModules.some(({ moduleID }) => moduleIds?.includes(moduleID));
    const parts = getParts(step, screenId);
    // The area is measured from the corner of the whole screen, and not from that of each device's part.
    const windows = parts.map(({ screen }) => screen.mosaic.window);
    // Example: two parts start at x 100 and 2020, and the request says x 2000. Then left is 2100,
    // which is 2000 within the first part and 80 within the second.
    const left = x + Math.min(...windows.map((window) => window.x));
    const top = y + Math.min(...windows.map((window) => window.y));
    for (const { device, screen } of parts) {
      // The other device's part is skipped only here, after the corner was taken from all parts.
      // Otherwise the same x and y would mean another place when sn is given.
      if (sn !== undefined && device !== step.getDevice(sn)) continue;
      const { window } = screen.mosaic;
      // Turns the position into one relative to this part's own window. It can be negative when
      // the area begins in a part further left or above.
      const area = { x: left - window.x, y: top - window.y, width, height };
      const ids = cabinetIdsWithin(requireWritable(device), screen, area);
      for (const cabinet of shareOf(device, ids).cabinets.filter(isNamed)) {
        // Module values are laid over the cabinet's data, while an average replaces the values of
        // its modules.
        if (moduleIds) setModules(device, cabinet, moduleIds, values);
        else setAverage(device, cabinet, values);
      }
    }
  },
  'POST vexhub/correction/cabinet/coefficient': (step) => {
    const { path } = step.body;
    // The file is only checked for size and form. Which cabinets are marked, and with which type,
    // comes from the request body.
    if (path !== undefined) {
      const bytes = step.machine.disk.read(toDiskPath(path));
      if (bytes.length > MAX_FILE_BYTES) refuse('the file is too large');
      readJson(coefficientFile, new TextDecoder().decode(bytes), 'the file');
    }
    rewrite(step, step.body, markCorrected);
  },
  'PUT vexhub/correction/coefficient-op': (step) => rewrite(step, step.body, reset),
  'PUT vexhub/correction/seam': (step) => {
    for (const { sn, cabinetId, moduleId, side, value } of step.body.seams) {
      // A seam of the whole cabinet is keyed by its side alone, one of a module by both: side 2
      // gives "2", and with module 7 "7-2".
      const seam = moduleId === undefined ? side : `${moduleId}-${side}`;
      // The sn of the seam replaces any in the body, so that a cabinet with the same id on another
      // device stays as it is.
      for (const { device, cabinets } of selectOnScreen(step, { ...step.body, sn, cabinetIds: [cabinetId] })) {
        for (const cabinet of cabinets) markCorrected(device, cabinet, seamsCoefficient).seams[seam] = value;
      }
    }
  },
  'PUT vexhub/correction/solidify': (step) => {
    for (const { device } of selectOnScreen(step, step.body)) {
      workFor(step, device, DeviceBusinessState.isCabinetParamsFixed, CABINET_WORK_MS);
    }
  },

  'GET cabinet/correction/avgcoefficient': ({ device, query }) => {
    // A cabinet that was never corrected gives empty lists here and not a refusal.
    const { average, modules, seams } = coefficientsOf(device, getCabinet(device, query.cabinetId));
    return { bytes: toJsonBytes({ average, modules, seams }), contentType: 'application/octet-stream' };
  },
  'POST vexhub/cabinet/correction/avgcoefficient': ({ device, form }) => {
    const { cabinetId } = readJson(importParams, form.fields.params, 'params');
    // Without an uploaded file the decoder returns empty text. That is no JSON, so readJson
    // refuses it.
    const { average } = readJson(averageFile, new TextDecoder().decode(form.files[0]?.bytes), 'the file');
    setAverage(device, getCabinet(device, cabinetId), average);
  },
  'POST vexhub/correction/cabinet/coefficient/export': (step) => {
    const { idList, objType, path } = step.body;
    // The ids in the request are those of cabinets or of modules, depending on objType. The same
    // function serves to select the cabinets and to check that each id was found.
    const idsIn = ({ cabinetID, cabinetModules }: CabinetRecord) =>
      objType === CorrectionObjectType.Cabinet ? [cabinetID] : cabinetModules.map(({ moduleID }) => moduleID);
    // No screen or device is named, so all devices are searched. If two of them use the same id,
    // both cabinets are exported. A named module brings in its whole cabinet.
    const shares = Object.values(step.state.devices).map((device) => ({
      device,
      cabinets: device.cabinetList.filter((cabinet) => idsIn(cabinet).some((own) => idList.includes(own))),
    }));
    requireFound(
      idList,
      shares.flatMap(({ cabinets }) => cabinets.flatMap(idsIn)),
    );
    return exportCoefficients(step, shares, path);
  },
  'GET vexhub/correction/screen/coefficient': (step) => {
    // The query carries its parameters as JSON text in a single field, so they are parsed and
    // checked here.
    const { screenId, path } = readJson(screenExportParams, step.query.param, 'param');
    return exportCoefficients(
      step,
      getParts(step, screenId).map((part) => shareOf(part.device, cabinetIdsOf(part))),
      path,
    );
  },
};

/**
 * A text id is the guid of the screen. A number is an id on the current device and is first turned
 * into the guid, by which the parts on other devices can be found too. Other types of screen are
 * left out, and a result without parts is refused, so callers can count on at least one.
 */
function getParts({ state, device: current }: ScreenStep, screenId: ScreenId): ScreenPart[] {
  const guid = typeof screenId === 'string' ? screenId : getScreen(current ?? refuse('no device'), screenId).guid;
  const parts = getShares(state, [guid]).flatMap(({ device, screens }) =>
    screens.filter(({ type }) => type === ScreenType.LED).map((screen) => ({ device, screen })),
  );
  return parts.length > 0 ? parts : refuse(`no LED screen ${guid}`);
}

const cabinetIdsOf = ({ device, screen }: ScreenPart) => placedCabinetIds(canvasesOf(device, screen.screenId));

/** Some cabinets of a screen, or with `sn` only of that device: others may use the same ids. */
interface CabinetsOnScreen {
  screenId: ScreenId;
  cabinetIds: number[];
  sn?: string;
}

/**
 * Splits the wanted ids among the parts. With ids 1 and 2, where one device holds 1 and the other
 * 2, each share has one cabinet. An id that no part holds is refused before a share is made, and
 * parts without a wanted cabinet are dropped, so they are not asked to be writable either.
 */
function selectOnScreen(step: ScreenStep, { screenId, cabinetIds: ids, sn }: CabinetsOnScreen): CabinetShare[] {
  const parts = getParts(step, screenId).filter(({ device }) => sn === undefined || device === step.getDevice(sn));
  requireFound(ids, parts.flatMap(cabinetIdsOf));
  return parts
    .map((part) =>
      shareOf(
        requireWritable(part.device),
        cabinetIdsOf(part).filter((own) => ids.includes(own)),
      ),
    )
    .filter(({ cabinets }) => cabinets.length > 0);
}

/**
 * Refuses at the first id that is missing and names it. An empty list of wanted ids passes.
 */
function requireFound(wanted: number[], found: number[]): void {
  const missing = wanted.find((own) => !found.includes(own));
  if (missing !== undefined) refuse(`no cabinet or module ${missing}`);
}

/**
 * The defaults for a screen without settings are made anew on each call and are not stored. Only
 * changeSettings writes to the table.
 */
const settingsOf = ({ device, screen }: ScreenPart) =>
  device.correction[screen.screenId] ?? { enable: OnOff.off, switchMode: 0, displayMode: DisplayModeKind.normal };

function changeSettings(
  step: ScreenStep,
  screenId: ScreenId,
  change: Partial<ReturnType<typeof settingsOf>>,
  sn?: string,
): void {
  for (const part of getParts(step, screenId)) {
    if (sn !== undefined && part.device !== step.getDevice(sn)) continue;
    // The old settings are spread first, so fields that the change does not have keep their value.
    // The screen id is that of this part, since the table belongs to its device.
    requireWritable(part.device).correction[part.screen.screenId] = { ...settingsOf(part), ...change };
  }
}

function rewrite(
  step: ScreenStep,
  selection: CabinetsOnScreen & { coefficientType: CorrectionCoefficientType },
  change: (device: DeviceState, cabinet: CabinetRecord, type: CorrectionCoefficientType) => unknown,
): void {
  for (const share of selectOnScreen(step, selection)) {
    // The change is applied to the device and cabinets that the callback receives, and not to
    // those of the share selected above.
    workOnCabinets(step, share, DeviceBusinessState.isCorrectionCoefficient, (_, { device, cabinets }) => {
      for (const cabinet of cabinets) change(device, cabinet, selection.coefficientType);
    });
  }
}

/**
 * Returns the stored record, or a new empty one that is not yet in the table. Whoever fills the
 * empty one must also store it, as markCorrected does.
 */
const coefficientsOf = ({ coefficients }: DeviceState, { cabinetID }: CabinetRecord): Coefficients =>
  coefficients[cabinetID] ?? { types: [], average: [], modules: {}, seams: {} };

/**
 * allType covers each type, any other type only itself.
 */
const covers = (type: CorrectionCoefficientType, one: CorrectionCoefficientType) => type === allType || type === one;

/**
 * Adds the type once, however often it is written, and returns the stored record. Callers write
 * their values straight into that record, so it must stay the same object as the one in the table.
 */
function markCorrected(device: DeviceState, cabinet: CabinetRecord, type: CorrectionCoefficientType): Coefficients {
  const coefficients = coefficientsOf(device, cabinet);
  if (!coefficients.types.includes(type)) coefficients.types.push(type);
  if (covers(type, LowGrayCoefficient)) cabinet.cabinetCorrectionParam.lowGrayFlag = OnOff.on;
  device.coefficients[cabinet.cabinetID] = coefficients;
  return coefficients;
}

/**
 * Clears only what the type covers: the light type empties average and modules, but leaves seams
 * and the low gray flag. A cabinet without a record gets no new one, as the empty record changed
 * here is not stored.
 */
function reset(device: DeviceState, cabinet: CabinetRecord, type: CorrectionCoefficientType): void {
  const coefficients = coefficientsOf(device, cabinet);
  coefficients.types = coefficients.types.filter((held) => !covers(type, held));
  if (covers(type, LightCoefficient)) Object.assign(coefficients, { average: [], modules: {} });
  if (covers(type, seamsCoefficient)) coefficients.seams = {};
  if (covers(type, LowGrayCoefficient)) cabinet.cabinetCorrectionParam.lowGrayFlag = OnOff.off;
}

function setAverage(device: DeviceState, cabinet: CabinetRecord, values: number[]): void {
  // Module values are dropped because the average now holds for the whole cabinet. The list is
  // copied so that cabinets written by one request do not share an array.
  Object.assign(markCorrected(device, cabinet, LightCoefficient), { average: [...values], modules: {} });
}

function setModules(device: DeviceState, cabinet: CabinetRecord, moduleIds: number[], values: number[]): void {
  const { modules } = markCorrected(device, cabinet, LightCoefficient);
  // Walks over the cabinet's own modules, so ids that belong to other cabinets are passed over.
  // The average and the values of unnamed modules stay.
  for (const { moduleID } of cabinet.cabinetModules) if (moduleIds.includes(moduleID)) modules[moduleID] = [...values];
}

/** Writes coefficients to a file. Without a path in the request it lies among the service's own files. */
function exportCoefficients({ machine }: Step, shares: CabinetShare[], path?: string): { path: string } {
  // Each entry has a cabinetID beside its coefficients, which is the field that the check of an
  // imported file asks for.
  const entries = shares.flatMap(({ device, cabinets }) =>
    cabinets.map((cabinet) => ({ cabinetID: cabinet.cabinetID, ...coefficientsOf(device, cabinet) })),
  );
  // An empty path counts as no path. The caller then learns from the reply where the file was put.
  if (!path) return { path: machine.files.keep(toJsonBytes(entries), 'json') };
  machine.disk.write(toDiskPath(path), toJsonBytes(entries));
  return { path };
}

const toJsonBytes = (value: unknown) => new TextEncoder().encode(JSON.stringify(value));

function readJson<Schema extends v.GenericSchema>(schema: Schema, text: string | undefined, what: string) {
  // The text may be undefined. It fails the string check then, and ends in the same refusal as
  // broken JSON.
  const result = v.safeParse(v.pipe(v.string(), v.parseJson()), text);
  // v.is only tests the value, so the result is the parsed JSON as it stands, with any fields the
  // schema does not name.
  return result.success && v.is(schema, result.output) ? result.output : refuse(`${what} cannot be read`);
}

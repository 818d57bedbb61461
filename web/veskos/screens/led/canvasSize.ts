import { createSetting } from '../../../kit/form/createSetting';
import { toast } from '../../../kit/toast/toast';
import { findRefuser, tellRefusal } from '../../api/changes/tellRefusal';
import type { ChangeReply } from '../../api/client/serviceReply';
import { postScreenUpdateCanvas } from '../../api/endpoints/screens';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { lastingOn } from '../../api/stores/terms';
import { isPluginConnectorMode } from '../../device/capabilities/layerFeatures';
import { getSlotName } from '../../device/cards/describedCardNames';
import {
  type DeviceRefusal,
  deviceRules,
  findDeviceObstacle,
  findRefusal,
  trackOn,
} from '../../device/settings/deviceRules';
import { section, whenDescribed } from '../../device/settings/section';
import { ScreenControlMode } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import {
  readDeviceBaseInfo,
  readDeviceCanvasList,
  readDeviceScreenList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { CanvasInfo, LedScreenShare } from '../../foundation/types/topology';
import { readScreen } from '../stores/screenStore';
import { changeCanvases, fetchLedScreenList, readSettledWalls } from './loadLedScreens';
import { findWallGuid, isWallLocked } from './wallObstacle';

export type DeviceCanvas = OnDevice<CanvasInfo>;

export const CANVAS_SIZE_SEPARATOR = ' × ';
export const SCREEN_RESOLUTION_LIMITS = { width: { min: 64, max: 16384 }, height: { min: 64, max: 16384 } };
const CANVAS_SETTING_INTERVAL_MS = 300;
const DEFAULT_SIZE = { width: 3840, height: 2160 };

interface SizeLimits {
  width: { min: number; max: number };
  height: { min: number; max: number };
}

export interface CanvasSizeOptions {
  list: { label: string; value: string }[];
  default: { isCustomResolution: number; width: number; height: number; customSize: SizeLimits };
}

export const EMPTY_CANVAS_SIZE_OPTIONS: CanvasSizeOptions = {
  list: [],
  default: { isCustomResolution: 0, ...DEFAULT_SIZE, customSize: SCREEN_RESOLUTION_LIMITS },
};

const toOption = (width: number, height: number) => `${width}${CANVAS_SIZE_SEPARATOR}${height}`;

/** What the sending card of this canvas offers. Nothing when its card is not described. */
function readCanvasOptions(sn: string, canvasID: number): CanvasSizeOptions | undefined {
  const slotID = readDeviceCanvasList(sn).find((canvas) => canvas.canvasID === canvasID)?.slotID ?? 1;
  const modelId = readDeviceSubcardList(sn).find(({ slotId }) => slotId === slotID)?.modelId;
  const feature = modelId === undefined ? undefined : readDeviceXml(sn)?.subcard(modelId)?.child('CanvasFeature');
  if (!feature) return undefined;
  const custom = { label: formatMessage({ id: 'device-attribute-custom' }), value: '' };
  const sizes = feature.list('Size').map((size) => toOption(size.number('Width') ?? 0, size.number('Height') ?? 0));
  const limitsOf = (side: 'Width' | 'Height') => ({
    min: feature.number(`CustomSize.${side}.Min`) ?? SCREEN_RESOLUTION_LIMITS.width.min,
    max: feature.number(`CustomSize.${side}.Max`) ?? SCREEN_RESOLUTION_LIMITS.width.max,
  });
  return {
    list: [custom, ...sizes.map((value) => ({ label: value, value }))],
    default: {
      isCustomResolution: feature.number('IsCustomResolution') ?? 0,
      width: feature.number('DefaultWidth') ?? DEFAULT_SIZE.width,
      height: feature.number('DefaultHeight') ?? DEFAULT_SIZE.height,
      customSize: { width: limitsOf('Width'), height: limitsOf('Height') },
    },
  };
}

/** The sizes that all these canvases can have. */
export function buildCanvasSizeOptions(canvases: readonly Pick<DeviceCanvas, 'sn' | 'canvasID'>[]): CanvasSizeOptions {
  const all = canvases.flatMap(({ sn, canvasID }) => readCanvasOptions(sn, canvasID) ?? []);
  const [first] = all;
  if (!first) return EMPTY_CANVAS_SIZE_OPTIONS;
  const list = all
    .map((options) => options.list)
    .reduce((common, next) => next.filter(({ value }) => common.some((option) => option.value === value)));
  const narrow = (side: 'width' | 'height') => ({
    min: Math.max(...all.map((options) => options.default.customSize[side].min)),
    max: Math.min(...all.map((options) => options.default.customSize[side].max)),
  });
  return { list, default: { ...first.default, customSize: { width: narrow('width'), height: narrow('height') } } };
}

/** The sizes that one of these canvases can have. A card that is not described has what the others have in common. */
function readOwnOptions(canvas: DeviceCanvas, all: readonly DeviceCanvas[]): CanvasSizeOptions {
  const own = buildCanvasSizeOptions([canvas]);
  return own.list.length > 0 ? own : buildCanvasSizeOptions(all);
}

interface CanvasSizeEntry {
  sn: string;
  canvasID: number;
  canvasSize: { canvasWidth: number; canvasHeight: number; isCustomResolution: OnOff };
  canvasPosition: { x: number; y: number };
}

/** Sends new sizes in one request for all devices. */
function sendCanvasSizes(entries: readonly CanvasSizeEntry[]): Promise<ChangeReply> {
  const snList = [...new Set(entries.map(({ sn }) => sn))];
  const body = snList.map((sn) => ({ sn, canvasInfo: entries.filter((entry) => entry.sn === sn) }));
  return postScreenUpdateCanvas(body, { seq: 0 });
}

const drawSize = ({ sn, canvasID, canvasSize }: CanvasSizeEntry) =>
  changeCanvases(sn, (canvas) =>
    canvas.canvasID === canvasID ? { ...canvas, canvasSize: { ...canvas.canvasSize, ...canvasSize } } : canvas,
  );

interface CanvasSizeForm {
  /** The value of the chosen option. It is empty for a size that was typed. */
  resolution: string;
  customWidth: number;
  customHeight: number;
}

const toForm = (width: number, height: number, isCustom: boolean): CanvasSizeForm => ({
  resolution: isCustom ? '' : toOption(width, height),
  customWidth: width,
  customHeight: height,
});

function toEntry({ sn, canvasID, canvasPosition }: DeviceCanvas, form: CanvasSizeForm): CanvasSizeEntry {
  const [width = 0, height = 0] = form.resolution
    ? form.resolution.split(CANVAS_SIZE_SEPARATOR).map(Number)
    : [form.customWidth, form.customHeight];
  const isCustomResolution = form.resolution ? OnOff.off : OnOff.on;
  return { sn, canvasID, canvasPosition, canvasSize: { canvasWidth: width, canvasHeight: height, isCustomResolution } };
}

const nameOf = ({ sn, canvasID }: DeviceCanvas) => `${sn} ${canvasID}`;

/** Why a canvas keeps its size: its wall is locked, or driven by a controller that only sends. */
function findScreenObstacle({ sn, canvasID }: DeviceCanvas): MessageId | undefined {
  const guid = findWallGuid(sn, canvasID);
  const wall = readScreen(guid);
  if (wall && isWallLocked(wall, sn)) return 'wall-locked';
  const screen = readDeviceScreenList(sn).find((one) => one.guid === guid);
  return screen?.screenWorkMode === ScreenControlMode.INDEPENDENT_CTRL ? 'wall-canvas-fixed-mode' : undefined;
}

/** Finds what keeps the operator from changing the sizes of these canvases now. */
export const findCanvasSizeObstacle = (canvases: readonly DeviceCanvas[]): MessageId | undefined =>
  findDeviceObstacle('setting', ...canvases.map(({ sn }) => sn)) ??
  canvases
    .flatMap((canvas) => (findDeviceObstacle('setting', canvas.sn) ? [] : findScreenObstacle(canvas)))
    .find(Boolean);

const applyCanvasSetting = createSetting<DeviceCanvas, CanvasSizeForm, DeviceRefusal>({
  ...deviceRules<DeviceCanvas, CanvasSizeForm>(
    { pace: { everyMs: CANVAS_SETTING_INTERVAL_MS }, findObstacle: findScreenObstacle },
    fetchLedScreenList,
  ),
  // A request carries the places of the canvases too, and no report tells that others have exchanged these.
  askUnseen: async () => !(await fetchLedScreenList()),
  nameOf,
  read: ({ canvasSize: { canvasWidth, canvasHeight, isCustomResolution } }) =>
    toForm(canvasWidth, canvasHeight, Boolean(isCustomResolution)),
  receiverOf: () => '',
  hostOf: ({ sn }) => sn,
  track: (canvas) =>
    trackOn(canvas.sn, {
      key: nameOf(canvas),
      find() {
        const found = listCanvases(useLedScreenStore.getState().ledScreenList);
        return found.find((one) => nameOf(one) === nameOf(canvas));
      },
    }),
  draw(edits) {
    for (const { thing, value } of edits) drawSize(toEntry(thing, value));
  },
  async send(_receiver, edits, repetition) {
    const entries = edits.map(({ thing, value }) => toEntry(thing, value));
    return findRefusal(findRefuser(entries.map(({ sn }) => sn)), () => sendCanvasSizes(entries), repetition);
  },
});

export const listCanvases = (shares: readonly LedScreenShare[]): DeviceCanvas[] =>
  shares.flatMap(({ sn, canvasInfoList }) => canvasInfoList.map((canvas) => ({ ...canvas, sn })));

/**
 * Makes the section for canvases that get one size together. Choosing a size of one's own starts from that of the first
 * canvas, which the fields then show.
 */
export const toCanvasSizeSection = (first: DeviceCanvas['canvasSize'], all: readonly DeviceCanvas[]) =>
  section<DeviceCanvas, CanvasSizeForm>({
    titleId: 'wall-canvas-size',
    setting: applyCanvasSetting,
    feature: whenDescribed,
    fields: [
      {
        kind: 'select',
        path: 'resolution',
        labelId: 'screen-led-cabinet-ratio',
        options(canvas) {
          // The text of a size is the same in every language, so it has no message id.
          return readOwnOptions(canvas, all).list.map(({ label, value }) => ({ value, labelId: label as MessageId }));
        },
        complete: (form) =>
          form.resolution ? form : { ...form, customWidth: first.canvasWidth, customHeight: first.canvasHeight },
      },
      {
        kind: 'number',
        path: 'customWidth',
        labelId: 'cabinet-size-w',
        isExact: true,
        isOffered: ({ resolution }) => resolution === '',
        range: (_, canvas) => buildCanvasSizeOptions([canvas]).default.customSize.width,
      },
      {
        kind: 'number',
        path: 'customHeight',
        labelId: 'cabinet-size-h',
        isExact: true,
        isOffered: ({ resolution }) => resolution === '',
        range: (_, canvas) => buildCanvasSizeOptions([canvas]).default.customSize.height,
      },
    ],
  });

/** Gives each canvas the size that its card has from the factory. True when all devices have taken that. */
export const resetCanvasSize = (canvases: readonly DeviceCanvas[]): Promise<boolean> =>
  applyCanvasSetting.changeAsPart(canvases, (_, canvas) => {
    const { width, height, isCustomResolution } = readOwnOptions(canvas, canvases).default;
    return toForm(width, height, Boolean(isCustomResolution));
  }).settled;

/**
 * Gives canvases the size that their cabinets cover. A cabinet before the corner of its canvas would be cut off, so
 * nothing is sent then.
 */
export async function matchCanvasToCabinets(chosen: readonly DeviceCanvas[]): Promise<void> {
  const snList = chosen.map(({ sn }) => sn);
  const areSame = lastingOn(snList);
  // Only the devices know what their cabinets cover, and they tell it after a cabinet was moved.
  const failure = await readSettledWalls();
  if (!areSame()) return;
  if (failure) return tellRefusal(findRefuser(snList), failure);
  const names = new Set(chosen.map(nameOf));
  const canvases = listCanvases(useLedScreenStore.getState().ledScreenList).filter((one) => names.has(nameOf(one)));
  const invalid = canvases.filter(({ realCabinetRect: { width, height } }) => width < 0 || height < 0);
  if (invalid.length > 0) {
    toast.error(formatMessage({ id: 'screen-led-match-invalid' }, { name: nameInvalid(invalid) }));
    return;
  }
  const covered = canvases.filter(({ realCabinetRect: { width, height } }) => width !== 0 && height !== 0);
  await applyCanvasSetting.changeAsPart(covered, (_, canvas) => {
    const { width, height } = readOwnOptions(canvas, canvases).default.customSize;
    const { realCabinetRect: area } = canvas;
    return toForm(Math.max(area.width, width.min), Math.max(area.height, height.min), true);
  }).settled;
}

/** Names the devices of these canvases, and with plug-in cards the slots too. */
function nameInvalid(canvases: readonly DeviceCanvas[]): string {
  const names = [...new Set(canvases.map(({ sn }) => sn))].map((sn) => {
    const name = readDeviceBaseInfo(sn)?.deviceName ?? sn;
    if (!isPluginConnectorMode(sn)) return name;
    const description = readDeviceXml(sn);
    const slots = canvases.filter((canvas) => canvas.sn === sn).map(({ slotID }) => getSlotName(slotID, description));
    return `${name}-${slots.join(formatMessage({ id: 'common-symbol' }))}`;
  });
  return names.join(formatMessage({ id: 'comma' }));
}

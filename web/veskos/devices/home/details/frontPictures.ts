import type { NeutralConfigEntry } from '../../../api/stores/deviceModelName';
import { DeviceSeriesType, ModelId, NeutralConfigMode } from '../../../foundation/enums/device';
import { getModelSeries } from '../../../foundation/tables/modelSeries';

/** The parts of a device's front, which `FrontPicture` draws. */
export interface DeviceFrontPicture {
  /** The height of the frame, in rack units. */
  heightUnits: number;
  /** The name on the front, unless the device is sold under another one. */
  plate?: string;
  hasDisplay: boolean;
  /** The number of keys on the front. */
  keyCount: number;
  /** The share of the front that is air intake. */
  intake: number;
}

type Picture = DeviceFrontPicture;
type Pictures = Readonly<Partial<Record<ModelId, Picture>>>;
type Look = Omit<Picture, 'plate'>;

const FRAME: Look = { heightUnits: 4, hasDisplay: true, keyCount: 6, intake: 0.5 };
const SPLICER: Look = { heightUnits: 3, hasDisplay: false, keyCount: 1, intake: 0.7 };
const BOX: Look = { heightUnits: 2, hasDisplay: true, keyCount: 8, intake: 0.2 };
const SENDER: Look = { heightUnits: 1, hasDisplay: true, keyCount: 5, intake: 0.1 };

const LOOKS: Readonly<Partial<Record<DeviceSeriesType, Look>>> = {
  [DeviceSeriesType.Fyrn3]: { ...FRAME, heightUnits: 5 },
  [DeviceSeriesType.Selm]: FRAME,
  [DeviceSeriesType.Fyrn]: FRAME,
  [DeviceSeriesType.Tavik]: { ...FRAME, heightUnits: 2, intake: 0.3 },
  [DeviceSeriesType.Ketla]: BOX,
  [DeviceSeriesType.Zoze]: SPLICER,
};

/** The names on the fronts of models that share a picture with another one. */
const SHARED_PLATES: Readonly<Partial<Record<ModelId, ModelId>>> = {
  [ModelId.Zoze3Pro]: ModelId.Zoze3,
  [ModelId.Zoze4Pro]: ModelId.Zoze4,
};

const ALIKE_UNDER_ANY_NAME = [
  ...[ModelId.Fyrn3, ModelId.Selm2, ModelId.Selm1, ModelId.Fyrn2, ModelId.Fyrn1, ModelId.Tavik, ModelId.Morv],
  ...[ModelId.KetlaPro, ModelId.Zoze2, ModelId.Zoze1, ModelId.Zoze5],
  ...[ModelId.Zoze3, ModelId.Zoze3Pro, ModelId.Zoze4, ModelId.Zoze4Pro],
];
const BOXES = [
  ...[ModelId.Yorv1, ModelId.Yorv2, ModelId.Yorv3],
  ...[ModelId.Pemra1Pro, ModelId.Pemra2Pro, ModelId.Pemra3Pro, ModelId.Pemra4Pro],
  ...[ModelId.LorskPro, ModelId.Treml1Pro, ModelId.Treml2Pro, ModelId.Treml3Pro, ModelId.Treml4Pro],
];
const SENDERS = [
  ...[ModelId.Zarn1, ModelId.Zarn2, ModelId.Zarn3, ModelId.Zarn4, ModelId.Zarn5],
  ...[ModelId.Zarn7, ModelId.Zarn8, ModelId.Zarn9],
];

const drawAll = (models: readonly ModelId[], toPicture: (model: ModelId) => Picture): Pictures =>
  Object.fromEntries(models.map((model) => [model, toPicture(model)]));

const withPlate = (look: Look) => (model: ModelId) => ({ ...look, plate: ModelId[model].replace('Pro', ' Pro') });

const SAME = drawAll(ALIKE_UNDER_ANY_NAME, (model) => {
  const shown = SHARED_PLATES[model] ?? model;
  return withPlate(LOOKS[getModelSeries(shown) ?? DeviceSeriesType.Zoze] ?? FRAME)(shown);
});

export const DEVICE_FRONT_PICTURES: Pictures = {
  ...SAME,
  ...drawAll(BOXES, withPlate(BOX)),
  ...drawAll(SENDERS, withPlate(SENDER)),
};

/** The pictures of devices that are sold under another name than their maker's. */
export const DEVICE_FRONT_PICTURES_BRANDED: Pictures = {
  ...SAME,
  ...drawAll(BOXES, () => BOX),
  ...drawAll(SENDERS, () => SENDER),
};

const { neutral, custom } = NeutralConfigMode;

/** Finds the picture of a device. Gives nothing for a model without one. */
export function getDeviceFrontPicture(
  modelId: ModelId,
  sn: string | undefined,
  neutralConfigs: readonly NeutralConfigEntry[] = [],
): Picture | undefined {
  const entry = sn ? neutralConfigs.find((config) => config.sn === sn) : undefined;
  const isBranded = entry && [neutral, custom].includes(entry.mode);
  return (isBranded ? DEVICE_FRONT_PICTURES_BRANDED : DEVICE_FRONT_PICTURES)[modelId];
}

import { ModelId } from '../enums/device';

export type ModelList = readonly ModelId[];

export const SWITCHER_MODELS: ModelList = [
  ModelId.Tavik,
  ModelId.Morv,
  ModelId.Selm1,
  ModelId.Selm2,
  ModelId.Fyrn1,
  ModelId.Fyrn2,
  ModelId.Fyrn3,
];

export const VIDEO_SPLICER_MODELS: ModelList = [
  ModelId.Zoze1,
  ModelId.Zoze2,
  ModelId.Zoze3,
  ModelId.Zoze3Pro,
  ModelId.Zoze4,
  ModelId.Zoze4Pro,
  ModelId.Zoze5,
];

export const CONTROL_DEVICE_MODELS: ModelList = [
  ModelId.Zarn1,
  ModelId.Zarn2,
  ModelId.Zarn3,
  ModelId.Zarn4,
  ModelId.Zarn5,
  ModelId.Zarn6,
  ModelId.Zarn7,
  ModelId.Zarn8,
  ModelId.Zarn9,
];

/** The models that are controller and video processor in one. */
export const TWO_IN_ONE_MODELS: ModelList = [
  ModelId.KetlaPro,
  ModelId.Yorv1,
  ModelId.Yorv2,
  ModelId.Yorv3,
  ModelId.Pemra1Pro,
  ModelId.Pemra2Pro,
  ModelId.Pemra3Pro,
  ModelId.Pemra4Pro,
  ModelId.LorskPro,
  ModelId.Treml1Pro,
  ModelId.Treml2Pro,
  ModelId.Treml3Pro,
  ModelId.Treml4Pro,
];

/** The models that switch presets with an effect of their own. */
export const PRESET_EFFECT_MODELS: ModelList = [...CONTROL_DEVICE_MODELS, ...TWO_IN_ONE_MODELS];

export const STILL_LAYER_MODELS: ModelList = [ModelId.Morv, ModelId.Tavik, ModelId.Fyrn3];

/** The models whose LINK ports are always QSFP. */
export const LINK_QSFP_MODELS: ModelList = [ModelId.Fyrn3];

/** The models whose backboard decides the kind of LINK port. */
export const LINK_BY_BACKBOARD_MODELS: ModelList = [ModelId.Selm1, ModelId.Selm2, ModelId.Fyrn1, ModelId.Fyrn2];

/** The models that list a group's internal source between the inputs with and without a signal. */
export const INTERNAL_SOURCE_MODELS: ModelList = [ModelId.Selm1, ModelId.Selm2, ModelId.Fyrn1, ModelId.Fyrn2];

export const SELM_MODELS: ModelList = [ModelId.Selm1, ModelId.Selm2];

/** The series whose interfaces are ordered as printed on the frame. */
export const FRAME_SERIES_MODEL_LISTS: readonly ModelList[] = [
  SELM_MODELS,
  [ModelId.Fyrn1, ModelId.Fyrn2],
  [ModelId.Tavik, ModelId.Morv],
  [ModelId.Fyrn3],
];

import { create } from 'zustand';
import { ConsoleModelTag } from '../../foundation/enums/messages';
import { logger } from '../../foundation/logging/logger';
import type { MidiBindAttribute } from '../../foundation/types/deskConfig';
import type { EngineCommonData, MiniFeature, WorkerDevice } from '../../worker/modelTypes';
import { createSetters, type Setters } from './createSetters';
import {
  type BusinessItem,
  type BusinessLists,
  EMPTY_BUSINESS_LISTS,
  FIELD_OF_TAG,
  type TaggedUpdate,
} from './modelTags';

interface ModelFields extends BusinessLists {
  orlanminiDeviceList: readonly WorkerDevice[];
  miniFeatureXmlMap: Record<string, MiniFeature | undefined>;
  engineData: EngineCommonData | undefined;
  createScreen: object | undefined;
  createPreset: object | undefined;
  bindingResult: readonly MidiBindAttribute[];
  pushProgressValue: readonly { unique: string; value: number }[];
}

interface Fields extends ModelFields {
  currentVirtualRoute: string | undefined;
  /** Whether the desk has chosen a small console by itself. Null means that nobody has said so. */
  isInitDefaultOrlanmini: boolean | null;
  isVirtualConsoleReady: boolean | undefined;
  isSupportBind: boolean;
  /** A number that rises whenever a cached feature description changes. */
  xmlCacheVersion: number;
}

const EMPTY_MODEL: ModelFields = {
  ...EMPTY_BUSINESS_LISTS,
  orlanminiDeviceList: [],
  miniFeatureXmlMap: {},
  engineData: undefined,
  createScreen: undefined,
  createPreset: undefined,
  bindingResult: [],
  pushProgressValue: [],
};

const PLAIN_FIELDS = [
  'isInitDefaultOrlanmini',
  'isVirtualConsoleReady',
  'isSupportBind',
  'inputSourceMapModel',
  'currentVirtualRoute',
  'orlanminiDeviceList',
] as const;

export interface BizModelState extends Fields, Setters<Fields, (typeof PLAIN_FIELDS)[number]> {
  setter(update: TaggedUpdate): void;
  retSetModel(): void;
  bumpXmlCacheVersion(): void;
}

/** The lists of the project's objects, for the desk pages. */
export const useBizModelStore = create<BizModelState>((set) => ({
  ...EMPTY_MODEL,
  currentVirtualRoute: undefined,
  isInitDefaultOrlanmini: null,
  isVirtualConsoleReady: undefined,
  isSupportBind: false,
  xmlCacheVersion: 0,
  ...createSetters(set as (fields: Partial<Fields>) => void, PLAIN_FIELDS),
  setter({ tag, data }) {
    if (tag === ConsoleModelTag.fullDataTag) set(toFields(data as object));
    else if (!FIELD_OF_TAG[tag]) logger.info(`${tag} 没有对应的model数据`);
    else set(toFields({ [tag]: tag === ConsoleModelTag.presetTag ? sortById(data as BusinessItem[]) : data }));
  },
  retSetModel: () => set(EMPTY_MODEL),
  bumpXmlCacheVersion: () => set(({ xmlCacheVersion }) => ({ xmlCacheVersion: xmlCacheVersion + 1 })),
}));

const sortById = (items: readonly BusinessItem[]) => items.toSorted((a, b) => Number(a.id) - Number(b.id));

const toFields = (byTag: object): Partial<Fields> =>
  Object.fromEntries(
    Object.entries(byTag).flatMap(([tag, value]) => (FIELD_OF_TAG[tag] ? [[FIELD_OF_TAG[tag], value]] : [])),
  );

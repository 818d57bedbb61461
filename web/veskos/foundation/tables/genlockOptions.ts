import { ModelId } from '../enums/device';
import { GenlockSourceKind } from '../enums/synchronisation';
import type { MessageId } from '../messages/lookup';

/** The way in which the value of a source is shown. */
export type GenlockShowType = 'select' | 'text' | 'null';

export interface GenlockOptionSet {
  /** The models of the set, by their names in `ModelId`. */
  deviceList: readonly string[];
  optionList: readonly { name: MessageId; val: GenlockSourceKind }[];
  showGenConfig: readonly { type: GenlockSourceKind; showType: GenlockShowType }[];
  isShowPhase: boolean;
}

const { off, internalFrame, internalSync, genlock, interface: input } = GenlockSourceKind;

const FRAME_RATE = 'device-info-genlock-option_frameRate';
const FREE_RUN = { name: 'device-info-genlock-option_close', val: off } as const;
const GENLOCK = { name: 'device-info-genlock-option_sourceGenlock', val: genlock } as const;
const INPUT = { name: 'interfaceInput', val: input } as const;

const AS_TEXT = [
  { type: genlock, showType: 'text' },
  { type: input, showType: 'text' },
] as const;
const WITHOUT_RATE = [{ type: off, showType: 'null' }, ...AS_TEXT] as const;

const FREE_RUNNING = {
  optionList: [FREE_RUN, GENLOCK, INPUT],
  showGenConfig: WITHOUT_RATE,
  isShowPhase: false,
};

/** The sets for particular models. */
const OWN_SETS: readonly GenlockOptionSet[] = [
  {
    deviceList: ['Fyrn3'],
    optionList: [{ name: FRAME_RATE, val: internalSync }, GENLOCK, INPUT],
    showGenConfig: [{ type: internalSync, showType: 'select' }, ...AS_TEXT],
    isShowPhase: true,
  },
  { deviceList: ['Selm1', 'Selm2'], ...FREE_RUNNING },
  { deviceList: ['Fyrn1', 'Fyrn2'], ...FREE_RUNNING },
  {
    deviceList: ['Tavik', 'Morv'],
    // These devices run at their own rate without a source, so "off" is named after that rate.
    optionList: [{ name: FRAME_RATE, val: off }, GENLOCK, INPUT],
    showGenConfig: WITHOUT_RATE,
    isShowPhase: true,
  },
  {
    deviceList: ['Zoze1', 'Zoze2', 'Zoze3', 'Zoze3Pro', 'Zoze4', 'Zoze4Pro', 'Zoze5'],
    optionList: [FREE_RUN, GENLOCK, { name: FRAME_RATE, val: internalFrame }, INPUT],
    showGenConfig: [
      { type: off, showType: 'null' },
      { type: genlock, showType: 'text' },
      { type: internalFrame, showType: 'text' },
      { type: input, showType: 'text' },
    ],
    isShowPhase: false,
  },
];

const ownModels = OWN_SETS.flatMap(({ deviceList }) => deviceList);

/** The sources that a device can follow, by its model. The first set is for all models without one of their own. */
export const GENLOCK_OPTION_SETS: readonly GenlockOptionSet[] = [
  {
    deviceList: Object.keys(ModelId).filter((name) => Number.isNaN(Number(name)) && !ownModels.includes(name)),
    optionList: [{ name: FRAME_RATE, val: internalFrame }, GENLOCK, INPUT],
    showGenConfig: [{ type: internalFrame, showType: 'select' }, ...AS_TEXT],
    isShowPhase: true,
  },
  ...OWN_SETS,
];

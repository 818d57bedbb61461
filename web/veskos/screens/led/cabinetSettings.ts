import { createSetting } from '../../../kit/form/createSetting';
import type { Edit, Setting } from '../../../kit/form/setting';
import { findRefuser } from '../../api/changes/tellRefusal';
import type { ChangeReply } from '../../api/client/serviceReply';
import {
  postCabinetBrightDecayEnable,
  postCabinetDisplayMode,
  postCabinetIndicatorLightState,
  postCabinetPrestoreimage,
  postCabinetTestPattern,
} from '../../api/endpoints/cabinets';
import { postScreenBrightness } from '../../api/endpoints/screenCommands';
import type { Work } from '../../device/capabilities/obstacles';
import { deviceManager } from '../../device/core/DeviceManager';
import { changeEach } from '../../device/reports/listChanges';
import { numberRequest } from '../../device/reports/reportBus';
import { type DeviceRefusal, deviceRules, findRefusal, trackOn } from '../../device/settings/deviceRules';
import { section, whenDescribed } from '../../device/settings/section';
import { CabinetDisplayMode, PrestoreImageType } from '../../foundation/enums/cabinets';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CabinetDisplayParam, CabinetRecord } from '../../foundation/types/cabinet';
import type { OnDevice } from '../../foundation/types/deviceKey';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { groupByValue } from '../model/groupByValue';

/** A cabinet with the device that it hangs on. */
export type DeviceCabinet = OnDevice<CabinetRecord>;

/** One device's cabinets in a request. */
export interface CabinetTargetEntry {
  sn: string;
  cabinetIDs: number[];
  netportIDs: number[];
  canvasIDs: number[];
}

export function toCabinetTargets(cabinets: readonly Pick<DeviceCabinet, 'sn' | 'cabinetID'>[]): CabinetTargetEntry[] {
  const entries = new Map<string, CabinetTargetEntry>();
  for (const { sn, cabinetID } of cabinets) {
    const entry = entries.get(sn) ?? { sn, cabinetIDs: [], netportIDs: [], canvasIDs: [] };
    entry.cabinetIDs.push(cabinetID);
    entries.set(sn, entry);
  }
  return [...entries.values()];
}

/**
 * The cabinets of each list by their id. A search through thousands for each cabinet would take seconds. A store
 * replaces the list with every change, so no entry grows old.
 */
const recordsById = new WeakMap<object, Map<number, CabinetRecord>>();

export function findCabinet(sn: string, cabinetID: number): DeviceCabinet | undefined {
  const list = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.cabinetList);
  if (!list || 'bcpList' in list) return undefined;
  const known = recordsById.get(list) ?? new Map(list.map((one) => [one.cabinetID, one]));
  recordsById.set(list, known);
  const found = known.get(cabinetID);
  return found && { ...found, sn };
}

interface Rules<Value> {
  tag?: Tag;
  work?: Work;
  read(param: CabinetDisplayParam): Value;
  toParam(value: Value, old: CabinetDisplayParam): Partial<CabinetDisplayParam>;
  /** One request for all cabinets that get the same value. */
  send(value: Value, selection: { guidList: string[]; list: CabinetTargetEntry[] }, seq: number): Promise<ChangeReply>;
  /** Whether a value takes something off the cabinets that was shown for a moment. */
  takesOff?(value: Value): boolean;
  /** What the log says when the change was refused. */
  complaint?: string;
}

function cabinetSetting<Value>(rules: Rules<Value>): Setting<DeviceCabinet, Value> {
  const { tag, work, read, toParam, send, takesOff, complaint } = rules;
  const nameOf = ({ sn, cabinetID }: DeviceCabinet) => `${sn} ${cabinetID}`;

  function draw(edits: readonly Edit<DeviceCabinet, Value>[]): void {
    const values = new Map(edits.map(({ thing, value }) => [nameOf(thing), value]));
    for (const sn of new Set(edits.map(({ thing }) => thing.sn))) {
      deviceManager.changeDeviceSection(sn, DeviceStoreKey.cabinetList, (list) =>
        'bcpList' in list
          ? list
          : changeEach(list, (old) => {
              const value = values.get(nameOf({ ...old, sn }));
              if (value === undefined) return old;
              const { cabinetDisplayParam } = old;
              return {
                ...old,
                cabinetDisplayParam: { ...cabinetDisplayParam, ...toParam(value, cabinetDisplayParam) },
              };
            }),
      );
    }
  }

  return createSetting<DeviceCabinet, Value, DeviceRefusal>({
    ...deviceRules<DeviceCabinet, Value>({ tag, work }, DeviceStoreKey.cabinetList),
    nameOf,
    takesOff,
    read: ({ cabinetDisplayParam }) => read(cabinetDisplayParam),
    receiverOf: () => '',
    hostOf: ({ sn }) => sn,
    track: (cabinet) =>
      trackOn(cabinet.sn, { key: nameOf(cabinet), find: () => findCabinet(cabinet.sn, cabinet.cabinetID) }),
    draw,
    async send(_receiver, edits, repetition) {
      // All requests of one change have the same number, since reports under an older one count as overtaken.
      const seq = numberRequest(tag, () => draw(edits));
      // A frozen cabinet stays frozen when the blackout of others ends, so one change can mean several values. None of
      // them waits for another, which may be refused.
      const answers = groupByValue(edits).map(async (alike) => {
        const [first] = alike;
        const selection = { guidList: [], list: toCabinetTargets(alike.map(({ thing }) => thing)) };
        const refuser = findRefuser(selection.list.map(({ sn }) => sn));
        const refusal = await findRefusal(refuser, () => send(first.value, selection, seq), repetition);
        if (refusal && complaint) logger.error(complaint, refusal.reply);
        return refusal;
      });
      return (await Promise.all(answers)).find(Boolean);
    },
  });
}

interface Covering {
  isBlack: OnOff;
  isFrozen: OnOff;
}

const toMode = ({ isBlack, isFrozen }: Covering) => {
  if (isBlack) return CabinetDisplayMode.Black;
  return isFrozen ? CabinetDisplayMode.Frozen : CabinetDisplayMode.Normal;
};

/** Black and frozen exclude one another: the switch that was used last wins. */
const displayModeSetting = cabinetSetting<Covering>({
  tag: Tag.cabinetDisplayModeTag,
  work: 'rescue',
  read: ({ displayMode }) => ({
    isBlack: toOnOff(displayMode === CabinetDisplayMode.Black),
    isFrozen: toOnOff(displayMode === CabinetDisplayMode.Frozen),
  }),
  toParam: (value) => ({ displayMode: toMode(value) }),
  takesOff: (value) => toMode(value) === CabinetDisplayMode.Normal,
  send: (value, selection, seq) => postCabinetDisplayMode({ mode: toMode(value), ...selection }, { seq }),
  complaint: '设置箱体显示模式调用失败',
});

/** Dims the cabinets of a sub-screen, which the service knows by the guid of its screen and its own id. */
export const subScreenBrightnessSetting = (guid: string, subScreenId: number) =>
  cabinetSetting<Pick<CabinetDisplayParam, 'brightness'>>({
    tag: Tag.screenBrightnessTag,
    read: ({ brightness }) => ({ brightness }),
    toParam: (value) => value,
    send: ({ brightness }, _selection, seq) =>
      postScreenBrightness(
        { brightness: { ...brightness, nitType: 0 }, guidList: [`${guid}&${subScreenId}`] },
        { seq },
      ),
  });

/** Covers or uncovers cabinets for a command outside the form. */
export const setCabinetDisplayMode = (cabinets: readonly CabinetRecord[], sn: string, mode: CabinetDisplayMode) =>
  displayModeSetting.set(
    cabinets.map((cabinet) => ({ ...cabinet, sn })),
    () => ({
      isBlack: toOnOff(mode === CabinetDisplayMode.Black),
      isFrozen: toOnOff(mode === CabinetDisplayMode.Frozen),
    }),
  );

export const cabinetDisplaySection = section<DeviceCabinet, Covering>({
  titleId: 'screen-led-cabinet-setting',
  setting: displayModeSetting,
  feature: whenDescribed,
  fields: [
    {
      kind: 'switch',
      path: 'isBlack',
      labelId: 'screen-led-cabinet-screen-blank',
      complete: (value) => (value.isBlack ? { ...value, isFrozen: OnOff.off } : value),
    },
    {
      kind: 'switch',
      path: 'isFrozen',
      labelId: 'top-toolbar-freeze',
      complete: (value) => (value.isFrozen ? { ...value, isBlack: OnOff.off } : value),
    },
  ],
});

const statusLightSetting = cabinetSetting<Pick<CabinetDisplayParam, 'indicatorLightState'>>({
  tag: Tag.cabinetIndicatorLightTag,
  read: ({ indicatorLightState }) => ({ indicatorLightState }),
  toParam: (value) => value,
  send: ({ indicatorLightState: enable }, selection, seq) =>
    postCabinetIndicatorLightState({ ...selection, enable }, { seq }),
  complaint: '设置箱体指示灯亮状态调用失败',
});

export const cabinetLightSection = section<DeviceCabinet, Pick<CabinetDisplayParam, 'indicatorLightState'>>({
  titleId: 'screen-led-cabinet-status-light',
  setting: statusLightSetting,
  feature: whenDescribed,
  fields: [{ kind: 'switch', path: 'indicatorLightState', labelId: 'screen-led-cabinet-status-light' }],
});

export const cabinetSoftStartSection = section<DeviceCabinet, Pick<CabinetDisplayParam, 'brightDecayEnable'>>({
  titleId: 'screen-led-cabinet-bright-start',
  setting: cabinetSetting({
    tag: Tag.cabinetSlowStartTag,
    read: ({ brightDecayEnable }) => ({ brightDecayEnable }),
    toParam: (value) => value,
    send: ({ brightDecayEnable: enable }, selection, seq) =>
      postCabinetBrightDecayEnable({ ...selection, enable }, { seq }),
    complaint: '设置箱体亮度缓起调用失败',
  }),
  feature: whenDescribed,
  fields: [{ kind: 'switch', path: 'brightDecayEnable', labelId: 'screen-led-cabinet-bright-start' }],
});

/** The test patterns in the order of their numbers. */
const TEST_PATTERNS: readonly MessageId[] = [
  'led-cabinet-test-screen-normal',
  'led-cabinet-test-screen-red',
  'led-cabinet-test-screen-green',
  'led-cabinet-test-screen-blue',
  'led-cabinet-test-screen-white',
  'led-cabinet-test-screen-horizontal-line',
  'led-cabinet-test-screen-vertical-line',
  'led-cabinet-test-screen-45-diagonal-line',
  'led-cabinet-test-screen-gradient',
  'led-cabinet-test-screen-aging',
];

export const cabinetTestPatternSection = section<DeviceCabinet, Pick<CabinetDisplayParam, 'testPattern'>>({
  titleId: 'screen-led-cabinet-test-pattern',
  setting: cabinetSetting({
    read: ({ testPattern }) => ({ testPattern }),
    toParam: (value) => value,
    send: ({ testPattern: mode }, selection) => postCabinetTestPattern({ mode, ...selection }),
    takesOff: ({ testPattern }) => testPattern === 0,
    complaint: '设置箱体测试画面调用失败',
  }),
  feature: whenDescribed,
  fields: [
    {
      kind: 'select',
      path: 'testPattern',
      labelId: 'screen-led-cabinet-test-pattern',
      options: () => TEST_PATTERNS.map((labelId, value) => ({ labelId, value })),
    },
  ],
});

export const cabinetNoCableSection = section<DeviceCabinet, Pick<CabinetDisplayParam, 'cableDisconnected'>>({
  titleId: 'led-cabinet-no-video-signal',
  setting: cabinetSetting({
    tag: Tag.cabinetPrestoreImageTag,
    read: ({ cableDisconnected }) => ({ cableDisconnected }),
    toParam: (value) => value,
    send: ({ cableDisconnected }, selection) =>
      postCabinetPrestoreimage({ abnormalMode: 1, prestoreImageType: cableDisconnected, ...selection }),
    complaint: '设置无网线信号调用失败',
  }),
  feature: whenDescribed,
  fields: [
    {
      kind: 'select',
      path: 'cableDisconnected',
      labelId: 'led-cabinet-no-video-signal',
      options: () => [
        { value: PrestoreImageType.black, labelId: 'screen-led-cabinet-screen-blank' },
        { value: PrestoreImageType.lastFrame, labelId: 'led-cabinet-last-frame' },
        // The text without this ending exists in English only.
        { value: PrestoreImageType.picture, labelId: 'led-cabinet-prestore-image.own' },
      ],
    },
  ],
});

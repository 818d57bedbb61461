// The sections for the electrical settings of HDMI and DP outputs, for long cables and for displays that do not
// understand the signal.
import { isEqual } from '../../../common/isEqual';
import { createSetting } from '../../../kit/form/createSetting';
import type { Field } from '../../../kit/form/section';
import type { Edit, Repetition, Setting } from '../../../kit/form/setting';
import type { ListedDevice } from '../../api/client/send';
import { type ChangeReply, isSuccess } from '../../api/client/serviceReply';
import {
  getInterfaceListDetail,
  putInterfaceDpOutputDriver,
  putInterfaceHdmiOutputDriver,
  putInterfaceHdmiOutputMode,
} from '../../api/endpoints/interfaceFiles';
import { getInterfaceFamily } from '../../device/connectors/interfaceFamily';
import { deviceManager } from '../../device/core/DeviceManager';
import { findScreenOnInterface } from '../../device/screenRules/isInterfaceUsedByScreen';
import { type DeviceRefusal, deviceRules, findRefusal, trackOn } from '../../device/settings/deviceRules';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { section, whenDescribed } from '../../device/settings/section';
import { InterfaceType } from '../../foundation/enums/interface';
import { DpSwingMode, HdmiDriverMode, HdmiOutputMode } from '../../foundation/enums/ports';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { DRIVE_GEARS } from '../../foundation/tables/driveLevels';
import type { InterfaceDriverDetail } from '../../foundation/types/interface';
import { readScreen } from '../../screens/stores/screenStore';
import { mayDisturb } from '../../screens/timing/mayInterrupt';

type HdmiDriver = NonNullable<InterfaceDriverDetail['hdmiOutputDriver']>;
type DpDriver = NonNullable<InterfaceDriverDetail['dpOutputDriver']>;

type DriverFamily = 'hdmi' | 'dp';

/** Tells which driver the card of an output lets an operator set, if any. */
export function findDriverFamily({ sn, type, modelId }: DeviceInterface): DriverFamily | undefined {
  const connector = readDeviceXml(sn)?.subcard(modelId)?.connectorType(type);
  const family = type === InterfaceType.HDMI_AUX_1_3 ? undefined : getInterfaceFamily(type);
  // The descriptions spell this flag with a small letter.
  if (family === 'HDMI') return connector?.number('HDMIOutputMode.support') === OnOff.on ? 'hdmi' : undefined;
  return family === 'DP' && connector?.supports('DriverSetting') ? 'dp' : undefined;
}

/** Gives a known code. A device may use one that the console does not know, which counts as the first choice. */
const orFirst = (code: number, known: object) => (code in known ? code : 0);

const nameOf = ({ sn, interfaceId }: DeviceInterface) => `${sn} ${interfaceId}`;

/** The drivers as they leave the factory. Some devices tell of them only once something has been set. */
export const FACTORY_HDMI = {
  ...{ outputMode: HdmiOutputMode.AUTO, mode: HdmiDriverMode.NORMAL },
  ...{ deEmphasisLevel: 0, swingLevel: 0, resistanceLevel: 0 },
};
export const FACTORY_DP = { mode: DpSwingMode.AUTO, preEmphasisLevel: '0' };

/** Gives the drivers that an output has by the answer of its device. */
export function toDriverDetail(output: DeviceInterface, told: InterfaceDriverDetail): InterfaceDriverDetail {
  const family = findDriverFamily(output);
  return {
    hdmiOutputDriver: told.hdmiOutputDriver ?? (family === 'hdmi' ? FACTORY_HDMI : undefined),
    dpOutputDriver: told.dpOutputDriver ?? (family === 'dp' ? FACTORY_DP : undefined),
  };
}

/**
 * Reads the drivers of an output. The device does not report when their gears have changed. Gives false when it has not
 * answered.
 */
export async function loadDriverDetail(output: DeviceInterface): Promise<boolean> {
  const { sn, interfaceId } = output;
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.interfaceDriverDetails], interfaceId);
  const reply = await getInterfaceListDetail({ interfaceId }, { sn });
  const found = isSuccess(reply) && reply.data?.find((one) => one.interfaceId === interfaceId);
  if (found) {
    const known = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.interfaceDriverDetails);
    store({ interfaceDriverDetails: { ...known, [interfaceId]: toDriverDetail(output, found) } });
  }
  return isSuccess(reply) || !reply.isUnanswered;
}

/** Gives an output with its drivers as they were read last. */
export const withDriverDetail = (
  output: DeviceInterface,
  detail: InterfaceDriverDetail | undefined,
): DeviceInterface => ({
  ...output,
  ...(detail?.hdmiOutputDriver && { hdmiOutputDriver: detail.hdmiOutputDriver }),
  ...(detail?.dpOutputDriver && { dpOutputDriver: detail.dpOutputDriver }),
});

function driverSetting<Part extends keyof InterfaceDriverDetail>(
  part: Part,
  send: (
    driver: NonNullable<InterfaceDriverDetail[Part]>,
    interfaceId: number,
    device: ListedDevice,
  ) => Promise<ChangeReply>,
) {
  type Driver = NonNullable<InterfaceDriverDetail[Part]>;
  return createSetting<DeviceInterface, Driver, DeviceRefusal>({
    ...deviceRules<DeviceInterface, Driver>(
      {
        pace: 'end',
        findObstacle: ({ disabledAttribute }) => (disabledAttribute ? 'interface-locked' : undefined),
      },
      (outputs) => outputs.map(loadDriverDetail),
    ),
    askUnseen: async (_receiver, outputs) => (await Promise.all(outputs.map(loadDriverDetail))).every(Boolean),
    read: (output) => output[part] as Driver,
    nameOf,
    receiverOf: nameOf,
    async check(_receiver, [edit]) {
      // What stays as it is, as in a reset, disturbs nobody.
      if (!edit || isEqual(edit.thing[part], edit.value)) return true;
      const screen = readScreen(findScreenOnInterface(edit.thing.sn, edit.thing.interfaceId)?.guid);
      return !screen || mayDisturb([screen], 'output.driver.title');
    },
    track: (output) =>
      trackOn(output.sn, {
        key: nameOf(output),
        find() {
          const { sn, interfaceId } = output;
          const record = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId);
          return (
            record && withDriverDetail({ ...record, sn }, deviceManager.getCachedInterfaceDriverDetail(sn, interfaceId))
          );
        },
      }),
    draw(edits) {
      for (const { thing, value } of edits) {
        const { sn, interfaceId, hdmiOutputDriver, dpOutputDriver } = thing;
        const known = deviceManager.getCachedInterfaceDriverDetail(sn, interfaceId);
        deviceManager.updateInterfaceDriverDetail(sn, interfaceId, {
          ...(known ?? { hdmiOutputDriver, dpOutputDriver }),
          [part]: value,
        });
      }
    },
    async send(_receiver, [edit]: readonly Edit<DeviceInterface, Driver>[], repetition: Repetition) {
      if (!edit) return undefined;
      const { sn, interfaceId } = edit.thing;
      const request = () => send(edit.value, interfaceId, { sn, seq: tagSequence.next() });
      const refusal = await findRefusal(sn, request, repetition);
      // Only after the gesture does a reading replace what that has drawn.
      if (!refusal) setTimeout(() => loadDriverDetail(edit.thing));
      return refusal;
    },
  }) as Setting<DeviceInterface, Driver>;
}

export const hdmiModeSection = section<DeviceInterface, HdmiDriver>({
  titleId: 'output.driver.title',
  setting: driverSetting('hdmiOutputDriver', ({ outputMode: mode }, interfaceId, device) =>
    putInterfaceHdmiOutputMode({ interfaceId, mode }, device),
  ),
  feature: whenDescribed,
  fields: [
    {
      ...{ kind: 'select', path: 'outputMode', labelId: 'output.driver.outputMode' },
      standIn: ({ outputMode }) => orFirst(outputMode, HdmiOutputMode),
      options: () => [
        { value: HdmiOutputMode.AUTO, labelId: 'output.driver.auto' },
        { value: HdmiOutputMode.HDMI, labelId: 'output.driver.hdmi' },
        { value: HdmiOutputMode.DVI, labelId: 'output.driver.dvi' },
        { value: HdmiOutputMode.FORCE_HDMI, labelId: 'output.driver.forceHdmi' },
        { value: HdmiOutputMode.FORCE_DVI, labelId: 'output.driver.forceDvi' },
      ],
    },
  ],
});

const hdmiGear = (path: 'deEmphasisLevel' | 'swingLevel' | 'resistanceLevel', labelId: MessageId) =>
  ({
    ...{ kind: 'select', path, labelId, options: () => DRIVE_GEARS },
    isOffered: ({ mode }) => mode !== HdmiDriverMode.NORMAL,
  }) satisfies Field<DeviceInterface, HdmiDriver, MessageId>;

/** One request carries the mode and all gears, so none of them resets the others. */
export const hdmiDriverSection = section<DeviceInterface, HdmiDriver>({
  titleId: 'output.driver.driverMode',
  setting: driverSetting('hdmiOutputDriver', ({ outputMode: _, mode, ...gears }, interfaceId, device) =>
    putInterfaceHdmiOutputDriver({ interfaceId, mode: orFirst(mode, HdmiDriverMode), ...gears }, device),
  ),
  feature: whenDescribed,
  fields: [
    {
      ...{ kind: 'select', path: 'mode', labelId: 'output.driver.driverMode' },
      standIn: ({ mode }) => orFirst(mode, HdmiDriverMode),
      options: () => [
        { value: HdmiDriverMode.NORMAL, labelId: 'output.driver.normal' },
        { value: HdmiDriverMode.ENHANCED, labelId: 'output.driver.enhanced' },
        { value: HdmiDriverMode.ADVANCED, labelId: 'output.driver.advanced' },
      ],
    },
    hdmiGear('deEmphasisLevel', 'output.driver.preemphasis'),
    hdmiGear('swingLevel', 'output.driver.currentSwing'),
    hdmiGear('resistanceLevel', 'output.driver.terminalRes'),
  ],
});

export const dpDriverSection = section<DeviceInterface, DpDriver>({
  titleId: 'output.driver.title',
  setting: driverSetting('dpOutputDriver', ({ mode, preEmphasisLevel }, interfaceId, device) =>
    putInterfaceDpOutputDriver({ interfaceId, mode: mode === DpSwingMode.MANUAL ? 1 : 0, preEmphasisLevel }, device),
  ),
  feature: whenDescribed,
  fields: [
    {
      ...{ kind: 'select', path: 'mode', labelId: 'output.driver.dp.mode' },
      standIn: ({ mode }) => orFirst(mode, DpSwingMode),
      options: () => [
        { value: DpSwingMode.AUTO, labelId: 'output.driver.dp.auto' },
        { value: DpSwingMode.MANUAL, labelId: 'output.driver.dp.manual' },
      ],
    },
    {
      ...{ kind: 'select', path: 'preEmphasisLevel', labelId: 'output.driver.dp.level' },
      isOffered: ({ mode }) => mode === DpSwingMode.MANUAL,
      // The gear is a number in requests, and a text in the device's record.
      options: () => DRIVE_GEARS.map(({ value, labelId }) => ({ value: String(value), labelId })),
    },
  ],
});

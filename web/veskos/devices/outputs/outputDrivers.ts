// The sections for the electrical settings of HDMI and DP outputs, for long cables and for displays that do not
// understand the signal.
import { isEqual } from '../../../common/isEqual';
import { createSetting } from '../../../kit/form/createSetting';
import type { Field } from '../../../kit/form/section';
import type { Edit, Repetition, Setting } from '../../../kit/form/setting';
import type { ListedDevice } from '../../api/client/send';
import { type ChangeReply, isSuccess } from '../../api/client/serviceReply';
import {
  putInterfaceDpOutputDriver,
  putInterfaceHdmiOutputDriver,
  putInterfaceHdmiOutputMode,
} from '../../api/endpoints/interfaceFiles';
import { readDriverDetail } from '../../device/connectors/outputDriver';
import { deviceManager } from '../../device/core/DeviceManager';
import { findScreenOnInterface } from '../../device/screenRules/isInterfaceUsedByScreen';
import { type DeviceRefusal, deviceRules, findRefusal, trackOn } from '../../device/settings/deviceRules';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { section, whenDescribed } from '../../device/settings/section';
import { DpSwingMode, HdmiDriverMode, HdmiOutputMode } from '../../foundation/enums/ports';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceDriverDetails, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { DRIVE_GEARS } from '../../foundation/tables/driveLevels';
import type { InterfaceDriverDetail } from '../../foundation/types/interface';
import { readScreen } from '../../screens/stores/screenStore';
import { mayDisturb } from '../../screens/timing/mayInterrupt';

type HdmiDriver = NonNullable<InterfaceDriverDetail['hdmiOutputDriver']>;
type DpDriver = NonNullable<InterfaceDriverDetail['dpOutputDriver']>;

/** Gives a known code. A device may use one that the console does not know, which counts as the first choice. */
const orFirst = (code: number, known: object) => (code in known ? code : 0);

const nameOf = ({ sn, interfaceId }: DeviceInterface) => `${sn} ${interfaceId}`;

/**
 * Reads the drivers of an output. From then on they are read again whenever a report leaves them in doubt. Gives false
 * when the device cannot be asked or does not answer.
 */
export async function loadDriverDetail({ sn, interfaceId }: DeviceInterface): Promise<boolean> {
  if (!deviceManager.canLoad(sn)) return false;
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.interfaceDriverDetails], interfaceId);
  const told = await readDriverDetail(sn, interfaceId);
  if (!isSuccess(told)) return !told.isUnanswered;
  store({ interfaceDriverDetails: { ...readDeviceDriverDetails(sn), ...told.data } });
  return true;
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
    // No report tells that another console has changed the gears, which a request carries together.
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
      kind: 'select',
      path: 'outputMode',
      labelId: 'output.driver.outputMode',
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
    kind: 'select',
    path,
    labelId,
    options: () => DRIVE_GEARS,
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
      kind: 'select',
      path: 'mode',
      labelId: 'output.driver.driverMode',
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
      kind: 'select',
      path: 'mode',
      labelId: 'output.driver.dp.mode',
      standIn: ({ mode }) => orFirst(mode, DpSwingMode),
      options: () => [
        { value: DpSwingMode.AUTO, labelId: 'output.driver.dp.auto' },
        { value: DpSwingMode.MANUAL, labelId: 'output.driver.dp.manual' },
      ],
    },
    {
      kind: 'select',
      path: 'preEmphasisLevel',
      labelId: 'output.driver.dp.level',
      isOffered: ({ mode }) => mode === DpSwingMode.MANUAL,
      // The gear is a number in requests, and a text in the device's record.
      options: () => DRIVE_GEARS.map(({ value, labelId }) => ({ value: String(value), labelId })),
    },
  ],
});

import { createSetting } from '../../../kit/form/createSetting';
import type { ChangeReply } from '../../api/client/serviceReply';
import { putNodeSenderFiberLoopSwitch, putNodeSenderFiberMode } from '../../api/endpoints/nodeCards';
import { ownedBy } from '../../api/stores/owners';
import { deviceManager } from '../../device/core/DeviceManager';
import { type DeviceRefusal, deviceRules, findRefusal, trackOn } from '../../device/settings/deviceRules';
import { section } from '../../device/settings/section';
import { PortWorkMode } from '../../foundation/enums/ports';
import type { MessageId } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { FiberPort } from '../../foundation/types/device';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { FiberPortConf } from './fiberPorts';

type Values = Pick<FiberPort, 'loopSwitch' | 'workMode'>;

/** A fibre port of a device, with what its card lets the operator set. */
export type SettableFiberPort = OnDevice<
  Values & Pick<FiberPort, 'fiberPortId'> & Pick<FiberPortConf, 'supportLoop' | 'supportWorkMode' | 'workModes'>
>;

const nameOf = ({ sn, fiberPortId }: SettableFiberPort) => `${sn} ${fiberPortId}`;

/** Makes the setting for one field of fibre ports. Each port gets a request of its own. */
const fiberSetting = <Field extends keyof Values>(
  field: Field,
  send: (port: SettableFiberPort, value: Values[Field]) => Promise<ChangeReply>,
) =>
  createSetting<SettableFiberPort, Values[Field], DeviceRefusal>({
    ...deviceRules<SettableFiberPort, Values[Field]>({}, DeviceStoreKey.baseInfo),
    read: (port) => port[field],
    nameOf,
    receiverOf: nameOf,
    track: (port) =>
      trackOn(port.sn, {
        key: nameOf(port),
        find() {
          const found = readDeviceBaseInfo(port.sn)?.fibers?.find(
            ({ fiberPortId }) => fiberPortId === port.fiberPortId,
          );
          return found && { ...port, ...found };
        },
      }),
    draw(edits) {
      for (const { thing, value } of edits) {
        deviceManager.changeDeviceSection(thing.sn, DeviceStoreKey.baseInfo, (old) => {
          if (!old?.fibers) return old;
          const fibers = old.fibers.map((one) =>
            one.fiberPortId === thing.fiberPortId ? { ...one, [field]: value } : one,
          );
          return { ...old, fibers };
        });
      }
    },
    send: async (_receiver, [edit], repetition) =>
      edit && findRefusal(edit.thing.sn, () => send(edit.thing, edit.value), repetition),
  });

export const fiberLoopSection = section({
  titleId: 'device-fiber-setting',
  setting: fiberSetting('loopSwitch', ({ sn, fiberPortId }, loopSwitch) =>
    putNodeSenderFiberLoopSwitch({ fiberPortId, loopSwitch }, { sn }),
  ),
  fields: [{ kind: 'switch', path: '', labelId: 'fiber-port-loop', isOffered: (_, { supportLoop }) => supportLoop }],
});

/** The devices whose fibre ports are taking on another mode, which interrupts what they send. */
export const switchingFibersAtom = ownedBy('device', createAtom<readonly string[]>('switching-fibers', []));

async function switchMode({ sn, fiberPortId }: SettableFiberPort, workMode: PortWorkMode): Promise<ChangeReply> {
  switchingFibersAtom.set([...switchingFibersAtom.get(), sn]);
  try {
    return await putNodeSenderFiberMode({ fiberPortId, workMode }, { sn });
  } finally {
    const switching = switchingFibersAtom.get();
    switchingFibersAtom.set(switching.toSpliced(switching.indexOf(sn), 1));
  }
}

const MODE_NAMES: Readonly<Record<PortWorkMode, MessageId>> = {
  [PortWorkMode.none]: 'fiber-port-mode-none',
  [PortWorkMode.Copy]: 'fiber-port-mode-copy',
  [PortWorkMode.BackUp]: 'fiber-port-mode-backup',
};

export const fiberModeSection = section({
  titleId: 'device-fiber-setting',
  setting: fiberSetting('workMode', switchMode),
  fields: [
    {
      kind: 'select',
      path: '',
      labelId: 'fiber-port-mode',
      isOffered: (_, { supportWorkMode }) => supportWorkMode,
      options: ({ workModes }) =>
        workModes.filter((value) => value in MODE_NAMES).map((value) => ({ value, labelId: MODE_NAMES[value] })),
    },
  ],
});

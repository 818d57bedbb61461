// The commands that a device keeps and sends through its serial port to other equipment.
import { hasPart } from '../../../common/isEqual';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { deleteDeviceCentralCmd, postDeviceCentralCmd, putDeviceCentralCmd } from '../../api/endpoints/nodeSerial';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { CommandContentType } from '../../foundation/enums/ports';
import { randomUuid } from '../../foundation/ids/random';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CentralCommand } from '../../foundation/types/deviceSettings';

/** The most commands, the stored and the unsaved ones together. */
export const MAX_COMMANDS = 50;

const HEX_CONTENT = /^ *[0-9a-f][0-9a-f ]*$/i;

/** A command that is still being written. It lives in the form alone. */
export interface UnsavedCommand {
  id: string;
  name: string;
  type: CommandContentType;
  content: string;
  showContentErrTips: boolean;
}

export const createUnsavedCommand = (): UnsavedCommand => ({
  id: randomUuid(),
  name: '',
  type: CommandContentType.hex,
  content: '',
  showContentErrTips: false,
});

/** Whether a command has something to send. An empty one would be stored, and then send nothing. */
export const isContentSound = ({ type, content }: Pick<UnsavedCommand, 'type' | 'content'>) =>
  type === CommandContentType.hex ? HEX_CONTENT.test(content) : content !== '';

/** Saves a command. Gives the reason when the device refuses, and what was written then has to stay. */
export function saveCommand(
  sn: string,
  { name, type, content }: UnsavedCommand,
  stored?: CentralCommand,
): Promise<Failure | undefined> {
  const fields = { name, type, cmd: content };
  if (!stored) {
    const known = listCommands(sn).map(({ id }) => id);
    const isMade = () =>
      listCommands(sn).some((one) => !known.includes(one.id) && hasPart(one, { name, cmd: content }));
    return followed(sn, postDeviceCentralCmd(fields, { sn }), isMade);
  }
  const { id, comOutInfo } = stored;
  const isSaved = () => listCommands(sn).some((one) => one.id === id && hasPart(one, fields));
  return followed(sn, putDeviceCentralCmd({ ...fields, id, comOutInfo }, { sn }), isSaved);
}

export const deleteCommands = (sn: string, ids: number[]) =>
  followed(sn, deleteDeviceCentralCmd({ ids }, { sn }), () => listCommands(sn).every(({ id }) => !ids.includes(id)));

const listCommands = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.comCmdData) ?? [];

/**
 * Reads the commands again after a change. The device also reports its change, but not the kind of a command's content.
 */
async function followed(sn: string, answer: Promise<ChangeReply>, isDone: () => boolean): Promise<Failure | undefined> {
  const failure = await confirmOnDevices([sn], DeviceStoreKey.comCmdData, answer, isDone);
  if (!failure) void deviceManager.reloadSections(sn, [DeviceStoreKey.comCmdData], 'background');
  return failure;
}

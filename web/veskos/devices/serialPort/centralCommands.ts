// The commands that a device keeps and sends through its serial port to other equipment.
import { hasPart } from '../../../common/isEqual';
import { createOnce } from '../../api/changes/createOnce';
import { type ChangeReply, type Failure, unansweredReply } from '../../api/client/serviceReply';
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

/**
 * Saves a command. `opened` is the one that is changed, as it was when its form was opened. Gives the reason when the
 * device refuses, and what was written then has to stay.
 */
export async function saveCommand(
  sn: string,
  { name, type, content }: UnsavedCommand,
  opened?: CentralCommand,
): Promise<Failure | undefined> {
  const written = { name, type, cmd: content };
  if (!opened) {
    const known = listCommands(sn).map(({ id }) => id);
    const isMade = () =>
      listCommands(sn).some((one) => !known.includes(one.id) && hasPart(one, { name, cmd: content }));
    const send = () => postDeviceCentralCmd(written, { sn });
    return (await createOnce(`${sn} ${JSON.stringify(written)}`, send, () => readCommands(sn), isMade)).failure;
  }
  // The request carries the whole command, and another console may have changed the rest of it since.
  const unread = await readCommands(sn);
  if (unread) return unread;
  const { id } = opened;
  const stored = listCommands(sn).find((one) => one.id === id) ?? opened;
  // The content goes with its kind: what one console writes as text is no hex code of another.
  const { type: kind, cmd } = type === opened.type && content === opened.cmd ? stored : written;
  const fields = { name: name === opened.name ? stored.name : name, type: kind, cmd };
  const isSaved = () => listCommands(sn).some((one) => one.id === id && hasPart(one, fields));
  return followed(sn, putDeviceCentralCmd({ ...fields, id, comOutInfo: stored.comOutInfo }, { sn }), isSaved);
}

export const deleteCommands = (sn: string, ids: number[]) =>
  followed(sn, deleteDeviceCentralCmd({ ids }, { sn }), () => listCommands(sn).every(({ id }) => !ids.includes(id)));

const readCommands = async (sn: string) =>
  (await deviceManager.reloadSections(sn, [DeviceStoreKey.comCmdData])) ? undefined : unansweredReply();

const listCommands = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.comCmdData) ?? [];

/**
 * Reads the commands again after a change. The device also reports its change, but not the kind of a command's content.
 */
async function followed(sn: string, answer: Promise<ChangeReply>, isDone: () => boolean): Promise<Failure | undefined> {
  const failure = await confirmOnDevices([sn], DeviceStoreKey.comCmdData, answer, isDone);
  if (!failure) void deviceManager.reloadSections(sn, [DeviceStoreKey.comCmdData], 'background');
  return failure;
}

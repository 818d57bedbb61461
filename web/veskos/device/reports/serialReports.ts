import * as v from 'valibot';
import { id } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { CentralCommand, SerialPortSettings } from '../../foundation/types/deviceSettings';
import { deviceManager } from '../core/DeviceManager';
import { changeNamed, dropWhere, putItems } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { aboutSection, type BodySchema, changesSection, logged, oneOrMany, readAgain, wholeRecord } from './readReport';
import type { ReportHandlers } from './reportBus';

type CommandEntry = Patch<CentralCommand> & { id: number };
type Commands = readonly CentralCommand[];

/**
 * Makes a handler for new or changed commands. Devices may leave out what kind of content a command has. It is then
 * read, since "41 42" are two bytes or five.
 */
const changesCommands = <Entry extends CommandEntry>(
  entry: BodySchema<Entry>,
  change: (old: Commands, entries: readonly Entry[]) => Commands,
) =>
  aboutSection(Key.comCmdData, oneOrMany(entry), (sn, entries) => {
    // Before the list is loaded, a part of it would pass for the whole.
    deviceManager.changeDeviceSection(sn, Key.comCmdData, (old) => old && change(old, entries));
    if (entries.some(({ type }) => type === undefined)) readAgain(sn, Key.comCmdData);
  });

/** Handlers for what devices report of their serial port and of the commands that they can send through it. */
export const serialReportHandlers: ReportHandlers = {
  [Tag.serialPortTag]: logged(
    '串口参数上报',
    changesSection(Key.comInData, oneOrMany(wholeRecord<SerialPortSettings>({ baudRate: id })), (old, [settings]) =>
      mergeReported(old, settings ?? {}),
    ),
  ),
  [Tag.serialCommandCreateTag]: logged(
    '中控命令新增上报',
    changesCommands(wholeRecord<CentralCommand>({ id, cmd: v.string() }), (old, commands) =>
      putItems(old, 'id', commands),
    ),
  ),
  [Tag.serialCommandDeleteTag]: logged(
    '中控命令删除上报',
    changesSection(
      Key.comCmdData,
      v.object({ ids: v.array(id) }),
      (old, { ids }) => old && dropWhere(old, (command) => ids.includes(command.id)),
    ),
  ),
  [Tag.serialCommandEditTag]: logged(
    '中控命令修改上报',
    changesCommands(wholeRecord<CommandEntry>({ id }), (old, entries) =>
      changeNamed(old, 'id', entries, mergeReported),
    ),
  ),
};

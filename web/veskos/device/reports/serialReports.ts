import * as v from 'valibot';
import { id } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { CentralCommand, SerialPortSettings } from '../../foundation/types/deviceSettings';
import { changeNamed, dropWhere, putItems } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { changesSection, logged, oneOrMany, wholeRecord } from './readReport';
import type { ReportHandlers } from './reportBus';

type CommandEntry = Patch<CentralCommand> & { id: number };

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
    changesSection(
      Key.comCmdData,
      oneOrMany(wholeRecord<CentralCommand>({ id, cmd: v.string() })),
      (old, commands) =>
        // Before the list is loaded, a part of it would pass for the whole.
        old && putItems(old, 'id', commands),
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
    changesSection(
      Key.comCmdData,
      oneOrMany(wholeRecord<CommandEntry>({ id })),
      (old, entries) => old && changeNamed(old, 'id', entries, mergeReported),
    ),
  ),
};

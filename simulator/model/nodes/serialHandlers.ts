/*
 * Answers the requests for a device's serial port and for the central commands stored on it. Each
 * change is made on the device record itself and then reported, and the two helpers at the bottom
 * refuse an unknown id or a malformed command before anything is stored. Applying commands sends
 * nothing over a wire: it adds their text to a bounded list on the device.
 */
import type { SERIAL_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/serial';
import { CommandContentType } from '../../../web/veskos/foundation/enums/ports';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { CentralCommand } from '../../../web/veskos/foundation/types/deviceSettings';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';

const MAX_COMMANDS = 50;
const MAX_SENT = 100;
const HEX_CONTENT = /^[0-9a-f ]+$/i;

export const serialHandlers: Handlers<typeof SERIAL_ENDPOINTS> = {
  'GET device/serial-com': ({ device }) => device.serialPort,

  'PUT device/serial-com'({ body, device, report }) {
    // Object.assign returns the port itself, so fields missing from the body keep their values and
    // the report carries the complete port.
    report(device, DeviceReportTag.serialPortTag, [Object.assign(device.serialPort, body)]);
  },

  'GET device/central-cmd': ({ device }) => device.centralCommands,

  'POST device/central-cmd'({ body, device, report }) {
    const commands = device.centralCommands;
    if (commands.length >= MAX_COMMANDS) refuse(`the number of commands cannot exceed ${MAX_COMMANDS}`);
    // The new id is one above the highest in use: ids 1 and 4 give 5. The extra 0 makes an empty
    // list give 1, where Math.max of nothing would be -Infinity. The id stands after the spread,
    // so it wins over one in the body.
    const command = requireSound({ ...body, id: Math.max(0, ...commands.map(({ id }) => id)) + 1 });
    commands.push(command);
    report(device, DeviceReportTag.serialCommandCreateTag, [command]);
  },

  'PUT device/central-cmd'({ body, device, report }) {
    const command = getCommand(device, body.id);
    // The merged command is checked before it is assigned, because a change of the type alone can
    // make the stored text invalid.
    const { id, name, cmd, comOutInfo } = Object.assign(command, requireSound({ ...command, ...body }));
    report(device, DeviceReportTag.serialCommandEditTag, [{ id, name, cmd, comOutInfo }]);
  },

  'DELETE device/central-cmd'({ body: { ids }, device, report }) {
    // Looks up each id before the list is filtered, so one unknown id refuses the whole deletion.
    for (const id of ids) getCommand(device, id);
    device.centralCommands = device.centralCommands.filter(({ id }) => !ids.includes(id));
    report(device, DeviceReportTag.serialCommandDeleteTag, { ids });
  },

  'POST device/central-cmd-apply'({ body = [], device }) {
    const sent = body.map(({ cmdId }) => getCommand(device, cmdId).cmd);
    // Keeps the newest entries: 98 held and 5 new ones make 103, of which the oldest 3 are
    // dropped.
    device.sentCommands = [...device.sentCommands, ...sent].slice(-MAX_SENT);
  },
};

const getCommand = ({ centralCommands }: DeviceState, id: number) =>
  centralCommands.find((command) => command.id === id) ?? refuse(`no command ${id}`);

function requireSound(command: CentralCommand): CentralCommand {
  // Other content types pass unchecked. For hex, "0A ff" passes, "0x0A" fails at the x, and an
  // empty text fails because the pattern needs at least one character.
  const isSound = command.type !== CommandContentType.hex || HEX_CONTENT.test(command.cmd);
  return isSound ? command : refuse('the command is not hexadecimal');
}

/*
 * Declares the requests for a device's serial port and for the central commands that it stores.
 * Commands are listed, created, updated, deleted by a list of ids, and applied.
 */
import * as v from 'valibot';
import { CommandContentType } from '../../../foundation/enums/ports';
import type { CentralCommand, SerialPortSettings } from '../../../foundation/types/deviceSettings';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { id, listOf } from '../fields';
import { CENTRAL_COMMAND, SERIAL_PORT } from '../records/deviceShapes';

/**
 * Shared by creation and update, so an update must repeat `name` and `cmd` even if only one
 * changes: `{ id: 4, cmd: 'x' }` is refused. Empty text passes.
 */
const commandFields = { name: v.string(), cmd: v.string(), comOutInfo: v.optional(v.unknown()) };

/**
 * `type` is required for a new command and optional in an update. `stopBits` is a plain number, so
 * 1.5 passes.
 */
export const SERIAL_ENDPOINTS = {
  'GET device/serial-com': ofDevice({ reply: returns<SerialPortSettings>(SERIAL_PORT) }),
  'PUT device/serial-com': ofDevice({
    body: v.object({ baudRate: id, dataBits: id, parity: id, stopBits: v.number(), waitTime: v.optional(id) }),
  }),

  'GET device/central-cmd': ofDevice({ reply: returns<CentralCommand[]>([CENTRAL_COMMAND]) }),
  'POST device/central-cmd': ofDevice({
    body: v.object({ ...commandFields, type: v.enum(CommandContentType) }),
    isInferred: true,
  }),
  'PUT device/central-cmd': ofDevice({
    body: v.object({ ...commandFields, id, type: v.optional(v.enum(CommandContentType)) }),
    isInferred: true,
  }),
  'DELETE device/central-cmd': ofDevice({ body: v.object({ ids: v.array(id) }) }),
  'POST device/central-cmd-apply': ofDevice({ body: v.optional(listOf({ cmdId: id })) }),
} satisfies EndpointTable;

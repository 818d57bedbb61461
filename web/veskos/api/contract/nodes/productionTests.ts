import * as v from 'valibot';
import type { MachineTestState } from '../../../foundation/enums/diagnostics';
import type { OnOff } from '../../../foundation/enums/screen';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { id } from '../fields';
import { FACTORY_READING } from '../records/factoryTestShapes';
import { ANYTHING } from '../records/shape';
import { nodeQuery } from './fields';

// What the factory's test stations send is not documented.
const test = { body: v.optional(v.unknown()), isInferred: true } as const;
// The page shows these answers as they are.
const reply = returns<Record<string, unknown>>(ANYTHING);

export const PRODUCTION_TEST_ENDPOINTS = {
  'POST node/factory-test': ofDevice({
    ...test,
    timeoutMs: 20_000,
    reply: returns<Record<string, unknown>>(FACTORY_READING),
  }),
  'POST node/lcd-test': ofDevice({ ...test, reply: returns<{ steps: MachineTestState[] }>({ steps: [0] }) }),
  'POST node/linkio-test': ofDevice({}),
  /** The time code as "hours:minutes:seconds:frames". */
  'GET node/ltc': ofDevice({ query: nodeQuery, reply: returns<{ time: string }>({ time: '' }) }),
  'GET node/subcard/version-match': ofDevice({
    query: v.object({ slotId: id }),
    reply: returns<{ match: OnOff }>({ match: 0 }),
  }),

  'GET node/toolingtest/mode': ofDevice({ reply }),
  'GET node/toolingtest/capacity-mode': ofDevice({ reply }),
  'GET node/toolingtest/net/data': ofDevice({ timeoutMs: 60_000, reply }),
  'POST node/toolingtest/net/operate': ofDevice(test),
} satisfies EndpointTable;

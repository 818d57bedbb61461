/*
 * Declares the requests of the factory's tests, along with reads of the time code and of a card's
 * version match. No reply here passes a shape to `returns`, so the types given are claims about
 * the answer without a described structure.
 */
import * as v from 'valibot';
import type { OnOff } from '../../../foundation/enums/screen';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { id } from '../fields';
import { nodeQuery } from './fields';

// The reply to the factory's tests, whose content is not documented.
const reply = returns<Record<string, unknown>>();
/**
 * The body may be anything or absent. `node/factory-test` spreads this to add its timeout, and two
 * others use it unchanged.
 */
const test = { body: v.optional(v.unknown()), reply, isInferred: true } as const;

/**
 * The four POST keys are spelled out again in `Unconfirmed`; renaming one only here would turn it
 * into a `ChangeName`.
 */
export const PRODUCTION_TEST_ENDPOINTS = {
  'POST node/factory-test': ofDevice({ ...test, timeoutMs: 20_000 }),
  'POST node/lcd-test': ofDevice(test),
  'POST node/linkio-test': ofDevice({ reply }),
  /** Reads the time code, as "hours:minutes:seconds:frames". */
  'GET node/ltc': ofDevice({ query: nodeQuery, reply: returns<{ time: string }>() }),
  'GET node/subcard/version-match': ofDevice({ query: v.object({ slotId: id }), reply: returns<{ match: OnOff }>() }),

  'GET node/toolingtest/mode': ofDevice({ reply }),
  'GET node/toolingtest/capacity-mode': ofDevice({ reply }),
  'GET node/toolingtest/net/data': ofDevice({ timeoutMs: 60_000, reply }),
  'POST node/toolingtest/net/operate': ofDevice(test),
} satisfies EndpointTable;

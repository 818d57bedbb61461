import * as v from 'valibot';
import type { CabinetLibraryEntry } from '../../../foundation/types/cabinet';
import type { OnDevice } from '../../../foundation/types/deviceKey';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns, returnsFile } from '../endpoint';
import { filledText, id, listOf } from '../fields';
import { LIBRARY_ENTRY } from '../records/cabinetShapes';
import { ids, pixels } from './ledFields';

/** The answer to an update. Cabinets that it does not name have taken the update. */
const updateReport = returns<{ failedCabinetIDs: number[] }>({ failedCabinetIDs: [0] });
const ofEntries = { body: v.object({ ids }), isInferred: true } as const;
const ofEntriesPerDevice = { ...ofEntries, body: v.object({ list: listOf({ sn: filledText, ids }) }) };
const virtualCabinet = { sn: filledText, name: filledText, width: pixels, height: pixels };

export const LIBRARY_ENDPOINTS = {
  /** Reads the cabinet libraries of all devices. */
  'GET vexhub/packet/list': ofServiceViaDevice({ reply: returns<OnDevice<CabinetLibraryEntry>[]>([LIBRARY_ENTRY]) }),
  /** The answer is the free space for the library, in bytes. */
  'GET cabinet/bcp/residual-space': ofDevice({ reply: returns<number>(0) }),
  /**
   * Uploads a file for cabinets. A library file (.bcp, .rcfgx) joins the library. Firmware (.zip, .rar, .brf, .vglcx)
   * goes into the cabinets.
   */
  'POST vexhub/cabinet/upgrade': ofServiceViaDevice({
    timeoutMs: 0,
    query: v.object({ sn: filledText, cabinetIDs: v.optional(ids) }),
    form: { files: ['file'] },
    reply: updateReport,
    isInferred: true,
  }),
  /**
   * Makes cabinets those of these library entries, in the version of the entry. Without `cabinetIDs` these are all that
   * the entries are made for.
   */
  'PUT cabinet/bcp/upgrade': ofDevice({
    ...ofEntries,
    body: v.object({ ids, cabinetIDs: v.optional(ids) }),
    reply: updateReport,
  }),
  'GET cabinet/bcp/export': ofDevice({ query: v.object({ id }), reply: returnsFile, isInferred: true }),
  'DELETE cabinet/bcp': ofDevice(ofEntries),
  'DELETE cabinet/rcfgx': ofDevice(ofEntries),
  'DELETE vexhub/bcp': ofServiceViaDevice(ofEntriesPerDevice),
  'DELETE vexhub/rcfgx': ofServiceViaDevice(ofEntriesPerDevice),
  'POST vexhub/virtual-cabinet': ofServiceViaDevice({ body: v.object(virtualCabinet), isInferred: true }),
  'PUT vexhub/virtual-cabinet': ofServiceViaDevice({ body: v.object({ id, ...virtualCabinet }), isInferred: true }),
  'DELETE vexhub/virtual-cabinet': ofServiceViaDevice(ofEntries),
} satisfies EndpointTable;

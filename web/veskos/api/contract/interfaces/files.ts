/*
 * Describes the download and upload of EDID and SDP files, and the deletion of SDP files.
 */
import * as v from 'valibot';
import { type EndpointTable, ofDevice, returnsFile } from '../endpoint';
import { id, listOf } from '../fields';

/**
 * Bare entries rather than a schema, so that they can be spread into an object or handed to
 * `listOf`.
 */
const ofInterface = { interfaceId: id };

/** The form of an upload. `interfaceIds` is the JSON text of a list of {interfaceId}. */
const upload = ofDevice({ timeoutMs: 60_000, form: { fields: ['interfaceIds'], files: ['file'] } });

/**
 * Deletion takes {interfaceId: 3} as well as [{interfaceId: 3}].
 */
export const INTERFACE_FILE_ENDPOINTS = {
  'GET interface/edid-file': ofDevice({
    query: v.object({ ...ofInterface, respondsType: v.optional(id) }),
    reply: returnsFile,
  }),
  'PUT interface/edid-file': upload,
  'GET interface/sdp-file': ofDevice({ query: v.object(ofInterface), reply: returnsFile }),
  'PUT interface/sdp-file': upload,
  'DELETE interface/sdp-file': ofDevice({
    body: v.union([listOf(ofInterface), v.object(ofInterface)]),
    isInferred: true,
  }),
} satisfies EndpointTable;

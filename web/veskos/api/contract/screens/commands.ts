/*
 * Declares the requests that switch, blend, select and query screens, each with the checks for its
 * body or query and, where an answer is read, the defaults that make it whole. Requests made with
 * `ofDevice` name screens by `screenId`, while those that go to the service, directly or via a
 * device, name them by guid. Fields that several requests share are declared once above the table.
 */
import * as v from 'valibot';
import { AudioMuteState, AudioSourceKind } from '../../../foundation/enums/audio';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { TakeDirection } from '../../../foundation/enums/presets';
import type { ScreenResources } from '../../../foundation/types/layer';
import type { SwitchEffect } from '../../../foundation/types/preset';
import { type EndpointTable, ofDevice, ofService, ofServiceViaDevice, returns } from '../endpoint';
import { between, filledText, id, listOf, onOff } from '../fields';
import { SCREEN_RESOURCES } from '../records/layerShapes';
import { KEY_TEXT, required } from '../records/shape';
import { guids, looseSwitch, ofDevices, switchEffect } from './fields';

/** The position of a screen's T-bar. `percent` is 0 or -1 while no move is under way. */
export interface TbarInfo {
  screenGuid: string;
  /**
   * The reply's shape puts 0 here if the number is missing. The value -1 occurs only in replies,
   * as the request to move the T-bar takes 0 to 100.
   */
  percent: number;
}

/**
 * One device's entry in the T-bar reply. Without `tBarInfos` it gets an empty list, and a T-bar
 * without `screenGuid` is dropped from that list by itself.
 */
interface TbarsOfDevice {
  sn: string;
  tBarInfos: TbarInfo[];
}

/**
 * Shared by freeze, ftb and cut, so a change here affects all three.
 */
const SWITCH_TIMEOUT_MS = 15_000;

const selection = listOf({ screenId: id, select: onOff });
/**
 * Kept as plain fields because the T-bar request spreads them and adds `percent`, while take uses
 * them as they are. A field added here reaches both requests. Only `screenGuid` must be present.
 */
const transition = {
  screenGuid: filledText,
  switchEffect: v.optional(switchEffect),
  swapEnable: v.optional(looseSwitch),
};

/**
 * `satisfies` checks the entries against `EndpointTable` but keeps the literal keys and the type
 * of each endpoint. In the T-bar reply `list` is required: `{ list: [] }` is a valid answer
 * without T-bars, but `{}` or a null list is unusable and does not pass for an empty one.
 */
export const SCREEN_COMMAND_ENDPOINTS = {
  'POST vexhub/screen/pgm-edit': ofService({ body: listOf({ screenGuid: filledText, pgmEdit: onOff, ...ofDevices }) }),
  'POST vexhub/screen/freeze': ofService({
    timeoutMs: SWITCH_TIMEOUT_MS,
    body: v.object({ freeze: onOff, screenGuidList: guids, ...ofDevices }),
  }),
  'POST vexhub/screen/ftb': ofService({
    timeoutMs: SWITCH_TIMEOUT_MS,
    body: v.object({
      ftb: v.object({ enable: onOff, time: v.optional(v.number()) }),
      screenGuidList: guids,
      ...ofDevices,
    }),
  }),

  'POST vexhub/screen/cut': ofService({
    timeoutMs: SWITCH_TIMEOUT_MS,
    body: listOf({
      screenGuid: filledText,
      screenId: v.optional(id),
      screenName: v.optional(v.string()),
      direction: v.enum(TakeDirection),
      swapEnable: v.optional(looseSwitch),
    }),
  }),
  'POST vexhub/screen/take': ofServiceViaDevice({ timeoutMs: 0, body: listOf(transition), isInferred: true }),
  /** Moves the T-bar. 100 completes the take, and 0 gives it up. */
  'POST vexhub/screen/tbar': ofServiceViaDevice({
    body: listOf({ ...transition, percent: between(0, 100) }),
    isInferred: true,
  }),
  'GET vexhub/screen/tbar': ofServiceViaDevice({
    query: v.object({ screenGuids: guids }),
    reply: returns<{ list: TbarsOfDevice[] }>({
      list: required([{ sn: '', tBarInfos: [{ screenGuid: KEY_TEXT, percent: 0 }] }]),
    }),
  }),
  'PUT screen/global/swap': ofDevice({ body: v.object({ enable: onOff }), isInferred: true }),
  'GET screen/global/switch-effect': ofDevice({ reply: returns<SwitchEffect>({ type: 0, time: 0 }) }),
  'PUT screen/global/switch-effect': ofDevice({ body: switchEffect, isInferred: true }),

  'PUT screen/select': ofDevice({ timeoutMs: 16_000, body: selection, isInferred: true }),
  'PUT screen/selected/preview': ofDevice({ body: selection, isInferred: true }),

  /**
   * Asks for the layer places of screens, and changes nothing.
   */
  'PUT screen/resource-layer': ofDevice({
    body: listOf({ screenId: id }),
    reply: returns<ScreenResources[]>([SCREEN_RESOURCES]),
  }),
  'POST vexhub/screen/resource-layer': ofService({ body: v.object({ screenGuidList: guids }), isInferred: true }),

  'POST vexhub/screen/audio': ofServiceViaDevice({
    body: listOf({
      screenGuid: filledText,
      audio: v.object({
        volume: v.number(),
        isMute: v.enum(AudioMuteState),
        source: listOf({ id, type: v.enum(AudioSourceKind), sceneType: v.enum(RegionFlag) }),
      }),
    }),
  }),
} satisfies EndpointTable;

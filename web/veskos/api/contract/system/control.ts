/*
 * Describes the requests for settings that belong to a device as a whole: the effect of switching
 * presets, source backup, genlock and dynamic range conversion. The preset effect and the genlock
 * body are borrowed from other contract files, so a change there reaches these requests too.
 */
import * as v from 'valibot';
import { SourceBackupSwitchMode } from '../../../foundation/enums/interface';
import { LayerSourceType } from '../../../foundation/enums/source';
import type { SwitchEffect } from '../../../foundation/types/preset';
import type { SourceBackupSetting } from '../../../foundation/types/sourceBackup';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { id, integer, listOf, onOff } from '../fields';
import { SYNCHRONISATION_ENDPOINTS } from '../nodes/synchronisation';
import { SOURCE_BACKUP } from '../records/interfaceShapes';
import { switchEffect } from '../screens/fields';

/**
 * Taken out by name so that the picklists below can allow only some of the source types.
 */
const { empty, input, crop } = LayerSourceType;

/**
 * The source in use may be `empty`, but a primary or backup source may not: a pair with
 * `primarySourceType: empty` is refused. `usingSourceId` is required even when the type in use is
 * `empty`. `primaryFirst` is optional for the whole setting, yet required in each pair.
 */
const sourceBackup = v.object({
  enable: onOff,
  primaryFirst: v.optional(onOff),
  backup: listOf({
    id: v.optional(id),
    parentId: v.optional(id),
    primarySourceId: id,
    primarySourceType: v.picklist([input, crop]),
    backupSourceId: id,
    backupSourceType: v.picklist([input, crop]),
    switchMode: v.enum(SourceBackupSwitchMode),
    usingSourceId: id,
    usingSourceType: v.picklist([empty, input, crop]),
    primaryFirst: onOff,
  }),
});

/** The settings of a whole device. */
export const SYSTEM_CONTROL_ENDPOINTS = {
  'GET system/ctrl/preset-switch-effect': ofDevice({ reply: returns<SwitchEffect>({ type: 0, time: 0 }) }),
  'PUT system/ctrl/preset-switch-effect': ofDevice({
    body: v.object({ ...switchEffect.entries, seq: v.optional(integer) }),
  }),

  'GET system/ctrl/source-backup': ofDevice({
    reply: returns<{ sourceBackup: SourceBackupSetting }>({ sourceBackup: SOURCE_BACKUP }),
    isInferred: 'path',
  }),
  'PUT system/ctrl/source-backup': ofDevice({ body: v.object({ sourceBackup }) }),

  'PUT system/ctrl/genlock': ofDevice({ body: SYNCHRONISATION_ENDPOINTS['PUT node/genlock'].body, isInferred: true }),
  'PUT system/ctrl/dynamic-rang-conversion': ofDevice({
    timeoutMs: 15_000,
    body: v.object({ dynamicRangConversion: v.object({ enable: onOff }) }),
  }),
  'POST system/ctrl/interface-source-reset': ofDevice({}),
} satisfies EndpointTable;

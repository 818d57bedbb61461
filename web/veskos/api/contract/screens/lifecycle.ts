/*
 * Describes the requests that find, create, rename, change and delete screens, as one table whose
 * keys join the HTTP method and the path. Normal screens are built from device serial numbers and
 * super screens from the guids of normal screens, so the two families have parallel entries and
 * share the small schemas above the table. The listing entries also give a sample reply built from
 * the record shapes.
 */
import * as v from 'valibot';
import { ScreenListOperationType, ScreenType } from '../../../foundation/enums/screen';
import type { DeviceScreenInfo, NormalScreenGroup, SuperScreenGroup } from '../../../foundation/types/screen';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf } from '../fields';
import { NORMAL_SCREEN, SCREEN_SHARE, SUPER_SCREEN } from '../records/screenShapes';
import { guids, keyBinding } from './fields';

/**
 * One listing passes this whole as its query and the other spreads its `entries` beside
 * `screenType`, so it has to stay a plain `v.object`.
 */
const ofProject = v.object({ projectId: v.optional(v.string()) });
const naming = v.object({ guid: filledText, name: filledText });
/**
 * Deletes normal and super screens alike. It always takes a list, even for a single guid.
 */
const deletion = v.object({ guidList: guids });
const operationType = v.enum(ScreenListOperationType);
/**
 * Used in shorthand, as `operationType` is, so the constant's name is also the field name in the
 * request: renaming it changes the body.
 */
const snList = v.array(filledText);

export const SCREEN_LIFECYCLE_ENDPOINTS = {
  'GET screen/detail': ofDevice({
    query: v.object({ screenId: v.optional(id), screenType: v.optional(v.enum(ScreenType)) }),
    reply: returns<{ list: DeviceScreenInfo[] }>({ list: [SCREEN_SHARE] }),
    isInferred: true,
  }),
  'GET vexhub/screen/normal-screen': ofServiceViaDevice({
    query: v.object({ ...ofProject.entries, screenType: v.optional(v.enum(ScreenType)) }),
    reply: returns<{ list: NormalScreenGroup[] }>({ list: [NORMAL_SCREEN] }),
    isInferred: true,
  }),
  'GET vexhub/screen/super-screen': ofServiceViaDevice({
    query: ofProject,
    reply: returns<{ list: SuperScreenGroup[] }>({ list: [SUPER_SCREEN] }),
    isInferred: true,
  }),

  'PUT screen/create': ofDevice({
    timeoutMs: 10_000,
    body: v.object({ guid: v.optional(v.string()), name: filledText, type: v.optional(v.enum(ScreenType)) }),
    isInferred: true,
  }),
  'POST vexhub/screen/normal-create': ofServiceViaDevice({
    body: v.object({
      snList,
      name: filledText,
      type: v.optional(v.enum(ScreenType)),
      keyBinding: v.nullish(keyBinding),
    }),
    isInferred: 'path',
  }),
  'POST vexhub/screen/normal-update-name': ofServiceViaDevice({ body: naming }),
  'POST vexhub/screen/normal-update': ofServiceViaDevice({
    body: v.object({ guid: filledText, list: listOf({ operationType, snList }) }),
  }),
  'POST vexhub/screen/normal-delete': ofServiceViaDevice({ body: deletion }),

  'POST vexhub/screen/super-create': ofServiceViaDevice({
    body: v.object({ guidList: guids, name: filledText, keyBinding: v.nullish(keyBinding) }),
  }),
  'POST vexhub/screen/super-update-name': ofServiceViaDevice({ body: naming }),
  'POST vexhub/screen/super-update': ofServiceViaDevice({
    body: v.object({ guid: filledText, list: listOf({ operationType, normalScreenGuidList: guids }) }),
  }),
  'POST vexhub/screen/super-delete': ofServiceViaDevice({ body: deletion }),
} satisfies EndpointTable;

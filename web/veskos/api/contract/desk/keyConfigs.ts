import * as v from 'valibot';
import { AreaCombination, ConfigAddType, ConsoleDeviceModel } from '../../../foundation/enums/deskConfig';
import { CommandCategory, ScreenNumber } from '../../../foundation/enums/keyArea';
import type {
  CustomBind,
  CustomConfig,
  CustomConfigEntry,
  CustomFunc,
  KeyConfig,
  KeyFunc,
  MusicMidiInfo,
} from '../../../foundation/types/deskConfig';
import { type EndpointTable, returns } from '../endpoint';
import { filledText, id, listOf, recordOf } from '../fields';
import { CONFIG_ENTRY, DESK_CONFIG } from '../records/deskShapes';
import { KEY_TEXT, optional } from '../records/shape';
import { ofDesk } from './addressees';

/** How many key configurations each console model can have, the default one included. */
export const MAX_CUSTOM_CONFIG_COUNT = 128;

// The texts of refusals that have no code of their own.
export const CONFIG_LIMIT_MESSAGE = `the number of configuration files cannot exceed ${MAX_CUSTOM_CONFIG_COUNT}`;
export const CONFIG_DAMAGED_MESSAGE = 'config file has err';

const deviceModel = v.enum(ConsoleDeviceModel);
const ofModel = v.object({ deviceModel });
const configIDs = v.array(id);

/** The part of a key configuration that is saved, on the service and in a file. */
export const configContent = v.object({
  configName: filledText,
  areaList: listOf({
    id: v.optional(id),
    areaFixId: v.enum(ScreenNumber),
    areaType: v.enum(CommandCategory),
    combination: v.optional(v.enum(AreaCombination)),
    keyList: v.array(recordOf<KeyConfig>()),
  }),
  keyFuncList: v.optional(v.array(recordOf<KeyFunc>())),
  customFuncs: v.optional(v.array(recordOf<CustomFunc>())),
  customBinds: v.optional(v.array(recordOf<CustomBind>())),
  musicMIDIInfos: v.optional(v.array(recordOf<MusicMidiInfo>())),
  resourceDir: v.optional(v.string()),
});

export const KEY_CONFIG_ENDPOINTS = {
  'GET vexhub/video-station/key/custom-config-list': ofDesk({
    query: ofModel,
    reply: returns<CustomConfigEntry[]>([CONFIG_ENTRY]),
  }),
  'GET vexhub/video-station/key/custom': ofDesk({
    query: v.object({ configID: id }),
    reply: returns<CustomConfig>(DESK_CONFIG),
  }),
  'POST vexhub/video-station/key/custom': ofDesk({
    body: v.object({ ...configContent.entries, addType: v.enum(ConfigAddType), deviceModel }),
    reply: returns<{ configID: number }>({ configID: 0 }),
  }),
  'PUT vexhub/video-station/key/custom': ofDesk({
    body: v.object({ ...configContent.entries, configID: id, deviceModel }),
  }),
  'DELETE vexhub/video-station/key/custom': ofDesk({ body: v.object({ configIDs }) }),
  'PUT vexhub/video-station/key/custom-config-attr': ofDesk({
    body: v.object({ configID: id, configName: filledText }),
  }),
  'GET vexhub/video-station/key/active-custom': ofDesk({ query: ofModel, reply: returns<CustomConfig>(DESK_CONFIG) }),
  'PUT vexhub/video-station/key/active-custom-config': ofDesk({ body: v.object({ configID: id, deviceModel }) }),
  /** Stores a picture for a key, and answers with its path. */
  'POST vexhub/video-station/key/image/import': ofDesk({
    form: { fields: ['srcPath', 'configID'] },
    reply: returns<string>(''),
  }),

  /**
   * Writes one file for each configuration into the folder `path`. A small console sees no folder of this computer, and
   * gives the addresses at which it serves the files.
   */
  'POST vexhub/video-station/key/custom/export': ofDesk({
    timeoutMs: 60_000,
    body: v.object({ configIDs, path: v.optional(filledText), deviceMode: deviceModel }),
    reply: returns<{ resPath?: string[] }>({ resPath: optional([KEY_TEXT]) }),
  }),
  'PUT vexhub/video-station/key/custom/import': ofDesk({
    timeoutMs: 0,
    body: v.object({ paths: v.array(filledText) }),
  }),
  'POST vexhub/video-station/key/custom/import-stream': ofDesk({ timeoutMs: 0, form: { files: ['configFile'] } }),

  /**
   * Looks for consoles of these models. They come as reports, not in the answer. The model ids are joined by commas.
   */
  'GET vexhub/console-list': ofDesk({ query: v.object({ modelIds: v.string() }) }),
  /**
   * Copies configurations to other consoles. The answer has code 0 even when some targets have failed, and lists these.
   */
  'POST vexhub/video-station/key/custom/configShare': ofDesk({
    timeoutMs: 0,
    body: v.object({
      configIDs,
      shareTarget: listOf({ deviceMode: deviceModel, uploadURL: filledText, targetIP: filledText }),
    }),
    reply: returns<{ targetIP: string; message: string }[]>([{ targetIP: KEY_TEXT, message: '' }]),
  }),
  /** Receives a configuration. The service of the console that shares it sends this request. */
  'POST vexhub/video-station/key/custom/configUpload': ofDesk({
    timeoutMs: 0,
    form: { files: ['configFile'] },
    isInferred: true,
  }),
  'GET vexhub/video-station/key/custom/localIP': ofDesk({ reply: returns<{ ips: string[] }>({ ips: [KEY_TEXT] }) }),
} satisfies EndpointTable;

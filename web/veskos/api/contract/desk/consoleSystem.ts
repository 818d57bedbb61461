import * as v from 'valibot';
import {
  EthernetPort,
  LightType,
  NetworkPortMode,
  ProductionTestCommand,
  SystemServiceAction,
  SystemServiceIndex,
} from '../../../foundation/enums/consoleSettings';
import { NeutralConfigMode, PowerMode } from '../../../foundation/enums/device';
import { DhcpMode } from '../../../foundation/enums/ports';
import type {
  ConsoleDateTime,
  EthernetSettings,
  FolderEntry,
  LightRecord,
} from '../../../foundation/types/consoleSettings';
import type { MvrSource } from '../../../foundation/types/consoleTests';
import type { NeutralEntry } from '../../../foundation/types/deviceSettings';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { address, filledText, id, integer, listOf, onOff, rgb } from '../fields';
import { CONSOLE_CLOCK, ETHERNET, LIGHT } from '../records/consoleShapes';
import { CONSOLE_READING, MVR_SOURCE } from '../records/consoleTestShapes';
import { KEY_TEXT, optional } from '../records/shape';
import { ofConsole } from './addressees';

const SLOW_TIMEOUT_MS = 10_000;

const ethernetPort = v.object({
  index: v.optional(v.enum(EthernetPort)),
  ip: address,
  netmask: address,
  gateway: address,
  dhcp: v.enum(DhcpMode),
});

/** The listing of the service's own documents, as XML text. */
const featureDescription = ofConsole({ reply: returns<string>(KEY_TEXT) });

export const CONSOLE_SYSTEM_ENDPOINTS = {
  'GET vexhub/feature-description': { ...featureDescription, isInferred: 'path' },
  'GET vexhub/video-station/system/config-file': featureDescription,
  'GET custom': ofDevice({ reply: returns<NeutralEntry>({ mode: NeutralConfigMode.factory, modelName: '' }) }),
  /** Lists a folder. The names in its path are joined by backslashes. */
  'GET vexhub/video-station/file/list': ofServiceViaDevice({
    timeoutMs: SLOW_TIMEOUT_MS,
    query: v.object({ dirPath: v.string() }),
    reply: returns<FolderEntry[]>([{ filePath: KEY_TEXT, isDir: false, size: 0, updateTime: 0 }]),
  }),

  'GET vexhub/video-station/peripheral/light': ofConsole({ reply: returns<LightRecord[]>([LIGHT]) }),
  'PUT vexhub/video-station/peripheral/light': ofConsole({
    timeoutMs: 5000,
    body: listOf({
      lightType: v.enum(LightType),
      mode: integer,
      index: id,
      onOff,
      position: integer,
      brightness: id,
      color: rgb,
    }),
  }),
  'GET vexhub/video-station/system/key-skin': ofConsole({ reply: returns<number>(0) }),
  'PUT vexhub/video-station/system/key-skin': ofConsole({ body: v.object({ id }) }),
  'PUT vexhub/video-station/key-mode': ofConsole({ body: v.object({ mode: integer }), isInferred: true }),

  'GET vexhub/video-station/system/datetime': ofConsole({ reply: returns<ConsoleDateTime>(CONSOLE_CLOCK) }),
  'PUT vexhub/video-station/system/datetime': ofConsole({
    timeoutMs: SLOW_TIMEOUT_MS,
    body: v.partial(
      v.object({ timestamp: id, timeZone: filledText, ntp: v.object({ enable: onOff, server: v.string() }) }),
    ),
    isInferred: true,
  }),
  'GET vexhub/video-station/system/ethernet': ofConsole({
    timeoutMs: SLOW_TIMEOUT_MS,
    reply: returns<{ ethernet: EthernetSettings }>({ ethernet: ETHERNET }),
  }),
  /** Sets the network. An address that is in use is refused, and the message is then that address. */
  'PUT vexhub/video-station/system/ethernet': ofConsole({
    timeoutMs: 30_000,
    body: v.object({
      ethernet: v.object({
        mode: v.enum(NetworkPortMode),
        infos: v.pipe(v.array(ethernetPort), v.minLength(1), v.maxLength(2)),
      }),
    }),
    reply: returns<{ ethernet?: EthernetSettings }>({ ethernet: optional(ETHERNET) }),
  }),
  /** Hands the console over to a maintenance or update service. */
  'PUT vexhub/video-station/system/service': ofConsole({
    body: v.object({ action: v.enum(SystemServiceAction), index: v.enum(SystemServiceIndex) }),
  }),

  'PUT vexhub/video-station/system/power': ofConsole({
    body: v.object({ mode: v.enum(PowerMode) }),
    isInferred: 'path',
  }),

  'GET vexhub/video-station/system/mvr-active-state': ofServiceViaDevice({}),
  'GET vexhub/video-station/system/mvr-state-list': ofConsole({
    timeoutMs: SLOW_TIMEOUT_MS,
    reply: returns<{ list: MvrSource[] }>({ list: [MVR_SOURCE] }),
  }),
  'PUT vexhub/video-station/system/mvr-src-switch': ofConsole({
    timeoutMs: SLOW_TIMEOUT_MS,
    body: v.object({ index: id }),
    isInferred: true,
  }),
  'PUT vexhub/video-station/agingtest/notify': ofConsole({
    timeoutMs: SLOW_TIMEOUT_MS,
    body: v.looseObject({ action: v.enum(ProductionTestCommand) }),
  }),
  'GET vexhub/video-station/agingtest/result': ofConsole({
    timeoutMs: SLOW_TIMEOUT_MS,
    query: v.object({ operationType: id }),
    reply: returns<object>(CONSOLE_READING),
  }),
} satisfies EndpointTable;

import * as v from 'valibot';
import { PluginKind, PluginPowerOption } from '../../../foundation/enums/plugins';
import type { PluginDetails } from '../../../foundation/types/deviceMaintenance';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { listOf } from '../fields';

const pluginType = v.enum(PluginKind);

/** The place of a device's resource assessment plug-in, and the digest of its file. */
export interface AssessPluginFile {
  url: string;
  md5: string;
}

export const PLUGIN_ENDPOINTS = {
  /** Finds the resource assessment plug-in. A device without one refuses. */
  'GET node/assess-plugin': ofDevice({ reply: returns<AssessPluginFile>() }),

  'GET plugin/details': ofDevice({ query: v.object({ pluginType }), reply: returns<PluginDetails>() }),
  'POST vexhub/plugin/power': ofServiceViaDevice({
    timeoutMs: 60_000,
    body: v.object({ options: listOf({ sn: v.string(), option: v.enum(PluginPowerOption), pluginType }) }),
    reply: returns<{ failSNList: (string | { sn: string })[] }>(),
  }),
  /** Upgrades companion plug-ins. `deviceConfigList` is the JSON text of a list of `UpgradeTarget`. */
  'POST vexhub/plugin/upgrade': ofServiceViaDevice({
    timeoutMs: 300_000,
    form: { fields: ['deviceConfigList'], files: ['file'] },
    isDestructive: true,
    isInferred: true,
  }),
  'POST plugin/upgrade/cancel': ofDevice({ body: v.object({ pluginType }), isDestructive: true }),
} satisfies EndpointTable;

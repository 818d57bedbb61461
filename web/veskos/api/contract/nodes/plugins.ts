import * as v from 'valibot';
import { isRecord } from '../../../../common/isRecord';
import { PluginKind, PluginPowerOption, type PluginState } from '../../../foundation/enums/plugins';
import type { PluginDetails } from '../../../foundation/types/deviceMaintenance';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { listOf } from '../fields';
import { choiceOf, ID, KEY_TEXT, optional, type Shape, shapeOf } from '../records/shape';

const pluginType = v.enum(PluginKind);

/** The place of a device's resource assessment plug-in, and the digest of its file. */
export interface AssessPluginFile {
  url: string;
  md5: string;
}

type FailedDevice = string | { sn: string };

const NAMED_DEVICE: Shape<{ sn: string }> = shapeOf({ sn: KEY_TEXT });
const FAILED_DEVICE = choiceOf<FailedDevice>((entry) => (isRecord(entry) ? NAMED_DEVICE : KEY_TEXT));

export const PLUGIN_DETAILS = shapeOf({
  /** The plug-ins of the device. No state is 0, so one without a state is not known. */
  plugins: [
    {
      type: ID as Shape<PluginKind>,
      status: ID as Shape<PluginState>,
      /** The progress of an upgrade, in per cent. */
      rate: optional(0),
    },
  ],
});

export const PLUGIN_ENDPOINTS = {
  /** A device without such a plug-in refuses. */
  'GET node/assess-plugin': ofDevice({
    reply: returns<AssessPluginFile>({ url: KEY_TEXT, md5: '' }),
    isInferred: 'path',
  }),

  'GET plugin/details': ofDevice({ query: v.object({ pluginType }), reply: returns<PluginDetails>(PLUGIN_DETAILS) }),
  'POST vexhub/plugin/power': ofServiceViaDevice({
    timeoutMs: 60_000,
    body: v.object({ options: listOf({ sn: v.string(), option: v.enum(PluginPowerOption), pluginType }) }),
    reply: returns<{ failSNList: FailedDevice[] }>({ failSNList: [FAILED_DEVICE] }),
  }),
  /** Upgrades companion plug-ins. `deviceConfigList` is the JSON text of a list of `UpgradeTarget`. */
  'POST vexhub/plugin/upgrade': ofServiceViaDevice({
    timeoutMs: 300_000,
    form: { fields: ['deviceConfigList'], files: ['file'] },
    isInferred: true,
  }),
  'POST plugin/upgrade/cancel': ofDevice({ body: v.object({ pluginType }) }),
} satisfies EndpointTable;

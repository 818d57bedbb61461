import { isSuccess } from '../../../api/client/serviceReply';
import { getAssessPlugin } from '../../../api/endpoints/plugins';
import { LayerAssessRuntime } from '../LayerAssessRuntime';
import { AssessPluginRegistry } from './AssessPluginRegistry';

/**
 * Loads the assessment plug-in of a device and tells it the state of the device. Call it when the device is first needed,
 * and again after a reconnection, because the device may have another plug-in by then. Nothing has to wait for it:
 * meanwhile, and when it gives false, the device service judges. The log then says why.
 */
export async function loadAssessPlugin(sn: string): Promise<boolean> {
  const runtime = LayerAssessRuntime.getInstance();
  const registry = AssessPluginRegistry.getInstance();
  runtime.registerDevice(sn);
  try {
    const reply = await getAssessPlugin({ sn });
    if (!isSuccess(reply)) throw new Error(`no plug-in: ${reply.code} ${reply.message}`);
    await registry.createDevice(sn).init(reply.data.url, reply.data.md5);
  } catch (error) {
    registry.getDevice(sn)?.cleanup();
    runtime.markPluginFailed(sn, error);
    return false;
  }
  runtime.markPluginReady(sn);
  return runtime.initAssessParam(sn);
}

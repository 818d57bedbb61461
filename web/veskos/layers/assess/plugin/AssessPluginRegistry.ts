import { installWindowDebugBridge } from './debugBridge';
import { ResourceAssessPlugin } from './ResourceAssessPlugin';

/** The assessment plug-ins of the page, one for each device. */
export class AssessPluginRegistry {
  private static instance?: AssessPluginRegistry;
  private readonly instances = new Map<string, ResourceAssessPlugin>();

  static getInstance(): AssessPluginRegistry {
    AssessPluginRegistry.instance ??= new AssessPluginRegistry();
    return AssessPluginRegistry.instance;
  }

  constructor() {
    installWindowDebugBridge(this);
  }

  /** Gives the plug-in of a device, which is made when there is none. This loads nothing. */
  createDevice(sn: string): ResourceAssessPlugin {
    const plugin = this.instances.get(sn) ?? new ResourceAssessPlugin(sn);
    this.instances.set(sn, plugin);
    return plugin;
  }

  /** Stops the plug-in of a device and forgets it. Gives false when there was none. */
  unregisterDevice(sn: string): boolean {
    this.instances.get(sn)?.cleanup();
    return this.instances.delete(sn);
  }

  clearAll(): void {
    for (const sn of this.getAllDeviceSns()) this.unregisterDevice(sn);
  }

  getDevice = (sn: string) => this.instances.get(sn);
  hasDevice = (sn: string) => this.instances.has(sn);
  getAllDeviceSns = () => [...this.instances.keys()];
}

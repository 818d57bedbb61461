import { existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs';
import { rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { DeviceBusinessState, DeviceOnlineState } from '../web/veskos/foundation/enums/device';
import { OnOff } from '../web/veskos/foundation/enums/screen';
import type { ServiceState } from './model/state';

/** Keeps the state on disk, so that a restarted console finds everything as it was, also after a kill. */
export class StateFile {
  private readonly path: string;
  private unsaved: ServiceState | undefined;
  private writing = Promise.resolve();

  constructor(
    folder: string,
    private readonly warn: (line: string) => void,
  ) {
    mkdirSync(folder, { recursive: true });
    this.path = join(folder, 'state.json');
  }

  load(seed: ServiceState): ServiceState {
    if (!existsSync(this.path)) return seed;
    try {
      return overlay(seed, JSON.parse(readFileSync(this.path, 'utf8')));
    } catch (error) {
      const aside = `${this.path}.damaged-${Date.now()}`;
      renameSync(this.path, aside);
      this.warn(`the saved state cannot be read (${(error as Error).message}); it is kept as ${aside}`);
      return seed;
    }
  }

  /** Saves the state. Changes that come during a write go to disk together, right after it. */
  save(state: ServiceState): void {
    if (!this.unsaved) this.writing = this.writing.then(() => this.write());
    this.unsaved = state;
  }

  flush = () => this.writing;

  private async write(): Promise<void> {
    if (!this.unsaved) return;
    const text = JSON.stringify(withoutVirtualDevices(this.unsaved));
    this.unsaved = undefined;
    try {
      await writeFile(`${this.path}.new`, text);
      await rename(`${this.path}.new`, this.path);
    } catch (error) {
      this.warn(`the state cannot be saved: ${(error as Error).message}`);
    }
  }
}

/** The state without virtual devices, which bring their own show when their processes are started. */
const withoutVirtualDevices = (state: ServiceState): ServiceState => ({
  ...state,
  devices: Object.fromEntries(Object.entries(state.devices).filter(([, { isVirtual }]) => !isVirtual)),
});

/** What a desk has from a console that is gone: what lies on its keys, and the wish that they do not act. */
const FORGOTTEN = { businessSnapshot: {}, panel: undefined, keyResponse: OnOff.on };

/**
 * Completes a saved state. Sections that an older file lacks come from the seed, and so do the addresses, which belong
 * to the run. Work that was under way ended with the last run, so every device starts free.
 */
function overlay(seed: ServiceState, saved: ServiceState): ServiceState {
  const devices = Object.entries(saved.devices).map(([sn, device]) => {
    const seeded = seed.devices[sn];
    const { ip } = (seeded ?? device).baseInfo;
    const baseInfo = {
      ...seeded?.baseInfo,
      ...device.baseInfo,
      ip,
      // A device that was restarting or switched off for a while has come back by now.
      ...(device.baseInfo.status === DeviceBusinessState.loading && { online: DeviceOnlineState.online }),
      status: DeviceBusinessState.businessFree,
      subStatus: [],
    };
    const all = { ...seeded, ...device, baseInfo, cardStates: undefined, works: [] };
    return [sn, all.desk ? { ...all, desk: { ...all.desk, ...FORGOTTEN } } : all];
  });
  const desk = { ...seed.desk, ...saved.desk, ...FORGOTTEN };
  const timecode = { ...seed.timecode, ...saved.timecode };
  return { ...seed, ...saved, desk, timecode, devices: { ...seed.devices, ...Object.fromEntries(devices) } };
}

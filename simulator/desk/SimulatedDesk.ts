import { ControlKind, KnobPushRodIndex } from '../../web/veskos/foundation/enums/desk';
import { FadeLever } from '../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory } from '../../web/veskos/foundation/enums/keyArea';
import { DataChangeCommandTag } from '../../web/veskos/foundation/enums/messages';
import type { KeyLight } from '../model/desk/keys/keyMeaning';
import { listLayerKeys, listPresetKeys, listScreenKeys, listSourceKeys } from '../model/desk/keys/objectKeys';
import { listObjects } from '../model/desk/keys/objectsOnKeys';
import { listPanelKeys } from '../model/desk/keys/panel';
import { hearsPress, sendCommand, useKey } from '../model/desk/keys/sendCommand';
import { withWholeSnapshot } from '../model/desk/keys/withWholeSnapshot';
import { findLever, getLever, TBAR, toTbarPercent, toTbarTravel } from '../model/desk/levers';
import type { Desk } from '../model/desk/sections';
import { refuse } from '../model/Refusal';
import type { ServiceState } from '../model/state';
import type { SimulatedService } from '../SimulatedService';
import { readCaptions } from './captions';
import type { DeskKey } from './deskKey';
import type { DeskView, KeyArea } from './deskView';
import { listFunctionKeys } from './functionKeys';
import { placeKeys } from './placeKeys';
import { readMovement } from './readMovement';

const KNOBS = { type: ControlKind.knob, first: KnobPushRodIndex.knob1, count: 4 } as const;
const FADERS = { type: ControlKind.pushRod, first: KnobPushRodIndex.pushRod1, count: 8 } as const;
type Bank = typeof KNOBS | typeof FADERS;

const listControls = ({ type, first, count }: Bank) =>
  Array.from({ length: count }, (_, offset) => ({ type, index: first + offset }));

const findDeskOf = ({ desk, devices }: ServiceState, sn: string) => (sn ? devices[sn]?.desk : desk);

/**
 * Hands and eyes at the service's own desk, or at a small console. It only tells the console what was pressed or moved:
 * a key lights when a snapshot says so. Knobs and faders are counted from 1.
 */
export class SimulatedDesk {
  /** The last snapshot from the console. The one in the saved state does not count: its console is gone. */
  private snapshot: Desk['businessSnapshot'] = {};
  private snapshotCount = 0;
  private lastSnapshotAtMs: number | undefined;
  private readonly watchers = new Set<() => void>();

  constructor(
    private readonly service: SimulatedService,
    /** The serial number of the small console. The service's own desk has none. */
    private readonly sn = '',
  ) {
    // The console sends a small console nothing twice, and may have sent its snapshot before anybody looked.
    if (sn) this.snapshot = this.desk.businessSnapshot;
    service.watch((state, stateBefore) => {
      const [desk, before] = [findDeskOf(state, sn), findDeskOf(stateBefore, sn)];
      // A small console also shows names of its switcher, which no snapshot repeats.
      if (!desk || (desk === before && (!sn || state.devices === stateBefore.devices))) return;
      // Every snapshot is a new object, also one that repeats the last, so it is counted.
      if (desk.businessSnapshot !== before?.businessSnapshot) {
        this.snapshot = desk.businessSnapshot;
        this.snapshotCount++;
        this.lastSnapshotAtMs = Date.now();
      }
      this.tellWatchers();
    });
  }

  private get desk(): Desk {
    return findDeskOf(this.service.state, this.sn) ?? refuse(`${this.sn} is no small console`);
  }

  /** Says that the desk is ready, upon which the console sends it everything. */
  connect(): void {
    const command = { command: Number(DataChangeCommandTag.miniConsoleReady), index: 0 };
    const deviceSN = this.service.state.devices[this.sn]?.miniBinding?.switcherSn;
    this.service.cause(this.anySn, 'deskCommand', deviceSN ? { ...command, payload: { deviceSN } } : command);
  }

  /** Presses a key, named by its position or its label, and lets it go. */
  press(area: KeyArea, name: number | string): void {
    this.use(area, name, false);
  }

  /** Presses a key for long. A key without a second command then does what a short press does. */
  hold(area: KeyArea, name: number | string): void {
    this.use(area, name, true);
  }

  private use(area: KeyArea, name: number | string, isHeld: boolean): void {
    const key =
      this.listKeys()[area].find(({ position, label }) => position === name || label === name) ??
      refuse(`the desk has no key "${name}" among its ${area}`);
    this.service.happen((step) => {
      const owner = this.sn ? step.getDevice(this.sn) : null;
      const used = { step, owner, desk: owner?.desk ?? step.state.desk };
      const command = isHeld ? (key.holdCommand ?? key.command) : key.command;
      if (!hearsPress(used.desk, command)) return;
      if (area !== 'functions') useKey(used, key, key.position, isHeld);
      else if (command !== undefined) sendCommand(used, { command, index: key.position });
    });
  }

  /** Turns a knob by whole steps, or by a fraction of its range at a speed of steps a frame. Left is negative. */
  turnKnob(knob: number, turn: number, frameValue?: number): void {
    this.moveControl(KNOBS, knob, turn, frameValue);
  }

  /** Takes the frames by which a page that draws the knobs and faders sends their movements. */
  receive(message: Uint8Array): void {
    const movement = readMovement(message);
    if (movement && this.anySn) this.service.cause(this.anySn, 'moveControl', movement);
  }

  pushFader(fader: number, percent: number): void {
    this.moveControl(FADERS, fader, percent);
  }

  /** Moves the T-bar to this height. One transition goes up to 100, and the next one down to 0. */
  moveTbar(percent: number): void {
    const tbar = getLever(this.desk, TBAR);
    this.service.cause(this.anySn, 'moveTbar', { percent: toTbarTravel(tbar, percent) });
  }

  /** The keys of an area that are lit, by label. */
  readLitKeys(area: KeyArea): Record<string, KeyLight> {
    const lit = this.listKeys()[area].filter(({ light }) => light !== 'off');
    return Object.fromEntries(lit.map(({ label, light }) => [label, light]));
  }

  read(): DeskView {
    const { desk } = this;
    const { snapshot, snapshotCount, lastSnapshotAtMs } = this;
    const isEmpty = [snapshot.screens, snapshot.layers, snapshot.inputs, snapshot.presets].every((all) => !all?.length);
    const findBinding = (control: { type: ControlKind; index: number }) =>
      desk.midiBindings.find(({ type, index }) => type === control.type && index === control.index)?.unique;
    return {
      name: this.service.state.devices[this.sn]?.baseInfo.deviceName,
      snapshotCount,
      lastSnapshotAtMs,
      darkness: isEmpty ? this.explainDarkness() : undefined,
      keys: this.listKeys(),
      captions: readCaptions(snapshot),
      knobs: (this.sn ? [] : listControls(KNOBS)).map((knob) => ({ boundTo: findBinding(knob) })),
      faders: this.listFaders().map((fader) => ({
        boundTo: findBinding(fader),
        percent: findLever(desk, fader)?.percent ?? 0,
      })),
      tbarPercent: toTbarPercent(getLever(desk, TBAR)),
    };
  }

  /** The faders of the desk. A small console has one lever, which may be a fader in place of the T-bar. */
  private listFaders() {
    const faders = listControls(FADERS);
    if (!this.sn) return faders;
    return this.service.state.devices[this.sn]?.baseInfo.fadeLever === FadeLever.fader ? faders.slice(0, 1) : [];
  }

  private explainDarkness(): DeskView['darkness'] {
    const { miniBinding } = this.service.state.devices[this.sn] ?? {};
    if (miniBinding && !(miniBinding.uuid && miniBinding.switcherSn)) return 'unbound';
    return this.snapshotCount === 0 ? 'noSnapshot' : 'emptySnapshot';
  }

  /** Calls the watcher whenever `read` may give something new. */
  watch(watcher: () => void): () => void {
    this.watchers.add(watcher);
    return () => this.watchers.delete(watcher);
  }

  /** A serial number for incidents. Any device without a desk of its own stands for the service's desk. */
  private get anySn(): string {
    if (this.sn) return this.sn;
    return Object.values(this.service.state.devices).find(({ desk }) => !desk)?.baseInfo.sn ?? '';
  }

  private listKeys(): Record<KeyArea, DeskKey[]> {
    if (this.sn) return this.listSmallKeys();
    return {
      screens: placeKeys(listScreenKeys(this.snapshot)),
      layers: placeKeys(listLayerKeys(this.snapshot)),
      sources: placeKeys(listSourceKeys(this.snapshot)),
      presets: placeKeys(listPresetKeys(this.snapshot)),
      functions: listFunctionKeys({ ...this.service.state.desk, businessSnapshot: this.snapshot }),
    };
  }

  /** The keys of a small console, which places some objects itself and has few functions. */
  private listSmallKeys(): Record<KeyArea, DeskKey[]> {
    const desk = withWholeSnapshot(this.desk, this.service.state.devices);
    const modes = new Set(listPanelKeys(desk).map(({ entry }) => entry?.keyMode));
    const list = (areaType: CommandCategory) => placeKeys(listObjects(desk, areaType));
    return {
      screens: list(CommandCategory.screen),
      layers: list(CommandCategory.layer),
      sources: list(CommandCategory.input),
      presets: list(CommandCategory.preset),
      functions: listFunctionKeys(desk, (key) => modes.has(key)),
    };
  }

  private moveControl(bank: Bank, number: number, value: number, frameValue?: number): void {
    const control = listControls(bank)[number - 1] ?? refuse(`the desk has no ${ControlKind[bank.type]} ${number}`);
    this.service.cause(this.anySn, 'moveControl', { ...control, value, frameValue });
  }

  private tellWatchers(): void {
    for (const watcher of this.watchers) watcher();
  }
}

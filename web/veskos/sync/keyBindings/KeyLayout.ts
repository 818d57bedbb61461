import { CommandCategory } from '../../foundation/enums/keyArea';
import type { PanelInputRecord, PanelLayerRecord } from '../../foundation/types/businessSnapshot';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { DataChangeManager } from '../DataChangeManager';
import { AREA_OF_SOURCE_TAB } from '../payload/additionInfos';
import { getLayerOriginId } from './layerOriginId';
import type { TemporaryBinding } from './temporaryBindings';

/**
 * For so many milliseconds after the operator has chosen a key, that choice wins over the habit, which may not know of
 * it yet.
 */
export const FRESH_TEMP_BINDING_WINDOW = 5000;

const { screen, layer, input, preset } = CommandCategory;

/** The areas under which the sources of a device may be filed. Their ids are told apart by their type. */
const SOURCE_AREAS: readonly CommandCategory[] = Object.values(AREA_OF_SOURCE_TAB);

/** Where the habit and the operator's latest choices put each object of the open project. */
export class KeyLayout {
  /** The bindings of the habit, by area and object id. */
  private readonly bindings = new Map<string, KeyPositionBinding[]>();
  /** The presets' bindings that name keys. */
  readonly presetBindings: KeyPositionBinding[] = [];

  constructor(
    bindings: readonly KeyPositionBinding[],
    private readonly temporaries: readonly TemporaryBinding[],
    readonly projectId: string,
    private readonly awaitedLayers: readonly { originId: string }[] = [],
    readonly loadingSnList: readonly string[] = [],
  ) {
    for (const binding of bindings) {
      if (!projectId || String(binding.projectId) !== projectId) continue;
      const area = SOURCE_AREAS.includes(binding.businessType) ? input : binding.businessType;
      const key = `${area} ${binding.businessId}`;
      const named = this.bindings.get(key);
      if (named) named.push(binding);
      else this.bindings.set(key, [binding]);
      if (binding.businessType === preset && binding.positions?.length) this.presetBindings.push(binding);
    }
  }

  /**
   * The keys of a screen. An empty list: the habit keeps it off every key. Nothing: no habit and no operator has said
   * where it lies.
   */
  getScreenKeys(uid: string): number[] | undefined {
    const [binding] = this.list(screen, uid);
    if (binding?.positions?.length) return binding.positions;
    return this.findTemporary(screen, uid, this.projectId)?.positions ?? (binding && []);
  }

  getLayerKeys(record: PanelLayerRecord): number[] | undefined {
    const held = this.getHabitLayerKeys(record);
    const chosen = this.findLayerTemporary(record);
    if (!held || !chosen) return held ?? chosen?.positions;
    const isFresh = performance.now() - chosen.createTime < FRESH_TEMP_BINDING_WINDOW;
    return isFresh && chosen.positions[0] !== held[0] ? chosen.positions : held;
  }

  /** Whether this may be the layer that is being made for a key of its region. */
  mayBeAwaited(record: PanelLayerRecord): boolean {
    const origin = getLayerOriginId(record);
    return this.awaitedLayers.some(({ originId }) => originId === origin);
  }

  getHabitLayerKeys(record: PanelLayerRecord): number[] | undefined {
    const origin = getLayerOriginId(record);
    const binding = this.list(layer, record.id).find(
      ({ originId, expandField, positions }) => (originId === origin || expandField === origin) && positions?.length,
    );
    return binding?.positions ?? undefined;
  }

  findLayerTemporary(record: PanelLayerRecord): TemporaryBinding | undefined {
    return this.findTemporary(layer, record.id, getLayerOriginId(record));
  }

  /** The keys of a layer by a custom habit, which may also name a layer by its device alone. */
  getDeviceLayerKeys({ id, deviceSn }: PanelLayerRecord): number[] {
    return this.list(layer, id).find(({ originId, hide }) => originId === deviceSn && !hide)?.positions ?? [];
  }

  getInputKeys({ id, type, deviceSn }: PanelInputRecord): number[] {
    const isOfRecord = (binding: KeyPositionBinding) =>
      binding.originId === deviceSn && binding.businessDetailType === type;
    return this.list(input, id).find(isOfRecord)?.positions ?? [];
  }

  /**
   * The keys of a preset. Nothing for one that lies on none, and for a hidden one whose key another preset has taken.
   * The service may keep a preset without keys, and it could then never be loaded from the desk.
   */
  getPresetKeys(serial: number): number[] | undefined {
    const { positions, hide } = this.list(preset, serial).find((binding) => binding.positions?.length) ?? {};
    const isTaken = (key: number) => this.presetBindings.some((other) => !other.hide && other.positions?.includes(key));
    return !positions || (hide && positions.some(isTaken)) ? undefined : positions;
  }

  private list(area: CommandCategory, id: string | number): readonly KeyPositionBinding[] {
    return this.bindings.get(`${area} ${id}`) ?? [];
  }

  private findTemporary(area: CommandCategory, id: string | number, origin: string) {
    return this.temporaries.find(
      ({ businessType, businessId, originId, positions }) =>
        businessType === area && businessId === String(id) && originId === origin && positions.length > 0,
    );
  }
}

export const readKeyLayout = ({ model, state, projectId }: DataChangeManager) =>
  new KeyLayout(
    model.getActiveHabitConfig()?.keyPositions ?? [],
    state.temporaryBindingData,
    projectId,
    state.awaitedLayers,
    model.getPanelModel().loadingSnList,
  );

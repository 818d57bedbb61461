import { createSetting } from '../../../../kit/form/createSetting';
import type { Edit, Pace, Setting } from '../../../../kit/form/setting';
import { toast } from '../../../../kit/toast/toast';
import { repeatChange } from '../../../../veskos/api/changes/repeatChange';
import type { Failure, LayerReply } from '../../../../veskos/api/client/serviceReply';
import { changeNamed } from '../../../../veskos/device/reports/listChanges';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import { describeRefusal } from '../../../messages/describeRefusal';
import { formatMessage, type PageMessageId } from '../../../messages/lookup';
import { findLayerObstacle } from './obstacles';
import { changeSection, doubtLayers, numberRequest, useSwitcherStore } from './switcherStore';

/** The part of a request about one layer: its id, and the field as the layer's record has it. */
export type LayerEntry<Field extends keyof LayerRecord> = { layerId: number } & Pick<LayerRecord, Field>;

interface LayerSettingOptions<Field extends keyof LayerRecord> {
  /** Sends one request for all layers of a gesture, such as `PUT layers/border`. The headers number it. */
  send(device: DeviceRecord, entries: LayerEntry<Field>[], headers: { seq: number }): Promise<LayerReply>;
  /**
   * Runs before each request, for example to ask whether there are resources. It tells the operator why it gives false.
   */
  check?(device: DeviceRecord, entries: LayerEntry<Field>[]): Promise<boolean>;
  /** Why this field of a layer cannot be changed, besides what forbids every change of a layer. */
  findObstacle?(layer: LayerRecord): string | undefined;
  pace?: Pace;
}

/** Names a layer until its id goes to another one. */
export function nameLayer(sn: string, { layerId, layerIdObj }: Pick<LayerRecord, 'layerId' | 'layerIdObj'>): string {
  const { exchanges } = useSwitcherStore.getState();
  return `layer ${layerId} ${sn} ${exchanges[layerIdObj.screenGuid] ?? 0} ${exchanges[layerId] ?? 0}`;
}

/** Finds the layer that has this name, if there still is one. */
export function findNamedLayer(name: string): LayerRecord | undefined {
  const { device, layers } = useSwitcherStore.getState();
  return layers.find((layer) => nameLayer(device?.sn ?? '', layer) === name);
}

/**
 * Makes the setting for one field of the layers in a preview, such as their window or border. After a take, a cut or
 * the load of a preset, other layers may have the ids of those that a gesture holds. So the gesture then sends nothing
 * more.
 */
export function layerSetting<Field extends keyof LayerRecord>(
  field: Field,
  { send, check, findObstacle, pace }: LayerSettingOptions<Field>,
): Setting<LayerRecord, LayerRecord[Field]> {
  const snOf = () => useSwitcherStore.getState().device?.sn ?? '';
  const nameOf = (layer: LayerRecord) => nameLayer(snOf(), layer);

  const toEntries = (edits: readonly Edit<LayerRecord, LayerRecord[Field]>[]) =>
    edits.map(({ thing, value }) => ({ layerId: thing.layerId, [field]: value }) as LayerEntry<Field>);

  const drawing = (edits: readonly Edit<LayerRecord, LayerRecord[Field]>[]) => (layers: readonly LayerRecord[]) =>
    changeNamed(layers, 'layerId', toEntries(edits), (layer, entry) => ({ ...layer, [field]: entry[field] }));

  return createSetting<LayerRecord, LayerRecord[Field], Failure | PageMessageId>({
    read: (layer) => layer[field],
    nameOf,
    receiverOf: snOf,
    track(layer) {
      const name = nameOf(layer);
      return { key: name, find: () => findNamedLayer(name) };
    },
    watch: (_, onChange) => useSwitcherStore.subscribe(onChange),
    findObstacle: (layer) => findLayerObstacle(layer) ?? findObstacle?.(layer),
    draw: (edits) => changeSection('layers', drawing(edits)),
    async check(sn, edits) {
      const { device } = useSwitcherStore.getState();
      return device?.sn === sn && (!check || (await check(device, toEntries(edits))));
    },
    async send(sn, edits, repetition) {
      const { device, layers } = useSwitcherStore.getState();
      // Nothing is sent once another switcher has come in its place.
      if (!device || device.sn !== sn) return undefined;
      // The console may have locked a layer during the check.
      const asked = layers.filter(({ layerId }) => edits.some(({ thing }) => thing.layerId === layerId));
      const obstacle = asked.map(findLayerObstacle).find(Boolean);
      if (obstacle) return obstacle;
      return repeatChange(() => send(device, toEntries(edits), { seq: numberRequest(drawing(edits)) }), repetition);
    },
    tellRefusal(_, refusal) {
      toast.error(typeof refusal === 'string' ? formatMessage({ id: refusal }) : describeRefusal(refusal));
    },
    readBack: doubtLayers,
    pace,
  });
}

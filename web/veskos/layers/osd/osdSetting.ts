// The settings of the texts, the clock and the weather on a screen. The console changes them in no other way.

import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import type { Change, Setting } from '../../../kit/form/setting';
import { sendOnce } from '../../api/changes/confirmChange';
import type { OsdChange } from '../../api/contract/layers/attributes';
import { putLayersOsdComponent } from '../../api/endpoints/layers';
import { OsdType } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { LayerRecord } from '../../foundation/types/layer';
import type { LayerOsd, OsdComponent } from '../../foundation/types/osd';
import { type LayerRef, refTo } from '../actions/layerRefs';
import { type LayerEntry, layerSetting } from '../attributes/layerSetting';
import type { EditorLayer } from '../editorTypes';
import { listComponents } from './listComponents';

const EMPTY: LayerOsd = { osdType: OsdType.TEXT, osdInfo: {} };

function withComponents(osd: LayerOsd | undefined, change: (held: OsdComponent) => OsdComponent): LayerOsd {
  const { osdInfo, ...others } = osd ?? EMPTY;
  const components = (osdInfo.text?.components ?? []).map(change);
  return { ...others, osdInfo: { ...osdInfo, text: { components } } };
}

/**
 * The part of a layer's components that gestures are changing. That alone is sent, so that others keep what they have
 * set.
 */
interface Hold {
  componentId: number;
  fields: Set<keyof OsdComponent>;
}

const inHand = new Map<LayerRef, readonly Hold[]>(); // @owner view

type OsdEntry = { layerId: number; componentId?: number; changedValue: OsdChange };

function toEntries(sn: string, layer: LayerEntry<'osd'>): OsdEntry[] {
  const { layerId } = layer;
  const components = listComponents(layer);
  if (components.length === 0) return [{ layerId, changedValue: { components: [] } }];
  const holds = inHand.get(refTo({ sn, layerId }));
  return components.flatMap(({ componentId, ...whole }): OsdEntry[] => {
    if (!holds) return [{ layerId, componentId, changedValue: whole }];
    const fields = holds.flatMap((hold) => (hold.componentId === componentId ? [...hold.fields] : []));
    const changed = Object.entries(whole).filter(([field]) => fields.some((held) => held === field));
    return changed.length > 0 ? [{ layerId, componentId, changedValue: Object.fromEntries(changed) }] : [];
  });
}

/** The whole content of OSD layers, as a setting. */
export const osdSetting = layerSetting('osd', {
  send: (layers, device) =>
    putLayersOsdComponent(
      layers.flatMap((layer) => toEntries(device.sn, layer)),
      device,
    ),
});

/** Deletes all texts of a layer. The layer itself stays. */
export const clearOsd = (layer: EditorLayer) =>
  osdSetting.set([layer], (osd) => ({ ...(osd ?? EMPTY), osdInfo: { ...osd?.osdInfo, text: { components: [] } } }));

/** Makes a setting of one component of an OSD layer. */
export function componentSetting(componentId: number): Setting<EditorLayer, OsdComponent> {
  const toWhole =
    (change: Change<EditorLayer, OsdComponent>, { fields }: Hold): Change<EditorLayer, LayerOsd | undefined> =>
    (osd, layer) =>
      withComponents(osd, (held) => {
        if (held.componentId !== componentId) return held;
        const changed = change(held, layer);
        for (const field of Object.keys(changed) as (keyof OsdComponent)[]) {
          if (!isEqual(changed[field], held[field])) fields.add(field);
        }
        return changed;
      });

  function take(layers: readonly EditorLayer[]) {
    const hold: Hold = { componentId, fields: new Set() };
    const refs = layers.map(refTo);
    for (const ref of refs) inHand.set(ref, [...(inHand.get(ref) ?? []), hold]);
    function release(): void {
      for (const ref of refs) {
        const left = (inHand.get(ref) ?? []).filter((held) => held !== hold);
        if (left.length > 0) inHand.set(ref, left);
        else inHand.delete(ref);
      }
    }
    return { hold, release };
  }

  return {
    ...osdSetting,
    nameOf: (layer) => `${osdSetting.nameOf(layer)} ${componentId}`,
    // The fields of a component that is gone show nothing until they are no longer drawn.
    read: (layer) => listComponents(layer).find((held) => held.componentId === componentId) ?? ({} as OsdComponent),
    begin(layers) {
      const { hold, release } = take(layers);
      const { move, end, cancel } = osdSetting.begin(layers);
      return {
        move: (change) => move(toWhole(change, hold)),
        end: () => end().finally(release),
        cancel() {
          cancel();
          void end().finally(release);
        },
      };
    },
    set(layers, change) {
      const { hold, release } = take(layers);
      return osdSetting.set(layers, toWhole(change, hold)).finally(release);
    },
  };
}

/** The place that the device has for the first component of each layer. */
const toldPlaces = new WeakMap<LayerRef, Point>();

const readPlace = (layer: Pick<LayerRecord, 'osd'>): Point => listComponents(layer)[0]?.position ?? { x: 0, y: 0 };

/**
 * The place of all components together, as a setting. The device is told once how far they have come. When it does not
 * answer that, nobody knows where they are, and it is told the place of each.
 */
const offsetSetting = layerSetting('osd', {
  pace: 'end',
  async send(layers, device) {
    const moves = layers.map((layer) => {
      const ref = refTo({ sn: device.sn, layerId: layer.layerId });
      return { layer, ref, from: toldPlaces.get(ref), to: readPlace(layer) };
    });
    const request = putLayersOsdComponent(
      moves.flatMap(({ layer, from, to }): OsdEntry[] => {
        const { layerId } = layer;
        if (from) return [{ layerId, changedValue: { offset: { x: to.x - from.x, y: to.y - from.y } } }];
        return listComponents(layer).map(({ componentId, position }) => {
          return { layerId, componentId, changedValue: { position } };
        });
      }),
      device,
    );
    const failure = await sendOnce(request);
    for (const { ref, to } of moves) {
      // After a refusal, a drag that has begun meanwhile still has the whole way to go.
      if (!failure) toldPlaces.set(ref, to);
      else if (failure.code === ReplyCode.failure) toldPlaces.delete(ref);
    }
    return request;
  },
});

/** Begins a drag of components on the canvas: of one, or of all without an id. */
export function holdComponents(layer: EditorLayer, componentId: number | undefined) {
  const starts = new Map(listComponents(layer).map((held) => [held.componentId, held.position]));
  const shift = (held: OsdComponent, by: Point): OsdComponent => {
    const { x, y, width, height }: Rectangle = starts.get(held.componentId) ?? held.position;
    return { ...held, position: { x: x + by.x, y: y + by.y, width, height } };
  };
  if (componentId !== undefined) {
    const gesture = componentSetting(componentId).begin([layer]);
    return { ...gesture, move: (by: Point) => gesture.move((held) => shift(held, by)) };
  }
  toldPlaces.set(refTo(layer), readPlace(layer));
  const gesture = offsetSetting.begin([layer]);
  return { ...gesture, move: (by: Point) => gesture.move((osd) => withComponents(osd, (held) => shift(held, by))) };
}

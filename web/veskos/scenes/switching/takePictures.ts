// What the programme window shows while a look goes on air. The layer lists change only when the devices are done.
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SwitchEffectType } from '../../foundation/enums/presets';
import { listStayingOsd } from '../../foundation/enums/stayingOsd';
import type { SwitchEffect } from '../../foundation/types/preset';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { PVW_BIT } from '../list/presetLook';
import { isTakeFadeLayer } from './switchTargets';
import { type LookChange, type ScreenTransition, type TransitionTiming, transitionsAtom } from './transitions';

const { PGM, PVW } = RegionFlag;

export const durationOf = ({ type, time }: SwitchEffect) => (type === SwitchEffectType.CUT ? 0 : time);

export const timedFromNow = (durationMs: number) =>
  ({ kind: 'timed', startedAtMs: performance.now(), durationMs }) satisfies TransitionTiming;

/** Gives the id that a layer has in the other region. It keeps its number. */
export const toRegionId = (layerId: number, region: RegionFlag) =>
  region === PVW ? layerId | PVW_BIT : layerId & ~PVW_BIT;

/** Gives layers as they are in the other region. A cut layer and its fill layer still name each other. */
export function buildTargetSceneLayers(sourceLayers: readonly EditorLayer[], targetSceneType: RegionFlag) {
  const changing = new Set(sourceLayers.map(({ sn, layerId }) => `${sn} ${layerId}`));
  return sourceLayers.map((layer): EditorLayer => {
    const toTarget = (id: number) => (changing.has(`${layer.sn} ${id}`) ? toRegionId(id, targetSceneType) : id);
    return {
      ...layer,
      layerId: toTarget(layer.layerId),
      cutId: toTarget(layer.cutId),
      fillId: toTarget(layer.fillId),
      layerIdObj: { ...layer.layerIdObj, sceneType: targetSceneType },
    };
  });
}

const listOsdKept = (snList: readonly string[], onAir: readonly EditorLayer[], coming: readonly EditorLayer[]) =>
  snList.flatMap((sn) => {
    const isOwn = (layer: EditorLayer) => layer.sn === sn;
    return listStayingOsd(onAir.filter(isOwn), coming.filter(isOwn));
  });

/**
 * The picture of a take on some devices of a screen: their preview comes in, or the layers of a preset that they load.
 * The other devices keep what `before` has for them.
 */
export function buildTakeLayers(
  guid: string,
  snList: readonly string[],
  before?: LookChange,
  loaded?: readonly EditorLayer[],
): LookChange {
  const { layerList, screenListModel } = useEditorStore.getState();
  const type = findScreenByGuid(guid, screenListModel)?.type;
  const changing = loaded ? snList : snList.filter((sn) => isTakeFadeLayer(sn, type));
  const outgoing = before?.outgoing ?? getScreenLayers(guid, layerList, [PGM]);
  const staying = (before?.incoming ?? outgoing).filter(({ sn }) => !changing.includes(sn));
  const coming = loaded ?? getScreenLayers(guid, layerList, [PVW]).filter(({ sn }) => changing.includes(sn));
  const kept = listOsdKept(changing, outgoing, coming);
  return { outgoing, incoming: [...staying, ...buildTargetSceneLayers(coming, PGM), ...kept] };
}

/** The picture of a take with swap, in which the preview gets what was on air. */
export function buildSwapTakeLayers(guid: string, snList: readonly string[]): Omit<ScreenTransition, 'timing'> {
  const { layerList } = useEditorStore.getState();
  const outgoing = getScreenLayers(guid, layerList, [PVW]);
  const onAir = getScreenLayers(guid, layerList, [PGM]);
  const kept = listOsdKept(snList, onAir, outgoing);
  const going = onAir.filter((layer) => snList.includes(layer.sn) && !kept.includes(layer));
  const staying = outgoing.filter(({ sn }) => !snList.includes(sn));
  const preview = { outgoing, incoming: [...staying, ...buildTargetSceneLayers(going, PVW)] };
  return { ...buildTakeLayers(guid, snList), preview };
}

/** The pictures of one take, T-bar move or load. It takes away only its own, and not those that replaced them. */
export class TakePictures {
  private readonly shown = new Map<string, ScreenTransition>();

  get(guid: string): ScreenTransition | undefined {
    return this.shown.get(guid);
  }

  show(guid: string, transition: ScreenTransition): void {
    this.shown.set(guid, transition);
    transitionsAtom.set({ ...transitionsAtom.get(), [guid]: transition });
  }

  /** Gives the pictures that have one timing another one. */
  retime(timing: TransitionTiming, now: TransitionTiming): void {
    for (const [guid, picture] of this.shown)
      if (picture.timing === timing) this.show(guid, { ...picture, timing: now });
  }

  clear(): void {
    const all = Object.entries(transitionsAtom.get());
    const others = all.filter(([guid, transition]) => transition !== this.shown.get(guid));
    this.shown.clear();
    if (others.length < all.length) transitionsAtom.set(Object.fromEntries(others));
  }
}

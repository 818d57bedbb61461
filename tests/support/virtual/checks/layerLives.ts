// Which layer an id of a device names. Devices give the id of a deleted layer to the next new one, and exchange the ids
// of a whole screen with each switch, so an id alone does not tell which layer an operator has meant.
import { isEqual } from '../../../../web/common/isEqual';
import type { LayerRecord } from '../../../../web/veskos/foundation/types/layer';
import { A, B } from '../../showBench';
import type { Change } from '../virtualService';

/** Requests that change layers, and leave them the layers that they are. */
const EDIT = /^(PUT|POST) (vexhub\/)?layers\/(?!create|copy|clear)/;
/** Picking a colour shows a cursor and changes no layer. */
const PICK = 'PUT layers/cutout/color';
/** Requests of the page that make layers. What follows on them belongs to the same press. */
const CREATION = /^PUT layers\/(create|copy)$/;

export const isLayerEdit = ({ request = '', isFromOther }: Change) =>
  !isFromOther &&
  request !== PICK &&
  (EDIT.test(request) || /^(DELETE layers|POST vexhub\/layers\/clear)$/.test(request));

/** What stays the same while a layer lives, as long as nobody edits it. */
const describe = ({ general, serial, window, source }: LayerRecord) => [general.name, serial, window, source.primary];

export interface ChangedLayer {
  name: string;
  was?: LayerRecord;
  is?: LayerRecord;
}

/** The layers of both devices that this has changed, made or deleted. */
export const listChangedLayers = ({ before, after }: Change): ChangedLayer[] =>
  [A, B].flatMap((sn) => {
    const [old, now] = [before.devices[sn]?.layerList ?? [], after.devices[sn]?.layerList ?? []];
    if (old === now) return [];
    const oldById = new Map(old.map((layer) => [layer.layerId, layer]));
    const nowById = new Map(now.map((layer) => [layer.layerId, layer]));
    return [...new Set([...oldById.keys(), ...nowById.keys()])].flatMap((id) => {
      const [was, is] = [oldById.get(id), nowById.get(id)];
      return was === is || isEqual(was, is) ? [] : { name: `${sn} ${id}`, was, is };
    });
  });

/** Follows since when each id names its present layer. */
export function followLayerLives() {
  const bornAtMs = new Map<string, number>();
  return {
    note(change: Change): void {
      const { request = '', isFromOther } = change;
      if (EDIT.test(request)) return;
      for (const { name, was, is } of listChangedLayers(change)) {
        if (is && was && isEqual(describe(was), describe(is))) continue;
        const isMadeHere = CREATION.test(request) && !isFromOther;
        bornAtMs.set(name, isMadeHere ? -Infinity : performance.now());
      }
    },
    /** The moment since which this id names its layer. One that the operator has made is as old as the show. */
    findBirthMs: (name: string) => bornAtMs.get(name) ?? -Infinity,
  };
}

// Which layer an id of a device names. Devices give the id of a deleted layer to the next new one, and exchange the ids
// of a whole screen with each switch, so an id alone does not tell which layer an operator has meant.
import { findSource } from '../../../../simulator/model/layers/layerSources';
import type { DeviceState } from '../../../../simulator/model/state';
import { isEqual } from '../../../../web/common/isEqual';
import { getChosenSource } from '../../../../web/veskos/device/sources/layerSource';
import type { LayerRecord, SourceReference } from '../../../../web/veskos/foundation/types/layer';
import { A, B } from '../../showBench';
import type { Change } from '../virtualService';
import { REQUESTS } from './requests';

/** Requests that change layers, and leave them the layers that they are. */
const EDIT = /^(PUT|POST) (vexhub\/)?layers\/(?!create|copy|clear)/;
/** Picking a colour shows a cursor and changes no layer. */
const PICK = 'PUT layers/cutout/color';
/** Requests of the page that make layers. What follows on them belongs to the same press. */
const CREATION = /^PUT layers\/(create|copy)$/;

export const isCreation = ({ request = '', isFromOther }: Change) => !isFromOther && CREATION.test(request);

export const isLayerEdit = ({ request = '', isFromOther }: Change) =>
  !isFromOther &&
  request !== PICK &&
  (EDIT.test(request) || /^(DELETE layers|POST vexhub\/layers\/clear)$/.test(request));

/** What stays the same while a layer lives, as long as nobody edits it. Other outputs move backgrounds along. */
const describe = ({ general, serial, window, source }: LayerRecord, request: string) => [
  ...[general.name, serial, source.primary],
  request === REQUESTS.mosaic ? undefined : window,
];

/** What an operator knows a layer by, wherever it lies and however it is framed. */
const nameWithSource = ({ general, source }: LayerRecord) => ({ name: general.name, source: source.primary });

const withoutName = ({ general, ...layer }: LayerRecord) => ({ ...layer, general: { ...general, name: undefined } });

/**
 * What makes a layer another one for requests that give it a place or a name. A hand that moves a layer goes on with the one
 * of that name and source which a switch brings, and a name is also meant for one that differs in nothing else.
 */
const LIKENESS: Record<string, (layer: LayerRecord) => object> = {
  'PUT layers/window': nameWithSource,
  'PUT layers/general': withoutName,
};

/** Something that an operator sets. */
export interface Changed<Thing> {
  /** The device and the id, as the page's controls begin the names of their things. */
  name: string;
  was?: Thing;
  is?: Thing;
}

/** The name of the source that a layer was given. A backup may run in its place. */
export const nameChosenSource = (device: DeviceState, { source }: Pick<LayerRecord, 'source'>) =>
  findSource(device, getChosenSource<SourceReference>(source))?.name;

/** The things of both devices that this has changed, made or deleted. */
function listChanged<Thing>(
  { before, after }: Change,
  listOf: (device: DeviceState) => readonly Thing[],
  idOf: (thing: Thing) => number | string,
): Changed<Thing>[] {
  return [A, B].flatMap((sn) => {
    const [old, now] = [before, after].map(({ devices: { [sn]: device } }) => (device ? listOf(device) : []));
    if (!old || !now || old === now) return [];
    const oldById = new Map(old.map((thing) => [idOf(thing), thing]));
    const nowById = new Map(now.map((thing) => [idOf(thing), thing]));
    return [...new Set([...oldById.keys(), ...nowById.keys()])].flatMap((id) => {
      const [was, is] = [oldById.get(id), nowById.get(id)];
      return was === is || isEqual(was, is) ? [] : { name: `${sn} ${id}`, was, is };
    });
  });
}

export const listChangedLayers = (change: Change) =>
  listChanged(
    change,
    ({ layerList }) => layerList,
    ({ layerId }) => layerId,
  );

export const listChangedInputs = (change: Change) =>
  listChanged(
    change,
    ({ interfaceList }) => interfaceList,
    ({ interfaceId }) => interfaceId,
  );

export const listChangedScreens = (change: Change) =>
  listChanged(
    change,
    ({ screenList }) => screenList,
    ({ guid }) => guid,
  );

/** The time in which an id has named one layer. */
interface Stay {
  sinceMs: number;
  /** Names the layer. One that switches take away and bring back as it was is still the same. */
  layer: object;
  /** How it was when it went. */
  last?: LayerRecord;
}

/** Follows since when each id names its present layer. */
export function followLayerLives() {
  const stays = new Map<string, Stay[]>();
  const bornAtMs = new Map<string, number>();
  /** The same for each request of `LIKENESS`. */
  const unlikeSinceMs = new Map<string, number>();
  return {
    note(change: Change): void {
      const { request = '' } = change;
      if (EDIT.test(request)) return;
      for (const { name, was, is } of listChangedLayers(change)) {
        if (is && was && isEqual(describe(was, request), describe(is, request))) continue;
        const atMs = isCreation(change) ? -Infinity : performance.now();
        bornAtMs.set(name, atMs);
        const earlier = stays.get(name) ?? [{ sinceMs: -Infinity, layer: {} }];
        Object.assign(earlier.at(-1) ?? {}, { last: was });
        const isBack = ({ last }: Stay) => last && is && isEqual(describe(last, request), describe(is, request));
        stays.set(name, [...earlier, { sinceMs: atMs, layer: earlier.find(isBack)?.layer ?? {} }]);
        for (const [edit, read] of Object.entries(LIKENESS))
          if (!was || !is || !isEqual(read(was), read(is))) unlikeSinceMs.set(`${edit} ${name}`, atMs);
      }
    },
    /** The moment since which this id names its layer. One that the operator has made is as old as the show. */
    findBirthMs: (name: string, request = '') =>
      (request in LIKENESS ? unlikeSinceMs.get(`${request} ${name}`) : bornAtMs.get(name)) ?? -Infinity,
    /** Whether this id named its present layer at that moment too, whatever it has named in between. */
    hasNamed: (name: string, atMs: number) =>
      stays.get(name)?.findLast(({ sinceMs }) => sinceMs <= atMs)?.layer === stays.get(name)?.at(-1)?.layer,
  };
}

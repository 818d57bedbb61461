// A device gives the id of a deleted layer to the next new one, and a take gives every id to another layer. So an edit
// that waits, in the queue or in the history, holds a reference: that names one layer for its whole life.
import { ownedBy } from '../../api/stores/owners';
import { findLayer, type LayerKey, type LayerOnScreen } from '../../device/layerRules/layerLookup';
import type { OnDevice } from '../../foundation/types/deviceKey';
import { readPressTime } from '../../foundation/utils/readInputTime';
import { useEditorStore } from '../layerEditorStore';
import { untilExchanged } from './layerExchange';

export interface LayerRef {
  readonly sn: string;
  /** The id that the layer has now. It changes when the layer is made again. */
  layerId: number;
  /** Names this layer and never another one. */
  readonly name: string;
}

const living = new Map<string, LayerRef>(); // @owner atEnd

let refCount = 0;

const toKey = ({ sn, layerId }: LayerKey) => `${sn} ${layerId}`;

export function refTo({ sn, layerId }: LayerKey): LayerRef {
  const key = toKey({ sn, layerId });
  const ref = living.get(key) ?? { sn, layerId, name: `${key} ${++refCount}` };
  living.set(key, ref);
  return ref;
}

/** Gives the name by which controls are drawn, so that none of them goes on with another layer. */
export const nameLayer = (layer: LayerKey) => refTo(layer).name;

/** Why nothing is sent any more that waits for a look: another one has come, or it was given up, with a word. */
type LookEnd = (typeof LOOK_ENDS)[number];

/** The first one counts where a look has had both ends. One that was given up may still be there, and be taken back. */
const LOOK_ENDS = ['replaced', 'given up'] as const;

/** The newest end of each kind of all looks, of those of a device or of a screen there, and of that in one region. */
const lookEnds = ownedBy('project', new Map<string, { end: LookEnd; atMs: number }>());

const nameLook = ({ sn, layerIdObj: { screenGuid, sceneType } }: OnDevice<LayerOnScreen>) =>
  `${sn} ${screenGuid} ${sceneType}`;

function noteEnds(names: readonly string[], end: LookEnd): void {
  for (const name of names) lookEnds.set(`${end} ${name}`, { end, atMs: performance.now() });
}

/**
 * Notes what a device shows in a region, or has shown at the press that the page is following. The function that it gives
 * tells whether that look has ended, of which edits are no end. What is meant for a region as a whole, such as a new
 * layer, ends with its look.
 */
export function noteRegion(place: OnDevice<LayerOnScreen>): () => LookEnd | undefined {
  const pressedAtMs = readPressTime() ?? performance.now();
  const names = ['', place.sn, `${place.sn} ${place.layerIdObj.screenGuid}`, nameLook(place)];
  const listEnds = () => LOOK_ENDS.flatMap((end) => names.map((name) => lookEnds.get(`${end} ${name}`)));
  let before = listEnds().map((one) => (one && one.atMs > pressedAtMs ? undefined : one));
  // What is pressed behind a cut or a preset means the look that this brings.
  void untilExchanged([place])?.then(() => {
    before = listEnds();
  });
  return () => listEnds().find((one, at) => one && one !== before[at])?.end;
}

/** Ends the look of a region, because another one has come. */
export const endLook = (place: OnDevice<LayerOnScreen>) => noteEnds([nameLook(place)], 'replaced');

/** When others have last changed a layer, by its reference. */
const othersEdits = new WeakMap<LayerRef, number>();

/** Notes that somebody else has changed these layers. */
export function noteOthersEdit(keys: readonly LayerKey[]): void {
  for (const key of keys) othersEdits.set(refTo(key), performance.now());
}

/** Whether somebody else has changed or replaced one of these layers since. */
export const haveOthersEdited = (refs: readonly LayerRef[], sinceMs: number) =>
  refs.some((ref) => (othersEdits.get(ref) ?? -Infinity) >= sinceMs);

export type PlacedLayer = OnDevice<LayerOnScreen> & { layerId?: number };

/** Notes the looks in which layers lie. The function that it gives says whether one of them has ended since. */
export function noteLooks(layers: readonly PlacedLayer[]): () => boolean {
  const findEnds = layers.map(noteRegion);
  return () => findEnds.some((findEnd) => findEnd() !== undefined);
}

/**
 * Notes layers and the looks in which they lie. The function that it gives says whether others have changed one of them
 * since, or another look has come.
 */
export function noteLayers(layers: readonly PlacedLayer[]): () => boolean {
  const notedAtMs = performance.now();
  const refs = layers.flatMap(({ sn, layerId }) => (layerId === undefined ? [] : refTo({ sn, layerId })));
  const isOtherLook = noteLooks(layers);
  return () => isOtherLook() || haveOthersEdited(refs, notedAtMs);
}

export const isLiving = (ref: LayerRef) => living.get(toKey(ref)) === ref;

/** Whether the layer of a reference is still there, though what has waited for it may have been given up. */
export const isStillThere = (ref: LayerRef) => living.get(toKey(ref))?.name === ref.name;

export const findReferredLayer = (ref: LayerRef) =>
  isLiving(ref) ? findLayer(useEditorStore.getState().layerList, ref) : undefined;

export function reviveRef(ref: LayerRef, layerId: number): void {
  if (isLiving(ref)) living.delete(toKey(ref));
  ref.layerId = layerId;
  ownDeletions.delete(ref);
  living.set(toKey(ref), ref);
}

/** What this console does to a layer that only a reading may tell. */
type OwnWork = 'deletion' | 'new look';

/** The layers that this console deletes or gives a new look at the moment, by their references. @owner request */
const underWork = new Map<LayerRef, OwnWork>();

/** Whether this console does such work on a layer. What a reading then tells of it is no work of others. */
export const isOwnWork = (layer: LayerKey, work: OwnWork) => underWork.get(refTo(layer)) === work;

/** The layers that this console deletes or has deleted, of which nobody here needs to be told. */
const ownDeletions = new WeakSet<LayerRef>();

export const isDeletedHere = (ref: LayerRef) => ownDeletions.has(ref);

/** Forgets a deletion that the device has not confirmed. What becomes of the layers now is told like that of any other. */
export function forgetDeletion(refs: readonly LayerRef[]): void {
  for (const ref of refs) ownDeletions.delete(ref);
}

/** Notes on which layers a request does such work, until its outcome is known. */
export function noteOwnWork<Outcome>(
  refs: readonly LayerRef[],
  work: OwnWork,
  outcome: Promise<Outcome>,
): Promise<Outcome> {
  for (const ref of refs) underWork.set(ref, work);
  if (work === 'deletion') for (const ref of refs) ownDeletions.add(ref);
  return outcome.finally(() => {
    for (const ref of refs) underWork.delete(ref);
  });
}

/** Ends the references to layers that are gone or have given their ids to others. */
export function endRefs(isEnded: (ref: LayerRef) => boolean): void {
  for (const [key, ref] of living) if (isEnded(ref)) living.delete(key);
}

/**
 * Ends the references to a device's layers, or to all, so that nothing is sent which has waited. As far as is known the
 * layers are still the same, so they keep their names. With `guids`, only what lies on these screens ends.
 */
export function renewRefs(sn = '', end: LookEnd = 'given up', guids?: readonly string[]): void {
  const { layerList } = useEditorStore.getState();
  const isOnThem = (guid: string | undefined) => !guids || guid === undefined || guids.includes(guid);
  for (const [key, ref] of living) {
    if (sn && ref.sn !== sn) continue;
    if (isOnThem(findLayer(layerList, ref)?.layerIdObj.screenGuid)) living.set(key, { ...ref });
  }
  noteEnds(guids?.map((guid) => `${sn} ${guid}`) ?? [sn], end);
}

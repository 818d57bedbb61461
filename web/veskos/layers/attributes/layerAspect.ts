// The shape of layers: the ratio that they have, and whether it is locked.

import type { Rectangle } from '../../../common/geometry/shapes';
import { toast } from '../../../kit/toast/toast';
import { isSuccess } from '../../api/client/serviceReply';
import { putLayersAspectRatio } from '../../api/endpoints/layers';
import { putSystemAuxiliaryAssessLayersAspectRatio } from '../../api/endpoints/system';
import { resizeWindow, toShownWindow } from '../../device/geometry/positionFields';
import { findLayer, isLogoLayer } from '../../device/layerRules/layerLookup';
import { groupByDevice } from '../../device/layerRules/layersByDevice';
import { getLayerResourceState } from '../../device/resources/resourceVerdict';
import { type AspectLock, LayerAspectRatio } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { LayerResourceState } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { EDIT_TIMEOUT_MS, isAffordable } from '../actions/editRequests';
import { isInTheWay } from '../actions/isInTheWay';
import { refTo } from '../actions/layerRefs';
import type { FollowUp } from '../actions/layerWindows';
import { moveLayersTo } from '../actions/windowSetting';
import { assessChange } from '../assess/assessDeviceLayers';
import { assessWindows } from '../assess/layerQuestions';
import type { EditorLayer } from '../editorTypes';
import { allOrNone } from '../history/inTurn';
import { type LayerEdit, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findScreenOfLayer } from '../placement/placeLayers';
import { findToolObstacles } from '../placement/toolbarState';
import { getLayerAspectValue, toFormLayer } from './formLayers';
import { type LayerEntry, layerSetting } from './layerSetting';
import { storeAspectLock } from './storedAspectLock';

type AspectEntry = LayerEntry<'aspectRatio'>;

const toBody = (entries: AspectEntry[]) => entries.map(({ layerId, aspectRatio }) => ({ layerId, ...aspectRatio }));

const findEntryLayer = (sn: string, { layerId }: AspectEntry) =>
  findLayer(useEditorStore.getState().layerList, { sn, layerId });

/** Whether a layer's screen has a physical size, on which the ratio changes what the window covers. */
const isPhysical = (layer: EditorLayer | undefined) => Boolean(layer && findScreenOfLayer(layer)?.physicalSize?.enable);

/** Asks whether the device can give the layers these ratios. */
async function assessLayerAspectRatio(sn: string, entries: AspectEntry[]): Promise<boolean> {
  const layers = entries.flatMap((entry) => findEntryLayer(sn, entry) ?? []);
  const physical = layers.filter(isPhysical);
  const plain = layers.filter((layer) => !isPhysical(layer));
  const [first] = physical;
  if (first) {
    const windows = physical.map(({ layerId, window }) => ({ sn, layerId, window }));
    if (!isAffordable(await assessWindows(windows, { sn, timeoutMs: EDIT_TIMEOUT_MS }), first)) {
      businessLogger.error('[layerUtils] sendAspectRatio failed', '资源评估失败，无法修改纵横比');
      return false;
    }
  }
  return plain.length === 0 || assessShapes(sn, plain, entries);
}

/** The verdicts that stop a new shape. A shape alone needs no resources, so the others do not. */
const LIMIT_TEXTS: Readonly<Partial<Record<LayerResourceState, MessageId>>> = {
  [LayerResourceState.isResourceOver]: 'layers-resource-limit',
  [LayerResourceState.isNumberOver]: 'layers-number-limit',
  [LayerResourceState.isMainResourceOver]: 'main-layers-numbers-limit',
};

async function assessShapes(sn: string, layers: EditorLayer[], entries: AspectEntry[]): Promise<boolean> {
  const asked = entries.filter(({ layerId }) => layers.some((layer) => layer.layerId === layerId));
  const reply = await assessChange({
    sn,
    layers,
    logContext: 'layer-aspect-ratio',
    askService: () => putSystemAuxiliaryAssessLayersAspectRatio(toBody(asked), { sn, timeoutMs: EDIT_TIMEOUT_MS }),
  });
  const textId = isSuccess(reply) ? LIMIT_TEXTS[getLayerResourceState(reply.data)] : undefined;
  if (textId) toast.error(formatMessage({ id: textId }));
  return !textId;
}

function sendAspects(entries: AspectEntry[], device: { sn: string; seq: number }) {
  const body = toBody(entries).map((entry) => {
    const layer = findLayer(useEditorStore.getState().layerList, { sn: device.sn, layerId: entry.layerId });
    return layer && isPhysical(layer) ? { ...entry, virtualWindow: { enable: OnOff.on, ...layer.window } } : entry;
  });
  return putLayersAspectRatio(body, { ...device, timeoutMs: EDIT_TIMEOUT_MS });
}

export const aspectSetting = layerSetting('aspectRatio', {
  tag: DeviceReportTag.layerAspectRatioTag,
  check: assessLayerAspectRatio,
  send: sendAspects,
});

/** Makes the edit that gives layers of one device another ratio. Each keeps its window, and its lock if none is given. */
export const setAspectMode = (layers: readonly EditorLayer[], mode: LayerAspectRatio, lock?: AspectLock) =>
  aspectSetting.toEdit(
    layers.filter(
      ({ aspectRatio: { aspectRatio, locked } }) => aspectRatio !== mode || (lock !== undefined && locked !== lock),
    ),
    ({ locked }) => ({ aspectRatio: mode, locked: lock ?? locked }),
  );

/**
 * Gives the window that a layer gets in this ratio. The width stays and the height follows, as far as there is room for
 * it.
 */
function computeAspectWindow(layer: EditorLayer, mode: LayerAspectRatio): Rectangle {
  const screen = findScreenOfLayer(layer);
  if (!screen) return layer.window;
  const shown = toShownWindow(layer.window, screen);
  const lockedRatio = getLayerAspectValue(layer, mode, shown);
  return resizeWindow({ ...toFormLayer(layer, screen), lockedRatio }, screen, 'width', shown.width);
}

const reshape = (layers: readonly EditorLayer[], mode: LayerAspectRatio, lock?: AspectLock): LayerEdit => {
  const windows = new Map(layers.map((layer) => [refTo(layer), computeAspectWindow(layer, mode)]));
  // A layer that does not get the new window must not keep the name of the new ratio either.
  return allOrNone(setAspectMode(layers, mode, lock), moveLayersTo(windows));
};

async function editSelection(toEdit: (layers: EditorLayer[]) => LayerEdit): Promise<boolean> {
  if (isInTheWay(findToolObstacles().shape)) return false;
  const layers = useEditorStore.getState().selectedLayerData.filter((layer) => !isLogoLayer(layer));
  return runLayerEdits(
    layers,
    groupByDevice(layers).map(([, own]) => toEdit(own)),
  );
}

/** Gives the lock that layers share once they get a new ratio together: that of the first. */
const findCommonLock = (layers: readonly EditorLayer[]) =>
  layers.find((layer) => !isLogoLayer(layer))?.aspectRatio.locked;

/** Lets layers that are placed together keep windows that no longer have their ratio. */
export function freeShape(placed: readonly EditorLayer[]): FollowUp {
  const lock = findCommonLock(placed);
  return (layers) => setAspectMode(layers, LayerAspectRatio.Custom, lock);
}

/** Gives the selected layers another ratio, and all of them the lock of the first. */
export function setSelectedLayersAspectRatio(mode: LayerAspectRatio): Promise<boolean> {
  const lock = findCommonLock(useEditorStore.getState().selectedLayerData);
  return editSelection((own) =>
    mode === LayerAspectRatio.Custom ? setAspectMode(own, mode, lock) : reshape(own, mode, lock),
  );
}

export async function lockSelectedLayersAspect(locked: AspectLock): Promise<void> {
  const isDone = await editSelection((own) => aspectSetting.toEdit(own, (aspect) => ({ ...aspect, locked })));
  if (isDone) await storeAspectLock(locked);
}

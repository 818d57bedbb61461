// The shape of layers: which ratio they have, and whether it is locked.

import type { Rectangle } from '../../../common/geometry/shapes';
import { toast } from '../../../kit/toast/toast';
import { isSuccess } from '../../api/client/serviceReply';
import { putLayersAspectRatio } from '../../api/endpoints/layers';
import { putSystemAuxiliaryAssessLayersAspectRatio } from '../../api/endpoints/system';
import { findLayer } from '../../device/layerRules/layerLookup';
import { type AspectLock, LayerAspectRatio } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { AssessCheckResult } from '../../foundation/enums/source';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { EDIT_TIMEOUT_MS } from '../actions/editRequests';
import { isInTheWay } from '../actions/isInTheWay';
import { refTo } from '../actions/layerRefs';
import { moveLayersTo } from '../actions/moveLayers';
import type { EditorLayer } from '../editorTypes';
import { inTurn } from '../history/inTurn';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { groupByDevice } from '../lookups/layersByDevice';
import { findScreenOfLayer } from '../placement/placeLayers';
import { findToolObstacles } from '../placement/toolbarState';
import { getLayerAspectValue, toFormLayer } from './formLayers';
import { type LayerEntry, layerSetting } from './layerSetting';
import { resizeWindow, toShownWindow } from './positionFields';
import { storeAspectLock } from './storedAspectLock';

type AspectEntry = LayerEntry<'aspectRatio'>;

const LIMIT_MESSAGES: Readonly<Partial<Record<AssessCheckResult, MessageId>>> = {
  [AssessCheckResult.resourceOverLimit]: 'layers-resource-limit',
  [AssessCheckResult.countOverLimit]: 'layers-number-limit',
  [AssessCheckResult.mainOverLimit]: 'main-layers-numbers-limit',
};

const toBody = (entries: AspectEntry[]) => entries.map(({ layerId, aspectRatio }) => ({ layerId, ...aspectRatio }));

/**
 * Asks the device whether it can give the layers these ratios. Only a verdict that names a limit stops the change,
 * because a shape alone needs no resources.
 */
async function assessLayerAspectRatio(sn: string, entries: AspectEntry[]): Promise<boolean> {
  const device = { sn, timeoutMs: EDIT_TIMEOUT_MS };
  const reply = await putSystemAuxiliaryAssessLayersAspectRatio(toBody(entries), device);
  const verdicts = isSuccess(reply) && Array.isArray(reply.data) ? reply.data : [];
  const id = verdicts.map(({ state }) => LIMIT_MESSAGES[state]).find(Boolean);
  if (id) toast.error(formatMessage({ id }));
  return !id;
}

function sendAspects(entries: AspectEntry[], seq: number, { sn }: { sn: string }) {
  const body = toBody(entries).map((entry) => {
    const layer = findLayer(useEditorStore.getState().layerList, { sn, layerId: entry.layerId });
    const isPhysical = layer && findScreenOfLayer(layer)?.physicalSize?.enable;
    return isPhysical ? { ...entry, virtualWindow: { enable: OnOff.on, ...layer.window } } : entry;
  });
  return putLayersAspectRatio(body, { sn, timeoutMs: EDIT_TIMEOUT_MS }, seq);
}

export const aspectSetting = layerSetting('aspectRatio', {
  tag: DeviceReportTag.layerAspectRatioTag,
  check: assessLayerAspectRatio,
  send: sendAspects,
});

/** Makes the edit that gives layers of one device another ratio. Each layer keeps its lock and its window. */
export const setAspectMode = (layers: readonly EditorLayer[], mode: LayerAspectRatio) =>
  aspectSetting.toEdit(
    layers.filter(({ aspectRatio }) => aspectRatio.aspectRatio !== mode),
    (aspect) => ({ ...aspect, aspectRatio: mode }),
  );

/**
 * The window that a layer gets in this ratio. The width stays and the height follows, as far as there is room for it.
 */
function computeAspectWindow(layer: EditorLayer, mode: LayerAspectRatio): Rectangle {
  const screen = findScreenOfLayer(layer);
  if (!screen) return layer.window;
  const shown = toShownWindow(layer.window, screen);
  const lockedRatio = getLayerAspectValue(layer, mode, shown);
  return resizeWindow({ ...toFormLayer(layer, screen), lockedRatio }, screen, 'width', shown.width);
}

const reshape = (sn: string, layers: readonly EditorLayer[], mode: LayerAspectRatio): LayerEdit => {
  const windows = new Map(layers.map((layer) => [refTo(layer), computeAspectWindow(layer, mode)]));
  const both = inTurn(setAspectMode(layers, mode), moveLayersTo(sn, windows));
  return async () => {
    const result = await both();
    if (result.isDone) return result;
    // A layer that did not get the new window must not keep the name of the new ratio either.
    await result.reversal?.();
    return NOT_DONE;
  };
};

async function editSelection(toEdit: (sn: string, layers: EditorLayer[]) => LayerEdit): Promise<boolean> {
  if (isInTheWay(findToolObstacles().resize)) return false;
  const layers = useEditorStore.getState().selectedLayerData;
  return runLayerEdits(
    layers,
    groupByDevice(layers).map(([sn, own]) => toEdit(sn, own)),
  );
}

export const setSelectedLayersAspectRatio = (mode: LayerAspectRatio) =>
  editSelection((sn, own) => (mode === LayerAspectRatio.Custom ? setAspectMode(own, mode) : reshape(sn, own, mode)));

export async function lockSelectedLayersAspect(locked: AspectLock): Promise<void> {
  const isDone = await editSelection((_sn, own) => aspectSetting.toEdit(own, (aspect) => ({ ...aspect, locked })));
  if (isDone) await storeAspectLock(locked);
}

import { toast } from '../../../kit/toast/toast';
import { putLayersLayerPresetApply, putLayersLayerPresetApplyAccess } from '../../api/endpoints/layers';
import { findLayer, type LayerKey } from '../../device/layerRules/layerLookup';
import { layerDisplayNumber } from '../../device/layerRules/layerNumber';
import { AssessCheckResult, type LayerResourceState } from '../../foundation/enums/source';
import { colon } from '../../foundation/messages/colon';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { getLayerResourceMessageKey } from '../../foundation/tables/resourceMessages';
import { findEditableLayers, isAccepted, readSettledLayers, repeatLayerChange } from '../actions/editRequests';
import { awaitAnswer } from '../actions/editsUnderWay';
import { type LayerRef, refTo } from '../actions/layerRefs';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { noteNewLook, rememberLooks, returnLooks } from '../history/returnLooks';
import { useEditorStore } from '../layerEditorStore';
import { isStillListed } from './layerPresetList';
import { findLayerPreset, type LayerPreset, useLayerPresetStore } from './layerPresetStore';
import { findPresetBar, findPresetRefusal } from './presetRefusal';

interface LayerPresetUse {
  layerPresetId: number;
  sn: string;
  /** The layer on which a card was dropped. Without it, the preset is for the selected layers. */
  layerIds?: LayerKey;
}

/**
 * Applies a preset, as one step of the history. When one layer is refused, nothing is applied, and the operator is told
 * of each refused layer. True when the device has done it.
 */
export async function applyLayerPresetToLayers({ layerPresetId, sn, layerIds }: LayerPresetUse): Promise<boolean> {
  const preset = findLayerPreset(sn, layerPresetId);
  const { selectedLayerData, layerList } = useEditorStore.getState();
  const layers = layerIds ? [findLayer(layerList, layerIds) ?? []].flat() : selectedLayerData;
  if (!preset || layers.length === 0) {
    toast.warning(formatMessage({ id: preset ? 'layer-tool-no-selection' : 'preset-gone' }));
    return false;
  }
  useLayerPresetStore.setState({ fail: undefined });
  const refused = layers.flatMap((layer) => toRefusal(layer, findPresetRefusal(preset, layer)));
  if (refused.length > 0) {
    tellRefused(preset, refused);
    return false;
  }
  return runLayerEdits(layers, [applyTo(preset, layers.map(refTo))]);
}

/** Makes the edit that applies a preset to layers of its device. The device is asked first whether it can. */
const applyTo =
  (preset: LayerPreset, refs: readonly LayerRef[]): LayerEdit =>
  async () => {
    const { sn, layerPresetId } = preset;
    if (!(await isStillListed(preset))) {
      toast.warning(formatMessage({ id: 'preset-gone' }));
      return NOT_DONE;
    }
    const findBar = findPresetBar(preset);
    const asked = findEditableLayers(refs, findBar);
    if (!asked) return NOT_DONE;
    const body = [{ layerPresetId, layerIds: asked.map(({ layerId }) => layerId) }];
    const access = await awaitAnswer(sn, putLayersLayerPresetApplyAccess(body, { sn }));
    if (!isAccepted(sn, access)) return NOT_DONE;
    const refused = asked.flatMap((layer) => toRefusal(layer, findVerdict(access.data, layer)));
    if (refused.length > 0) {
      tellRefused(preset, refused);
      return NOT_DONE;
    }

    // Another console may have switched the screen meanwhile.
    if (!findEditableLayers(refs, findBar)) return NOT_DONE;
    const looks = rememberLooks(refs);
    async function apply(): Promise<boolean> {
      const answer = repeatLayerChange(refs, () => putLayersLayerPresetApply(body, { sn }), findBar);
      if (!isAccepted(sn, await answer)) return false;
      await readSettledLayers(sn);
      return true;
    }
    const isDone = await noteNewLook(looks, apply());
    return isDone ? { isDone, reversal: returnLooks(sn, looks) } : NOT_DONE;
  };

function findVerdict(verdicts: readonly { layerId: number; state: AssessCheckResult }[] | null, layer: EditorLayer) {
  const state = verdicts?.find(({ layerId }) => layerId === layer.layerId)?.state ?? AssessCheckResult.pass;
  if (state === AssessCheckResult.pass) return undefined;
  return formatMessage({ id: getLayerResourceMessageKey(state as number as LayerResourceState) });
}

function toRefusal(layer: EditorLayer, reason: string | undefined): string[] {
  const serial = layerDisplayNumber(layer, readDeviceXml(layer.sn));
  return reason ? [`${formatMessage({ id: 'layer-panel-title' }, { serial })}${colon()}${reason}`] : [];
}

const tellRefused = ({ general }: LayerPreset, reasons: readonly string[]) =>
  useLayerPresetStore.setState({ fail: { presetName: general.name, reasons } });

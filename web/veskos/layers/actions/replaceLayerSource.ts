import { isEqual } from '../../../common/isEqual';
import { putLayersSource } from '../../api/endpoints/layers';
import { filterLayersById } from '../../device/layerRules/layerLookup';
import type { ReportedSource } from '../../device/layerRules/reportedSource';
import { getRoleOnAir, SourceBackupRole } from '../../device/sources/backupPairRules';
import { getChosenSource } from '../../device/sources/layerSource';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { changeInBatch } from '../../foundation/stores/changeBatch';
import { getSourceBackup } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { LayerRecord, LayerSource, SourceReference } from '../../foundation/types/layer';
import { assessSources } from '../assess/layerQuestions';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { allOrNone } from '../history/inTurn';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findBarOfBackground } from '../lookups/editBars';
import { withSource } from '../withSource';
import {
  findEditableLayers,
  isAccepted,
  isAffordable,
  type RefusalTexts,
  readLayersBack,
  repeatLayerChange,
} from './editRequests';
import { untilExchanged } from './layerExchange';
import { findReferredLayer, type LayerRef, refTo } from './layerRefs';

const REFUSALS: RefusalTexts = { [ReplyCode.sourceAgainstCutFill]: 'backup-cut-fill-for-source-tip' };

type AskedSource = { general: SourceReference } & Pick<LayerSource, 'colorInfo'>;

interface ReplaceOptions {
  /** Is asked just before the request is sent, and can stop it. */
  passes?: () => Promise<boolean>;
  /** Makes the edit that completes the change, once the device has taken the source. If it fails, the old one returns. */
  followUp?: (layer: EditorLayer) => LayerEdit;
}

/** Gives a layer another source. */
export function replaceLayerSource(
  key: DeviceKey,
  { sourceId, sourceType }: SourceReference,
  { passes, followUp }: ReplaceOptions = {},
): Promise<boolean> {
  const layers = filterLayersById([key], useEditorStore.getState().layerList);
  const edits = layers.map((layer) => {
    const ref = refTo(layer);
    const replace: LayerEdit = async () =>
      passes && !(await passes()) ? NOT_DONE : giveSource(ref, { general: { sourceId, sourceType } });
    return followUp ? allOrNone(replace, followUp(layer)) : replace;
  });
  return runLayerEdits(layers, edits);
}

/**
 * Gives the source that the operator has chosen for a layer. While a backup source runs in its place, the record has
 * the backup as `general` and the chosen source as `primary`.
 */
export function getAskedSource({ source }: LayerRecord): AskedSource {
  const { sourceId, sourceType } = getChosenSource<SourceReference>(source);
  return { general: { sourceId, sourceType }, colorInfo: source.colorInfo };
}

/** Gives what the device will show for a source that was asked for: its backup, while that runs in its place. */
function toShownSource(sn: string, asked: AskedSource): ReportedSource {
  const { sourceId, sourceType } = asked.general;
  const { enable, backup = [] } = getSourceBackup(sn) ?? {};
  const pair = backup.find((row) => row.primarySourceId === sourceId && row.primarySourceType === sourceType);
  if (!enable || !pair || getRoleOnAir(pair) !== SourceBackupRole.backup) return asked;
  const general = { sourceId: pair.backupSourceId, sourceType: pair.backupSourceType };
  return { ...asked, general, primary: asked.general };
}

const returnToSource =
  (ref: LayerRef, source: AskedSource): LayerEdit =>
  async () => {
    const [layer] = findEditableLayers([ref], findBarOfBackground) ?? [];
    if (!layer) return NOT_DONE;
    const { sn, layerId } = layer;
    const reply = await assessSources([{ layerId, sn, source }], { sn });
    return isAffordable(reply, layer) ? giveSource(ref, source) : NOT_DONE;
  };

/** Gives a layer another source, in the turn of an edit. */
export async function giveSource(ref: LayerRef, source: AskedSource): ReturnType<LayerEdit> {
  // While the device judged the source, a switch that was pressed before this edit may have left.
  const placed = findReferredLayer(ref);
  if (placed) await untilExchanged([placed]);
  const [layer] = findEditableLayers([ref], findBarOfBackground) ?? [];
  if (!layer) return NOT_DONE;
  const { sn, layerId } = layer;

  // The request leaves before the views follow, which takes several milliseconds on a full screen.
  const failure = await changeInBatch(() => {
    changeLayerModel([{ sn, layerId, source: withSource(layer, toShownSource(sn, source), sn).source }]);
    const seq = tagSequence.next(DeviceReportTag.layerSourceTag);
    const send = () => putLayersSource([{ layerId, sn, source }], { sn, seq });
    return repeatLayerChange([ref], send, findBarOfBackground);
  });
  if (failure && findReferredLayer(ref)) changeLayerModel([{ sn, layerId, source: layer.source }]);
  if (!isAccepted(sn, failure, REFUSALS)) return NOT_DONE;
  await readLayersBack(sn);
  const before = getAskedSource(layer);
  const isSame = isEqual({ ...before, ...source }, before);
  return { isDone: true, reversal: isSame ? undefined : returnToSource(ref, before) };
}

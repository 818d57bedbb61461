import { isEqual } from '../../../common/isEqual';
import { createSetting } from '../../../kit/form/createSetting';
import type { MadeChange, Pace, Setting } from '../../../kit/form/setting';
import { type Failure, isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { holdRereadsUntil } from '../../device/reread/drawnAhead';
import { watchDevices } from '../../device/settings/deviceRules';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { MessageId } from '../../foundation/messages/lookup';
import { watchFields } from '../../foundation/stores/storeFields';
import type { LayerRecord } from '../../foundation/types/layer';
import { stopAll } from '../../foundation/utils/stopAll';
import { within } from '../../foundation/utils/within';
import { EDIT_TIMEOUT_MS, findRequestBar, tellFailure } from '../actions/editRequests';
import { noteFailedEdit, noteLayerGesture } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { findReferredLayer, refTo } from '../actions/layerRefs';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { keepLayerStep, type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findLayerObstacle } from '../lookups/editLock';
import { uniqueLayerSns } from '../lookups/layersByDevice';
import { addInternalLayerUpdateKey } from '../ownEdits';

/** What keeps edits off a screen, besides its layers and devices. */
const HOLDING_FIELDS = [
  ...(['screenListModel', 'screenSenseLock', 'screenBlockList'] as const),
  ...(['isTBarStart', 'screenEditSelectEdit', 'presetLoadScreens'] as const),
];

/** What a request says about one layer: its id, and the field as the layer's record has it. */
export type LayerEntry<Field extends keyof LayerRecord> = { layerId: number } & Pick<LayerRecord, Field>;

interface LayerSettingOptions<Field extends keyof LayerRecord> {
  /** Sends one request for all layers of a device, such as `putLayersBorder`. */
  send(entries: LayerEntry<Field>[], seq: number, device: { sn: string }): Promise<ServiceReply>;
  /** The tag of the report that answers the request. Without one, `seq` is 0. */
  tag?: DeviceReportTag;
  /** Asks the device, for example whether it has the resources. Tells the operator why it gives false. */
  check?(sn: string, entries: LayerEntry<Field>[]): Promise<boolean>;
  findObstacle?(layer: EditorLayer): MessageId | undefined;
  pace?: Pace;
}

/**
 * Makes the setting for one field of layers, such as their border. Each gesture in a preview becomes one step of the
 * history. A take, a load or a save ends the gestures that are open, and waits for their last values.
 */
export function layerSetting<Field extends keyof LayerRecord>(
  field: Field,
  { send, tag, check, findObstacle, pace }: LayerSettingOptions<Field>,
): Setting<EditorLayer, LayerRecord[Field]> {
  type Value = LayerRecord[Field];
  type Made = MadeChange<EditorLayer, Value>;

  const toEntry = ({ thing, value }: { thing: EditorLayer; value: Value }) =>
    ({ layerId: thing.layerId, [field]: value }) as LayerEntry<Field>;

  const setting = createSetting<EditorLayer, Value, Failure | MessageId>({
    read: (layer) => layer[field],
    nameOf: ({ sn, layerId }) => `${sn} ${layerId}`,
    receiverOf: ({ sn }) => sn,
    track(layer) {
      const ref = refTo(layer);
      return { key: ref, find: () => findReferredLayer(ref) };
    },
    watch: (layers, onChange) =>
      stopAll(watchDevices(layers, onChange), watchFields(useEditorStore, HOLDING_FIELDS, onChange)),
    findObstacle: (layer) => findLayerObstacle(layer) ?? findRequestBar([layer]) ?? findObstacle?.(layer),
    draw(edits) {
      for (const { thing, value } of edits) addInternalLayerUpdateKey(field, thing.sn, thing.layerId, value);
      changeLayerModel(edits.map((edit) => ({ sn: edit.thing.sn, ...toEntry(edit) })));
    },
    check: check && ((sn, edits) => check(sn, edits.map(toEntry))),
    async send(sn, edits) {
      const bar = findRequestBar(edits.map(({ thing }) => thing));
      if (bar) return bar;
      const reply = await send(edits.map(toEntry), tag === undefined ? 0 : tagSequence.next(tag), { sn });
      return isSuccess(reply) ? undefined : reply;
    },
    tellRefusal(sn, refusal) {
      if (typeof refusal !== 'string') return tellFailure(sn, refusal);
      noteFailedEdit(sn);
      isInTheWay(refusal);
    },
    follow(gesture) {
      const { changes, settled, isTakingBack } = gesture;
      const layers = changes.flatMap(({ find }) => find() ?? []);
      const snList = uniqueLayerSns(layers);
      noteLayerGesture(gesture, snList);
      holdRereadsUntil(snList, settled);
      if (isTakingBack) return undefined;
      const hasChanged = () => changes.some(isMade);
      const keep = () => void keepLayerStep(layers, toReversals(changes, settled), settled.then(hasChanged));
      // A click with a check has not been drawn yet.
      return () => (hasChanged() ? keep() : void settled.then(() => hasChanged() && keep()));
    },
    pace,
  });

  const isMade = ({ before, after }: Made) => !isEqual(before, after);

  /** Makes one edit for each device, which takes back what the gesture has changed there. */
  function toReversals(changes: readonly Made[], settled: Promise<boolean>): LayerEdit[] {
    const snOf = ({ find }: Made) => find()?.sn;
    return [...new Set(changes.map(snOf))].map((sn) =>
      toReversal(
        changes.filter((made) => snOf(made) === sn),
        settled,
      ),
    );
  }

  const toReversal =
    (changes: readonly Made[], settled: Promise<boolean>): LayerEdit =>
    async () => {
      // Only now is it known what the device has refused. That part of the gesture needs no taking back.
      await within(EDIT_TIMEOUT_MS, settled);
      const made = changes.filter(isMade);
      if (made.length === 0) return { isDone: true };
      const layers = made.flatMap(({ find }) => find() ?? []);
      if (layers.length < made.length || isInTheWay(findRequestBar(layers))) return NOT_DONE;
      const back = setting.takeBack(made);
      // A device may take long for a request. The edits behind this one do not wait for that.
      const isDone = (await within(EDIT_TIMEOUT_MS, back.settled)) ?? true;
      return isDone ? { isDone, reversal: toReversal(back.changes, back.settled) } : NOT_DONE;
    };

  return setting;
}

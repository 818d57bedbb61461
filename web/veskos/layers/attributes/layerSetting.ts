import { isEqual } from '../../../common/isEqual';
import { createSetting } from '../../../kit/form/createSetting';
import type { Change, MadeChange, Pace, Setting } from '../../../kit/form/setting';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { lasting, termOf } from '../../api/stores/terms';
import { groupByDevice, uniqueLayerScreens } from '../../device/layerRules/layersByDevice';
import { readAgain } from '../../device/reports/readReport';
import { numberRequest } from '../../device/reports/reportBus';
import { holdRereadsUntil } from '../../device/reread/drawnAhead';
import { askDevices, askOutcome, tellWait, watchDevices } from '../../device/settings/deviceRules';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { stopAll } from '../../foundation/utils/stopAll';
import { within } from '../../foundation/utils/within';
import {
  EDIT_TIMEOUT_MS,
  findEditableLayers,
  findRequestBar,
  repeatLayerChange,
  tellFailure,
  unlessEnded,
} from '../actions/editRequests';
import { awaitAnswer, enqueueLayerEdit, LONGEST_WAIT_MS, noteLayerGesture } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { untilExchanged } from '../actions/layerExchange';
import { findReferredLayer, isDeletedHere, nameLayer, noteLooks, refTo } from '../actions/layerRefs';
import { isInHand, takeInHand } from '../actions/layersInHand';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { keepLayerStep, type LayerEdit, NOT_DONE, nextStepNumber } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import type { LayerBarFinder } from '../lookups/editBars';
import { findEditHold } from '../lookups/editLock';

/** The fields of the store that keep edits off a screen, besides its layers and devices. */
const HOLDING_FIELDS = ['screenListModel', 'screenSenseLock', 'keyFrameList'] as const;

/** The fields by which a device moves a layer. */
const MOVING_FIELDS: readonly (keyof LayerRecord)[] = ['window', 'scale'];

/** How long the last place of a drag waits for the answer to a step before it. A device may take long to move layers. */
const LONGEST_MOVE_MS = 30_000;

/** What a request says about one layer: its id, and the field as the layer's record has it. */
export type LayerEntry<Field extends keyof LayerRecord> = { layerId: number } & Pick<LayerRecord, Field>;

/** Makes the `send` of a setting whose request has the field in another form than the layer's record. */
export const sendEach =
  <Own, Entry, Device>(put: (body: Entry[], device: Device) => Promise<ChangeReply>, toEntry: (own: Own) => Entry) =>
  (entries: Own[], device: Device) =>
    put(entries.map(toEntry), device);

interface LayerSettingOptions<Field extends keyof LayerRecord> {
  /** Sends one request for all layers of a device, such as `putLayersBorder`. */
  send(entries: LayerEntry<Field>[], device: { sn: string; seq: number }): Promise<ChangeReply>;
  /** The tag of the report that answers the request. */
  tag?: DeviceReportTag;
  /**
   * Asks the device, for example whether it has the resources. Tells the operator why it gives false. `accepted` is what the
   * device has now.
   */
  check?(
    sn: string,
    entries: LayerEntry<Field>[],
    step: { isLast: boolean; accepted: readonly LayerRecord[Field][] },
  ): Promise<boolean>;
  /** Draws the field in the layers, and what follows it in others. By default it draws the field alone. */
  draw?(entries: readonly OnDevice<LayerEntry<Field>>[]): void;
  /** Draws what else a change has done, once the device has taken it. */
  drawTaken?(entries: readonly OnDevice<LayerEntry<Field>>[], seq: number): void;
  /** Notes what else a change of these layers ends, and makes the edit that gives it back once the change is taken back. */
  noteEnded?(sn: string, layers: readonly EditorLayer[]): LayerEdit | undefined;
  findObstacle?(layer: EditorLayer): MessageId | undefined;
  /**
   * Finds an obstacle in place of the rules for most settings, which keep changes off a layer that is locked or not
   * shown.
   */
  findBar?: LayerBarFinder;
  pace?: Pace;
  /**
   * Whether this is where the layers lie. Only the end of a gesture counts then, the edits that follow wait for its answer,
   * and whoever moves layers tells himself when they are gone.
   */
  isPlace?: boolean;
}

export interface LayerSetting<Value> extends Setting<EditorLayer, Value> {
  /**
   * Makes the edit that changes layers of one device as part of a larger step, such as a new shape with its window. The
   * values are worked out in the edit's turn, so that they build on the edits before it.
   */
  toEdit(layers: readonly EditorLayer[], change: Change<EditorLayer, Value>): LayerEdit;
  /** Makes the change of such a step at once. The edit only waits for the answer. */
  beginEdit(layers: readonly EditorLayer[], change: Change<EditorLayer, Value>): LayerEdit;
}

/**
 * Makes the setting for one field of layers, such as their border. Each gesture in a preview becomes one step of the
 * history. A take, a load or a save ends the gestures that are open, and waits for their last values. The hand may go on.
 */
export function layerSetting<Field extends keyof LayerRecord>(
  field: Field,
  options: LayerSettingOptions<Field>,
): LayerSetting<LayerRecord[Field]> {
  const { send, tag, check, findObstacle, findBar, pace, isPlace = false, noteEnded } = options;
  type Value = LayerRecord[Field];
  type Made = MadeChange<EditorLayer, Value>;

  const toEntry = ({ thing, value }: { thing: EditorLayer; value: Value }) =>
    ({ layerId: thing.layerId, [field]: value }) as LayerEntry<Field>;

  const toDrawn = (edits: readonly { thing: EditorLayer; value: Value }[]) =>
    edits.map((edit) => ({ sn: edit.thing.sn, ...toEntry(edit) }));

  const draw = (edits: readonly { thing: EditorLayer; value: Value }[]) =>
    (options.draw ?? changeLayerModel)(toDrawn(edits));

  const setting = createSetting<EditorLayer, Value, Failure | MessageId>({
    read: (layer) => layer[field],
    nameOf: nameLayer,
    receiverOf: ({ sn }) => sn,
    // In the next project nobody waits for what the device has not answered in this one.
    hostOf: ({ sn }) => `${sn} ${termOf(sn)}`,
    track(layer) {
      const ref = refTo(layer);
      const isSameDevice = lasting(layer.sn);
      return {
        key: ref,
        find: () => findReferredLayer(ref),
        isOver: () => isPlace || !isSameDevice() || isDeletedHere(ref),
      };
    },
    watch: (layers, onChange) =>
      stopAll(watchDevices(layers, onChange), watchFields(useEditorStore, HOLDING_FIELDS, onChange)),
    findObstacle: (layer) =>
      findEditHold(layer.layerIdObj.screenGuid) ?? findRequestBar([layer], findBar) ?? findObstacle?.(layer),
    draw,
    askReplaced(layers) {
      const exchange = untilExchanged(layers)?.then(() => true);
      return exchange && within(LONGEST_WAIT_MS, exchange).then(Boolean);
    },
    askUnseen: (_sn, layers) => askDevices(layers, [DeviceStoreKey.layerList]),
    check:
      check &&
      ((sn, edits, isLast) =>
        check(sn, edits.map(toEntry), { isLast, accepted: edits.map(({ accepted }) => accepted) })),
    async send(sn, edits, repetition) {
      const bar = findRequestBar(
        edits.map(({ thing }) => thing),
        findBar,
      );
      if (bar) return bar;
      const seq = numberRequest(tag, () => draw(edits));
      const refs = edits.map(({ thing }) => refTo(thing));
      const entries = edits.map(toEntry);
      const answer = await repeatLayerChange(refs, () => send(entries, { sn, seq }), findBar, repetition);
      const known = await unlessEnded(refs, answer);
      const outcome = { key: DeviceStoreKey.layerList, parts: entries.map((part) => ({ sn, part })) };
      // A silent device is asked nothing more about a place: what waits behind that is given up.
      const failure = isPlace ? known : await awaitAnswer(sn, askOutcome(known, outcome, repetition));
      if (!failure) options.drawTaken?.(toDrawn(edits), seq);
      return failure;
    },
    tellRefusal(sn, refusal) {
      if (typeof refusal === 'string') isInTheWay(refusal);
      else tellFailure(sn, refusal);
    },
    tellWait(layers, isGivenUp) {
      // Whatever is waited for already names its device.
      if (isGivenUp) tellWait(layers, true);
    },
    tellGone: () => void isInTheWay('layer-edit-overtaken'),
    readBack: (sn) => readAgain(sn, DeviceStoreKey.layerList),
    follow({ changes, settledBy, end, isPart }) {
      const layers = changes.flatMap(({ find }) => find() ?? []);
      // Each device answers for itself, so that a silent one holds up no edits of the others.
      const keepShares = groupByDevice(layers).map(([sn, own]) => {
        const settled = settledBy(sn);
        const screens = uniqueLayerScreens(own);
        noteLayerGesture({ settled, end }, [sn], screens);
        holdRereadsUntil([sn], settled);
        const letGo = isPlace ? takeInHand(own) : undefined;
        if (isPart) {
          // What completes this step, such as a scale mode, comes after the answer. That of a tool before it is dropped.
          void settled.then(letGo);
          return () => {};
        }
        /** Whether the end has a place among the edits. A cancelled gesture has none. */
        let isQueued = false;
        void settled.then(() => isQueued || letGo?.());
        const made = changes.filter(({ find }) => find()?.sn === sn);
        const hasChanged = () => made.some(isMade);
        const ended = noteEnded?.(sn, own);
        const isOtherLook = noteLooks(own);
        // After a cancelled or refused gesture there is nothing to undo, so this is given back at once.
        const giveBack = async () => hasChanged() || !ended || (await ended()).isDone;
        if (ended) void settled.then(() => enqueueLayerEdit(giveBack, [sn], screens));
        const reversal = toReversal(made, settled, ended);
        return (number: number) => {
          if (letGo) {
            isQueued = true;
            // What is edited next, such as a copy, has to find the layers where they were let go.
            void enqueueLayerEdit(() => settled.finally(letGo), [sn], screens);
          }
          if (hasChanged()) void keepLayerStep(own, [reversal], settled.then(hasChanged), number, isOtherLook);
        };
      });
      return () => {
        const number = nextStepNumber();
        for (const keep of keepShares) keep(number);
      };
    },
    pace,
    longestWaitMs: isPlace ? LONGEST_MOVE_MS : undefined,
    onlyEndCounts: isPlace,
  });

  const isMade = ({ before, after }: Made) => !isEqual(before, after);

  /** Whether an edit that has waited may still change the layer. It must not pull it out of the operator's hand. */
  const isFree = (layer: EditorLayer | undefined) => !layer || !MOVING_FIELDS.includes(field) || !isInHand(layer);

  const toReversal =
    (changes: readonly Made[], settled: Promise<boolean>, giveBack?: LayerEdit): LayerEdit =>
    async () => {
      // Only now is it known what the device has refused. That part of the gesture needs no taking back.
      await within(EDIT_TIMEOUT_MS, settled);
      const made = changes.filter((one) => isMade(one) && isFree(one.find()));
      if (made.length === 0) return { isDone: true };
      const layers = made.flatMap(({ find }) => find() ?? []);
      if (layers.length < made.length || isInTheWay(findRequestBar(layers, findBar))) return NOT_DONE;
      const ended = noteEnded?.(layers[0]?.sn ?? '', layers);
      const back = setting.takeBack(made);
      // A device may take long for a request. The edits behind this one do not wait for that.
      const isDone = (await within(EDIT_TIMEOUT_MS, back.settled)) ?? true;
      if (!isDone) return NOT_DONE;
      await giveBack?.();
      return { isDone, reversal: toReversal(back.changes, back.settled, ended) };
    };

  const beginEdit: LayerSetting<Value>['beginEdit'] = (layers, change) => {
    const ended = noteEnded?.(layers[0]?.sn ?? '', layers);
    const { changes, settled } = setting.changeAsPart(layers, change);
    return async () => {
      if (!(await settled)) return NOT_DONE;
      return { isDone: true, reversal: changes.some(isMade) ? toReversal(changes, settled, ended) : undefined };
    };
  };

  const toEdit: LayerSetting<Value>['toEdit'] = (changed, change) => {
    const refs = changed.map(refTo);
    return async () => {
      if (refs.length === 0) return { isDone: true };
      const layers = findEditableLayers(refs, findBar);
      return layers ? beginEdit(layers.filter(isFree), change)() : NOT_DONE;
    };
  };

  return { ...setting, toEdit, beginEdit };
}

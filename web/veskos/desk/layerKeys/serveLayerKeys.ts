import { isEqual } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import { formatMessage } from '../../foundation/messages/lookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { awaitAnswer, enqueueKeyEdit, noteFailedEdit } from '../../layers/actions/editsUnderWay';
import { findReferredLayer, isLiving, type LayerRef, refTo } from '../../layers/actions/layerRefs';
import { finishOpenGesture } from '../../layers/actions/layerWindows';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findEditHold } from '../../layers/lookups/editLock';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import {
  type LayerKeyOutcome,
  PageMessageKind,
  ResultAction,
  type WaitingLayerKey,
  WorkerMessageType,
  type WorkerResultMessage,
} from '../../worker/protocol';
import { findNamedLayer, listKeyScreens } from './keyScreens';
import { readKeyTurn } from './readKeyTurn';
import { settleLayerKey } from './settleLayerKey';
import { showLayerResult } from './showLayerResult';

/** The region and the layers on which the tools work. */
interface Choice {
  region: ActivatedScreen | undefined;
  selection: readonly DeviceKey[];
}

/**
 * What a key means that has not ended yet: the choice at its press, or that which a key before this one has made since.
 * A key after it may be about the same layers and screens, though the page cannot tell yet.
 */
interface Aim extends Choice {
  guid: string | undefined;
  snList: readonly string[];
  worksOn: 'its own layer' | 'the region' | 'the selection';
  layers: readonly LayerRef[];
}

/**
 * Gives each layer key of the desk one place among the page's edits. The command worker carries it out in its turn, and
 * the next edit, load or switch waits until the layers have been read back. Gives the function that ends this.
 */
export function serveLayerKeys(bridge: ConsoleWorkerBridge): () => void {
  const aims = new Set<Aim>();
  let running: Aim | undefined;
  let endTurn = (_outcome?: LayerKeyOutcome) => {};
  let isStopped = false;

  async function carryOut(waiting: WaitingLayerKey, hold: string | undefined, aim: Aim): Promise<boolean> {
    const { snList } = aim;
    const turn = await readKeyTurn(
      waiting,
      hold,
      aim.layers.flatMap((ref) => findReferredLayer(ref) ?? []),
    );
    const isOvertaken = hasTurnedAway(aim) || !aim.layers.every(isLiving);
    if (isOvertaken) toast.warning(formatMessage({ id: 'desk-key-overtaken' }));
    if (isStopped || isOvertaken) {
      // The worker has died, and nobody else knows what the key has done. A take that waits for the key must not bring
      // a look without it.
      for (const sn of snList) noteFailedEdit(sn);
      return false;
    }
    running = aim;
    const { layerList } = useEditorStore.getState();
    const ended = new Promise<LayerKeyOutcome | undefined>((resolve) => {
      endTurn = resolve;
    });
    bridge.post({ type: WorkerMessageType.LAYER_KEY_TURN, payload: turn });
    const outcome = await awaitAnswer(waiting.key.payload?.deviceSN ?? snList[0] ?? '', ended);
    return settleLayerKey(outcome, snList, layerList, {
      hasMovedOn: () => hasMovedOn(aim),
      tellReturned: (layerId) => bridge.post({ type: WorkerMessageType.LAYER_RETURNED, payload: { layerId } }),
    });
  }

  /** Shows the result of the running key. The keys that were pressed after it are meant for what it has chosen. */
  function showResult(result: WorkerResultMessage['payload']): void {
    const isChoice = result.tag === Code.layerSelect && result.data.action !== ResultAction.message;
    const now = readChoice();
    if (!isChoice || !running || !hasMovedOn(running)) {
      showLayerResult(result);
      passOn(now, readChoice());
      return;
    }
    passOn(running, { ...running, selection: [result.data.extra as DeviceKey] });
    // The worker has the new layer selected on the desk already.
    bridge.sendDataChangeCommand(DataChangeCommandTag.selectLayerTag, { selectedLayerIds: now.selection });
  }

  function passOn({ region, selection }: Choice, next: Choice): void {
    for (const aim of aims) {
      if (aim.region === region) aim.region = next.region;
      if (aim.selection !== selection || selection === next.selection) continue;
      aim.selection = next.selection;
      if (aim.worksOn === 'the selection') aim.layers = toRefs(next.selection);
    }
  }

  function takePlace(waiting: WaitingLayerKey): void {
    const { key } = waiting;
    const aim = findAim(key, [...aims].at(-1));
    const holdId = key.command === Code.layerSelect || !aim.guid ? undefined : findEditHold(aim.guid);
    const hold = holdId && formatMessage({ id: holdId });
    aims.add(aim);
    finishOpenGesture();
    const tellDropped = () => toast.warning(formatMessage({ id: 'desk-key-dropped' }));
    void enqueueKeyEdit(() => carryOut(waiting, hold, aim), aim.snList, tellDropped).finally(() => aims.delete(aim));
  }

  const stopListening = bridge.listen((message) => {
    if (message.type === WorkerMessageType.LayerKeyWaits) takePlace(message.payload);
    else if (message.type === WorkerMessageType.LayerKeyEnded) endTurn(message.payload);
    else if (message.type === PageMessageKind.layer) showResult(message.payload);
  });
  return () => {
    isStopped = true;
    stopListening();
    endTurn();
  };
}

/** What the keys work on that do not work on the selected layers. */
const SUBJECTS: Partial<Record<number, Aim['worksOn']>> = {
  [Code.layerSelect]: 'its own layer',
  [Code.layerDelete]: 'its own layer',
  [Code.layerEnable]: 'its own layer',
  [Code.layerCreate]: 'the region',
  [Code.layerDeleteMulti]: 'the region',
};

/**
 * Whether the operator has activated another region while a key waited for its turn. What the key was meant to do in a
 * preview must not be done on air. A key that names its layer means it wherever that is.
 */
const hasTurnedAway = ({ worksOn, region }: Aim) =>
  worksOn !== 'its own layer' && region !== undefined && !isEqual(region, readChoice().region);

function readChoice(): Choice {
  const { activatedScreen: region, selectedLayerIdData: selection } = useEditorStore.getState();
  return { region, selection };
}

const toRefs = (keys: readonly DeviceKey[]) => keys.map(({ sn, id }) => refTo({ sn, layerId: id }));

/**
 * Whether the operator has chosen something else since the press of a key. What the key selects must not take its place,
 * or the next key would change the wrong layer.
 */
const hasMovedOn = (aim: Aim) =>
  hasTurnedAway(aim) || readChoice().selection.some((key) => !aim.selection.some((old) => isEqual(old, key)));

function findAim(key: WaitingLayerKey['key'], before: Aim | undefined): Aim {
  const named = findNamedLayer(key);
  const choice = readChoice();
  const { selectedLayerData } = useEditorStore.getState();
  const sns = listKeyScreens(key, selectedLayerData).flatMap((guid) => findEditorScreen(guid)?.snList ?? []);
  const own = key.payload?.deviceSN ? [key.payload.deviceSN] : [];
  const worksOn = SUBJECTS[key.command] ?? 'the selection';
  const layers = {
    'its own layer': named ? [refTo(named)] : [],
    'the region': [],
    'the selection': toRefs(choice.selection),
  };
  return {
    ...choice,
    guid: named?.layerIdObj.screenGuid ?? before?.guid ?? choice.region?.guid,
    snList: [...new Set([...sns, ...own, ...(before?.snList ?? [])])],
    worksOn,
    layers: layers[worksOn],
  };
}

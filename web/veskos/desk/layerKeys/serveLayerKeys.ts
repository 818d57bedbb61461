import { isEqual } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import { formatMessage } from '../../foundation/messages/lookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { awaitAnswer, enqueueKeyEdit, noteFailedEdit } from '../../layers/actions/editsUnderWay';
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

/**
 * The layers and screens of a key that has not ended yet. A key after it may be about the same, though the page cannot
 * tell yet.
 */
interface Aim {
  guid: string | undefined;
  snList: readonly string[];
  /** The region that was activated at the press, or that a key before this one has activated since. */
  region: ActivatedScreen | undefined;
}

/**
 * Gives each layer key of the desk one place among the page's edits. The command worker carries it out in its turn, and
 * the next edit, load or switch waits until the layers have been read back. Gives the function that ends this.
 */
export function serveLayerKeys(bridge: ConsoleWorkerBridge): () => void {
  const aims = new Set<Aim>();
  let running: Aim | undefined;
  let endTurn = (_outcome?: LayerKeyOutcome) => {};
  let hasMovedOn = () => false;
  let isStopped = false;

  async function carryOut(waiting: WaitingLayerKey, hold: string | undefined, aim: Aim): Promise<boolean> {
    const { snList } = aim;
    const turn = await readKeyTurn(waiting, hold);
    const isOvertaken = hasTurnedAway(waiting.key, aim);
    if (isOvertaken) toast.warning(formatMessage({ id: 'desk-key-overtaken' }));
    if (isStopped || isOvertaken) {
      // The worker has died, and nobody else knows what the key has done. A take that waits for the key must not bring
      // a look without it.
      for (const sn of snList) noteFailedEdit(sn);
      return false;
    }
    running = aim;
    const { layerList } = useEditorStore.getState();
    hasMovedOn = waiting.key.command === Code.layerSelect ? () => false : watchSelection();
    const ended = new Promise<LayerKeyOutcome | undefined>((resolve) => {
      endTurn = resolve;
    });
    bridge.post({ type: WorkerMessageType.LAYER_KEY_TURN, payload: turn });
    const outcome = await awaitAnswer(waiting.key.payload?.deviceSN ?? snList[0] ?? '', ended);
    return settleLayerKey(outcome, snList, layerList, {
      hasMovedOn,
      tellReturned: (layerId) => bridge.post({ type: WorkerMessageType.LAYER_RETURNED, payload: { layerId } }),
    });
  }

  /** Shows the result of the running key. The keys that were pressed after it are meant for the region that it activates. */
  function showResult(result: WorkerResultMessage['payload']): void {
    if (result.tag === Code.layerSelect && result.data.action !== ResultAction.message && hasMovedOn()) {
      // The worker has the new layer selected on the desk already.
      const { selectedLayerIdData: selectedLayerIds } = useEditorStore.getState();
      bridge.sendDataChangeCommand(DataChangeCommandTag.selectLayerTag, { selectedLayerIds });
      return;
    }
    showLayerResult(result);
    const before = running?.region;
    const { activatedScreen: region } = useEditorStore.getState();
    for (const aim of aims) if (isEqual(aim.region, before)) aim.region = region;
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

/** The keys that name their layer, and mean it wherever it is. All others work on what is activated and selected. */
const NAMES_ITS_LAYER: readonly number[] = [Code.layerSelect, Code.layerDelete, Code.layerEnable];

/**
 * Whether the operator has activated another region while a key waited for its turn. What the key was meant to do in a
 * preview must not be done on air.
 */
const hasTurnedAway = ({ command }: WaitingLayerKey['key'], { region }: Aim) =>
  region !== undefined &&
  !NAMES_ITS_LAYER.includes(command) &&
  !isEqual(region, useEditorStore.getState().activatedScreen);

/**
 * Notes what is selected when a key begins its work. Gives the test whether the operator has selected something else
 * since: what the key has made must not take its place, or the next key would change the wrong layer.
 */
function watchSelection(): () => boolean {
  const before = useEditorStore.getState();
  return () => {
    const { activatedScreen, selectedLayerIdData } = useEditorStore.getState();
    const isNew = (key: DeviceKey) => !before.selectedLayerIdData.some((old) => isEqual(old, key));
    return !isEqual(activatedScreen, before.activatedScreen) || selectedLayerIdData.some(isNew);
  };
}

function findAim(key: WaitingLayerKey['key'], before: Aim | undefined): Aim {
  const named = findNamedLayer(key);
  const sns = listKeyScreens(key).flatMap((guid) => findEditorScreen(guid)?.snList ?? []);
  const own = key.payload?.deviceSN ? [key.payload.deviceSN] : [];
  return {
    guid: named?.layerIdObj.screenGuid ?? before?.guid ?? useEditorStore.getState().activatedScreen?.guid,
    snList: [...new Set([...sns, ...own, ...(before?.snList ?? [])])],
    region: useEditorStore.getState().activatedScreen,
  };
}

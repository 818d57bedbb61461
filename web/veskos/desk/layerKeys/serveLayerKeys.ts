import { toast } from '../../../kit/toast/toast';
import { deviceManager } from '../../device/core/DeviceManager';
import { filterTasksByCommand } from '../../device/layerRules/filterTasksByCommand';
import { findLayer, getScreenLayers } from '../../device/layerRules/layerLookup';
import { isLayerCommandAllowed, isSelectedLayersCommandAllowed } from '../../device/layerRules/programmeGuard';
import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { ActivatedScreen, ScreenRecord } from '../../foundation/types/screenRecord';
import { stopAll } from '../../foundation/utils/stopAll';
import { within } from '../../foundation/utils/within';
import { beginAsKey, endLayerGestures, noteLayerGesture, SETTLE_WAIT_MS } from '../../layers/actions/editsUnderWay';
import { isInTheWay } from '../../layers/actions/isInTheWay';
import { findReferredLayer, isLiving, refTo } from '../../layers/actions/layerRefs';
import { selectWhenMade } from '../../layers/actions/selectWhenMade';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findDeviceBar } from '../../layers/lookups/editBars';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { type KeyCommand, type LayerKeyPress, WorkerMessageType } from '../../worker/protocol';
import { askToDelete } from '../../workspace/switching/askToDelete';
import { describeKeyFailure } from '../handleWorkerMessages';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { rememberChoices } from './chosenAtPress';
import { createKeyLayer, findFirstInput } from './createKeyLayer';
import { LAYER_KEYS, REGION_KEYS, SELECTION_KEYS } from './keyActions';
import { findNumberedLayer } from './layersOnDesk';
import { logKey } from './logKey';
import { putOnKeys } from './putOnKeys';
import { selectByKey } from './selectByKey';
import { makeSuccessor, planSourceChange, replaceSource } from './switchKeySource';

/**
 * The keys that wait until there is a region to work on, for example while the page starts. A key that makes a layer
 * also waits for the inputs of its device. All others have nothing to work on then.
 */
const WAITING_KEYS: readonly number[] = [
  ...[Code.layerCreate, Code.layerSelect, Code.layerDelete, Code.layerDeleteMulti],
  ...[Code.layerCopy, Code.layerMirror],
];

/** How long a key may wait for that. After that the operator may have selected something else, and is told. */
const WAIT_MS = 5000;

const ACTION_IDS: Partial<Record<number, MessageId>> = {
  [Code.layerCreate]: 'command-layer-create',
  [Code.layerDelete]: 'command-layer-delete',
  [Code.layerDeleteMulti]: 'desk-key-clear-layers',
  [Code.layerEnable]: 'desk-key-switch-layer',
  [Code.inputSwitch]: 'command-input-select',
  [Code.layerFullscreen]: 'command-layer-carpeting-screen',
  [Code.layerFullOutput]: 'command-layer-carpeting-interface',
  [Code.layerCopy]: 'desk-key-copy-layer',
  [Code.layerMirror]: 'desk-key-mirror-layer',
};

/**
 * Carries out the layer and source keys of the desk, with the actions of the page's own buttons. A key means the region
 * and the layers that were chosen at its press, however late its turn is. Gives the function that ends this.
 */
export function serveLayerKeys(bridge: ConsoleWorkerBridge): () => void {
  const waiting = new Map<string, { press: LayerKeyPress; projectId: unknown }>();
  const choices = rememberChoices();

  function take(press: LayerKeyPress): void {
    const { command, index } = press.key;
    const { region } = choices.read(press.pressedAtMs);
    if (useEditorStore.getState().screenSenseLock) showAgain(press);
    else if (region && !isAwaitingInputs(press, region)) serve(press, region);
    else if (WAITING_KEYS.includes(command)) keepWaiting(`${command}-${index}`, press);
    else isInTheWay('editor-please-select-the-screen-first');
  }

  /** Has a key wait. Another press of it takes its place. */
  function keepWaiting(name: string, press: LayerKeyPress): void {
    const own = { press, projectId: getCurrentProjectId() };
    waiting.set(name, own);
    const { activatedScreen } = useEditorStore.getState();
    logger.info(`业务数据不存在，缓存指令-${JSON.stringify({ commandInfo: press.key, activatedScreen })}`);
    const giveUp = () => {
      if (waiting.get(name) !== own) return;
      stopWaiting(name);
      // The keys of a project that was closed since mean nothing any more, and without one they are dark.
      if (!own.projectId || own.projectId !== getCurrentProjectId()) return;
      const hasRegion = useEditorStore.getState().activatedScreen !== undefined;
      isInTheWay(hasRegion ? 'desk-key-dropped' : 'editor-please-select-the-screen-first');
      showAgain(press);
    };
    setTimeout(giveUp, press.pressedAtMs + WAIT_MS - Date.now());
  }

  /** Takes the waiting keys of these commands. One that is overdue is left to its timer. */
  function takeWaiting(codes: readonly number[]): void {
    if (!useEditorStore.getState().activatedScreen) return;
    const isDue = ({ press }: { press: LayerKeyPress }) => Date.now() < press.pressedAtMs + WAIT_MS;
    const due = [...filterTasksByCommand(codes, waiting)].filter(([, task]) => isDue(task));
    if (due.length > 0) logger.info(`业务数据获取到，处理缓存队列的指令-${JSON.stringify(due)}`);
    for (const [name, { press, projectId }] of due) {
      stopWaiting(name);
      if (projectId !== getCurrentProjectId()) continue;
      logger.info(`缓存指令执行>>>>>>>>-${press.key.command}-${JSON.stringify(press.key)}}`);
      take(press);
    }
  }

  function stopWaiting(name: string): void {
    waiting.delete(name);
    logger.info(`缓存指令移除>>>>>>>>-${name}}`);
  }

  /** Has a small console show again what is selected, since it shows the layer of its key already. */
  function showAgain({ key, deviceStatus }: LayerKeyPress): void {
    if (deviceStatus?.isOrlanMini && key.command === Code.layerSelect) {
      bridge.sendDataChangeCommand(Tag.rePutDataChangeTag, undefined);
    }
  }

  /** Whether no click has selected anything else since the press. */
  const isChoiceInForce = ({ pressedAtMs }: LayerKeyPress) => choices.read(pressedAtMs).endedAtMs === undefined;

  function serve(press: LayerKeyPress, region: ActivatedScreen): void {
    const screen = findEditorScreen(region.guid);
    if (isInTheWay(findDeviceBar(screen))) {
      logger.info(`屏幕阻塞${JSON.stringify(screen?.screenStatus)}`);
      showAgain(press);
    } else if (press.key.command === Code.layerSelect) select(press);
    else edit(press, region);
  }

  function edit(press: LayerKeyPress, region: ActivatedScreen): void {
    const { key, deviceStatus } = press;
    const screen = findEditorScreen(region.guid);
    const snList = [...new Set([...(screen?.snList ?? []), key.payload?.deviceSN ?? []].flat())];
    endLayerGestures(snList);
    if (SELECTION_KEYS[key.command] || key.command === Code.inputSwitch) {
      editSelection(press, region, snList);
      return;
    }
    if (isInTheWay(isLayerCommandAllowed(region, key, screen) ? undefined : 'layer-edit-on-air')) return;
    const editLayer = LAYER_KEYS[key.command];
    const layer = findNamedLayer(press);
    if (editLayer) {
      const isInForce = isChoiceInForce(press);
      if (layer) begin(key, [layer], () => editLayer(layer, isInForce));
      else tellMissing(press);
      return;
    }
    const sn = deviceStatus?.switcherSn;
    if (sn && screen && !screen.snList.includes(sn)) return;
    // The key that clears a region is that of one of its layers. It means no other region, and no look without it.
    const isOfOther =
      key.payload?.id && getScreenLayers(region.guid, layer && [layer], [region.sceneType]).length === 0;
    if (isInTheWay(isOfOther ? 'desk-key-dropped' : undefined)) return;
    if (key.command === Code.layerCreate) {
      create(press, region);
      return;
    }
    const clear = () => begin(key, [], () => REGION_KEYS[key.command]?.({ region, sn }));
    const onAir = listOnAir(region, screen, sn);
    if (onAir.length > 0) askToDelete({ layers: onAir.map(refTo), remove: clear });
    else clear();
  }

  function editSelection(
    { key, deviceStatus, pressedAtMs }: LayerKeyPress,
    region: ActivatedScreen,
    snList: readonly string[],
  ): void {
    const { layers: chosen, successors, endedAtMs } = choices.read(pressedAtMs);
    /** Gives the layers that are being made for the selection, if any are. */
    function act(layers: readonly EditorLayer[]): Promise<readonly EditorLayer[]> | undefined {
      const { screenListModel } = useEditorStore.getState();
      const isCopy = key.command === Code.layerCopy || key.command === Code.layerMirror;
      const isAllowed = isCopy
        ? isSelectedLayersCommandAllowed(layers, screenListModel, key)
        : isLayerCommandAllowed(region, key, findEditorScreen(region.guid));
      const sn = deviceStatus?.switcherSn;
      if (layers.length === 0) logger.info('无选中图层');
      // The keys of a small console leave alone what is selected on another switcher.
      if (
        isInTheWay(layers.length === 0 ? 'layer-tool-no-selection' : isAllowed ? undefined : 'layer-edit-on-air') ||
        (sn && layers.some((layer) => layer.sn !== sn))
      )
        return undefined;
      if (key.command === Code.inputSwitch) return switchSource(key, layers, endedAtMs === undefined);
      begin(key, layers, () => SELECTION_KEYS[key.command]?.(layers));
      return undefined;
    }
    if (!successors) {
      const made = act(chosen);
      if (made) choices.follow(pressedAtMs, made);
      return;
    }
    // The key means the layer that is being made, and so do those that follow it. A take has to wait for all of them.
    const begun = within(SETTLE_WAIT_MS, successors).then((layers) => {
      if (layers) return { made: act(layers) ?? layers, isInTime: true };
      // By then the key would surprise, like any other that has to wait so long.
      isInTheWay('desk-key-dropped');
      return { made: successors, isInTime: false };
    });
    choices.follow(
      pressedAtMs,
      begun.then(({ made }) => made),
    );
    const settled = begun.then(({ isInTime }) => isInTime);
    noteLayerGesture({ end: () => settled, settled, isWaitingKey: true }, snList);
  }

  /** Begins the edits of a key. The operator is told which key has failed, as several may have been pressed since. */
  function begin(key: KeyCommand, layers: readonly EditorLayer[], act: () => unknown): void {
    const actionId = ACTION_IDS[key.command] ?? 'desk-key-order-layer';
    const subject = { actionId, name: layers[0]?.general.name };
    beginAsKey(
      {
        describe: (reason) => describeKeyFailure(reason, subject),
        tellDropped: () => toast.warning(formatMessage({ id: 'desk-key-dropped' })),
      },
      () => logKey(key, layers, act),
    );
  }

  function select(press: LayerKeyPress): void {
    const { deviceStatus: shownBy } = press;
    const layer = findNamedLayer(press);
    if (!layer) {
      tellMissing(press);
      showAgain(press);
      return;
    }
    if (choices.chooseBeforeClick(press.pressedAtMs, layer)) {
      showAgain(press);
      return;
    }
    selectByKey(layer, shownBy?.isOrlanMini);
    const { selectedLayerIdData: selectedLayerIds } = useEditorStore.getState();
    bridge.sendDataChangeCommand(Tag.selectLayerTag, { selectedLayerIds, shownBy });
  }

  /**
   * Makes a layer on the device whose sources the keys show, and selects it: the source key that follows is for that one. A
   * small console orders the layers by itself, so a new one takes no key of the large desk.
   */
  function create(press: LayerKeyPress, region: ActivatedScreen): void {
    const { key, deviceStatus, pressedAtMs } = press;
    const sn = findKeyDevice(deviceStatus, region);
    if (!sn) return;
    const positions = deviceStatus?.isOrlanMini || key.index === undefined ? [] : [key.index];
    const place = { attachScreenUid: region.guid, region: region.sceneType, deviceSn: sn };
    const selectNew = isChoiceInForce(press) ? selectWhenMade() : () => {};
    begin(key, [], () => {
      const made = putOnKeys(bridge, place, { positions }, async () => {
        const newKey = await createKeyLayer(region, sn, positions.length > 0 ? positions : null);
        if (newKey) selectNew([newKey]);
        return newKey;
      });
      choices.follow(
        pressedAtMs,
        made.then((layer) => (layer ? [layer] : [])),
      );
      return made;
    });
  }

  /** Switches the source of the layers, which may make a new one. Its selection passes to that if it is still in force. */
  function switchSource(
    key: KeyCommand,
    layers: readonly EditorLayer[],
    isInForce: boolean,
  ): Promise<readonly EditorLayer[]> | undefined {
    const change = planSourceChange(key, layers);
    if (!change) return undefined;
    const { layer, entry, source } = change;
    const like = layer ?? layers[0];
    if (!like) return undefined;
    const selectNew = isInForce ? selectWhenMade() : () => {};
    if (!entry) {
      begin(key, [like], async () => {
        const ref = refTo(like);
        const isDone = await replaceSource(like, source);
        // A logo or background may stand in for the selected layer.
        if (isDone && !layers.includes(like) && isLiving(ref)) selectNew([toKey(like)]);
      });
      return undefined;
    }
    const { screenGuid: attachScreenUid, sceneType: region } = like.layerIdObj;
    const place = { attachScreenUid, region, deviceSn: source.sn };
    // Without a new layer the next key means the old ones, unless a switch has taken them away by then.
    const refs = layers.map(refTo);
    let made: Promise<readonly EditorLayer[]> | undefined;
    begin(key, [like], () => {
      made = putOnKeys(bridge, place, { successorOf: layer && toKey(layer) }, async () => {
        const [newKey] = await makeSuccessor(entry, layer, like);
        if (newKey) selectNew([newKey]);
        return newKey;
      }).then((newLayer) => (newLayer ? [newLayer] : refs.flatMap((ref) => findReferredLayer(ref) ?? [])));
    });
    return made;
  }

  return stopAll(
    choices.stop,
    () => waiting.clear(),
    watchFields(useEditorStore, ['activatedScreen'], () => takeWaiting(WAITING_KEYS)),
    deviceManager.watchSection(DeviceStoreKey.interfaceList, () => takeWaiting([Code.layerCreate])),
    bridge.listen((message) => {
      if (message.type === WorkerMessageType.LayerKey) take(message.payload);
    }),
  );
}

/** Gives the layers in a region that the audience would lose. `onlySn` is the only device that counts. */
function listOnAir(region: ActivatedScreen, screen: ScreenRecord | undefined, onlySn?: string): readonly EditorLayer[] {
  if (region.sceneType !== RegionFlag.PGM || screen?.type === ScreenType.MVR) return [];
  return getScreenLayers(region.guid, useEditorStore.getState().layerList, [region.sceneType]).filter(
    ({ enable, sn }) => enable === OnOff.on && (onlySn === undefined || sn === onlySn),
  );
}

/**
 * Finds the device of a screen whose sources the keys show. The keys follow the screen a little later, and then show its
 * first device.
 */
function findKeyDevice(deviceStatus: LayerKeyPress['deviceStatus'], { guid }: ActivatedScreen): string | undefined {
  const wantedSn = deviceStatus?.switcherSn ?? useConsoleConfigStore.getState().selectPanelDeviceSn;
  const shares = findEditorScreen(guid)?.deviceList ?? [];
  return (shares.find(({ sn }) => sn === wantedSn) ?? shares[0])?.sn;
}

function isAwaitingInputs({ key, deviceStatus }: LayerKeyPress, region: ActivatedScreen): boolean {
  const sn = findKeyDevice(deviceStatus, region);
  return key.command === Code.layerCreate && sn !== undefined && !findFirstInput(sn);
}

const toKey = ({ sn, layerId: id }: EditorLayer): DeviceKey => ({ sn, id });

/** Finds the layer that a key names, by what the desk showed. Ids repeat across devices. */
function findNamedLayer({ key: { payload }, layersNumbers }: LayerKeyPress): EditorLayer | undefined {
  const { id, deviceSN: sn } = payload ?? {};
  return id && sn ? findNumberedLayer(layersNumbers, { sn, id: Number(id) }) : undefined;
}

/** Says why a key has no layer: it is gone, or another one has taken its id, as in a take. */
function tellMissing({ key: { payload } }: LayerKeyPress): void {
  const { id, deviceSN: sn = '' } = payload ?? {};
  if (!id || !sn) logger.error(`指令错误，缺少id或者deviceSN${id},${sn}`);
  const named = { sn, layerId: Number(id) };
  const isTaken = findLayer(useEditorStore.getState().layerList, named) !== undefined;
  isInTheWay(isTaken ? 'desk-key-dropped' : 'desk-key-target-gone');
}

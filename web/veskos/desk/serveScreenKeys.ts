import { toast } from '../../kit/toast/toast';
import { describeRefusal, tellRefusal } from '../api/changes/tellRefusal';
import { isOwnReport, listenToReports, type SignedReport } from '../device/reports/reportBus';
import { CONSOLE_CREATE_SEQ } from '../foundation/config/requestConstants';
import { ROUTES } from '../foundation/config/routes';
import { ScreenCommandCode } from '../foundation/enums/commands';
import { BizDataTag, DataChangeCommandTag } from '../foundation/enums/messages';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { logger } from '../foundation/logging/logger';
import { formatMessage } from '../foundation/messages/lookup';
import { afterBatch } from '../foundation/stores/changeBatch';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { getCurrentProjectId } from '../foundation/stores/readDeviceSections';
import { watchFields } from '../foundation/stores/storeFields';
import { isOfEndedProject, readInputTime, readPressTime } from '../foundation/utils/readInputTime';
import { stopAll } from '../foundation/utils/stopAll';
import { toSystemTime } from '../foundation/utils/toPageTime';
import { isInTheWay } from '../layers/actions/isInTheWay';
import { useEditorStore } from '../layers/layerEditorStore';
import { deleteScreens, forgetScreens, readDeletableScreens } from '../screens/lifecycle/deleteScreens';
import { isPlaceholderScreen } from '../screens/lifecycle/isPlaceholderScreen';
import { startCreateScreen } from '../screens/lifecycle/saveScreen';
import { registerScreenKeys } from '../screens/lifecycle/screenKeys';
import { keepChoosableTogether, listNextChoice, setScreenChosen } from '../screens/model/chooseScreens';
import { readChoice } from '../screens/model/screenSelection';
import { useScreenStore } from '../screens/stores/screenStore';
import type { CreatedScreen } from '../sync/dataChangeCommands';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import { canDeleteNow, type DeletableScreen } from '../worker/commands/screenDelete';
import { type DeviceStatus, PageMessageKind, WorkerMessageType } from '../worker/protocol';
import { leaveFieldOf } from '../workspace/attributes/leaveField';
import { askToDelete } from '../workspace/switching/askToDelete';
import { describeKeyFailure } from './handleWorkerMessages';
import { onlyChanges } from './mirror/sendChanges';
import { useConsoleConfigStore } from './stores/consoleConfigStore';

type CreatedBody = CreatedScreen['screen'] | readonly CreatedScreen['screen'][];

/** Serves the keys that choose, create and delete screens, on the page's side. Gives the function that ends it. */
export function serveScreenKeys(bridge: ConsoleWorkerBridge, flushEditor: () => void): () => void {
  const send = onlyChanges((screenList: DeletableScreen[]) =>
    bridge.sendBizData(BizDataTag.screenModel, { screenList }),
  );
  const mirrorScreens = () => send(readDeletableScreens());
  mirrorScreens();

  // The worker keeps the key of the empty screen for the true one that it becomes.
  const announceEmpty = onlyChanges((screen: ReturnType<typeof readEmptyScreen>) => {
    if (screen) bridge.sendDataChangeCommand(DataChangeCommandTag.createEmptyScreenTag, screen);
  });
  announceEmpty(readEmptyScreen());

  /**
   * Tells the worker of a screen that this console has created. Its key has to be known before the screen comes with the
   * page's list.
   */
  function announceCreated({ protocolHeader: header, protocolData }: SignedReport<CreatedBody>): void {
    if (!isOwnReport(header)) return;
    const isOnKey = Number(header.seq) === CONSOLE_CREATE_SEQ;
    // Some devices send a lone screen without a list around it.
    for (const screen of [protocolData].flat())
      bridge.sendDataChangeCommand(DataChangeCommandTag.createdScreenTag, { screen, sn: header.sn, isOnKey });
  }

  /** When the operator has last clicked on screens. */
  let clickedAtMs = 0;

  /**
   * Answers a key or question about the chosen screens. A busy page may have taken up a later click on them before, which
   * then stands.
   */
  function answer(follow: (isOvertaken: boolean) => void): void {
    const isOvertaken = (readPressTime() ?? Infinity) < clickedAtMs;
    try {
      follow(isOvertaken);
    } finally {
      // The worker is sent the choice before it lets a key such as BLACK work on that.
      flushEditor();
      const overtakenAtMs = isOvertaken ? toSystemTime(clickedAtMs) : undefined;
      bridge.post({ type: WorkerMessageType.SCREEN_CHOSEN, overtakenAtMs });
    }
  }

  const choose = (uid: string, isChosen: boolean, shownBy: DeviceStatus | undefined) =>
    answer((isOvertaken) => {
      if (!isInTheWay(isOvertaken ? 'switching-out-of-date' : undefined)) {
        leaveFieldBefore(listNextChoice(uid, isChosen));
        if (isChosen) selectByKey(uid);
        else void setScreenChosen(uid, false);
      }
      if (shownBy?.isOrlanMini) syncMiniWorkerSelect(bridge, { uid, isChosen, shownBy });
    });

  return stopAll(
    watchFields(useScreenStore, ['screenList'], () => afterBatch(mirrorScreens)),
    watchFields(useScreenStore, ['allScreen'], () => announceEmpty(readEmptyScreen())),
    watchFields(useEditorStore, ['screenEditSelectEdit'], () => {
      const inputAtMs = readInputTime();
      if (inputAtMs === undefined) return;
      clickedAtMs = inputAtMs;
      flushEditor();
      bridge.post({ type: WorkerMessageType.ScreenClicked, clickedAtMs: toSystemTime(clickedAtMs) });
    }),
    listenToReports({
      [DeviceReportTag.createNormalScreenTag]: announceCreated,
      [DeviceReportTag.createSuperScreenTag]: announceCreated,
    }),
    registerScreenKeys((guids) => bridge.sendDataChangeCommand(DataChangeCommandTag.deleteScreenTag, guids)),
    bridge.listen((message) => {
      if (message.type === WorkerMessageType.ChoiceAsked) answer(() => {});
      if (message.type !== PageMessageKind.screen) return;
      const { tag, data } = message.payload;
      const { uid, guids, keyPosition } = (data.extra ?? {}) as {
        uid?: string;
        guids?: string[];
        keyPosition?: number;
      };
      if ((tag === ScreenCommandCode.screenSelect || tag === ScreenCommandCode.screenUnselect) && uid) {
        choose(uid, tag === ScreenCommandCode.screenSelect, data.isMiniAndInProject);
      } else if (tag === ScreenCommandCode.screenDelete && guids) forgetScreens(guids);
      else if (tag === ScreenCommandCode.screenDeleteMuti && guids && !isOfEndedProject()) {
        askToDelete({ screenGuids: guids, remove: () => removeAll(guids) });
      } else if (tag === ScreenCommandCode.screenCreate && keyPosition !== undefined) createOnKey(keyPosition);
    }),
  );
}

/** Deletes the screens that a key was for, once the operator has agreed. If one of them takes no change now, all stay. */
async function removeAll(guids: readonly string[]): Promise<void> {
  const describe = (reason: string) => {
    const left = useScreenStore.getState().screenList.filter(({ id }) => guids.includes(id));
    const name = left.map((screen) => screen.name).join(', ');
    return describeKeyFailure(reason, { actionId: 'command-screen-delete', name });
  };
  const screens = readDeletableScreens().filter(({ id }) => guids.includes(id));
  if (!screens.every(canDeleteNow)) return toast.warning(describe(formatMessage({ id: 'device-is-busy' })));
  const failure = await deleteScreens(guids);
  if (failure) tellRefusal('', failure, describe(describeRefusal(failure)));
}

/** Finds the screen of the open project that no device knows yet. */
function readEmptyScreen() {
  const projectId = getCurrentProjectId();
  const entry = useScreenStore
    .getState()
    .emptyScreens.find((one) => one.projectId === projectId && isPlaceholderScreen(one.guid));
  if (!entry) return undefined;
  const { guid, screenId, screenIdObj, general, snList, keyPosition } = entry.screenInfo;
  return { guid, screenId, screenIdObj, general, snList, keyPosition };
}

/** Leaves the field in which somebody is typing, unless it goes on to stand for the same screen. */
function leaveFieldBefore(nextChoice: readonly string[]): void {
  const { activatedScreen, screenEditSelectEdit } = useEditorStore.getState();
  const isLetGo = (guid: string) => screenEditSelectEdit.selectScreenslist.includes(guid) && !nextChoice.includes(guid);
  if (activatedScreen && isLetGo(activatedScreen.guid)) leaveFieldOf('layers', 'screen');
  leaveFieldOf('choice');
}

/** Chooses a screen by its key. The log shows what was asked for, also when the choice then stays as it is. */
function selectByKey(guid: string): void {
  const chosen = readChoice();
  if (chosen.includes(guid)) return;
  const ids = keepChoosableTogether([...chosen, guid]);
  const request = { ids, guid, isKeyClick: true, isMuitiple: ids.length > chosen.length };
  logger.info(`[屏幕选中链路] commandManage.screenSelect 调用 screenSelectedHandle 前 ${JSON.stringify(request)}`);
  void setScreenChosen(guid, true);
}

/**
 * Tells the worker of a choice that a small console has made. The console shows it before the page has it, and is told
 * only where the page has not followed. The worker has to hear of this before any other change that comes with it.
 */
function syncMiniWorkerSelect(
  bridge: ConsoleWorkerBridge,
  { uid, isChosen, shownBy }: { uid: string; isChosen: boolean; shownBy: DeviceStatus },
): void {
  const guidList = useEditorStore.getState().screenEditSelectEdit.selectScreenslist;
  if (guidList.includes(uid) !== isChosen) {
    bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
    return;
  }
  bridge.sendDataChangeCommand(DataChangeCommandTag.selectScreenTag, { guidList, shownBy });
}

/**
 * Creates a screen for a free key. That works only on the screen page: a slip of the hand must not put a dialog over a
 * running show.
 */
function createOnKey(keyPosition: number): void {
  if (currentRouteAtom.get() !== ROUTES.screen || useScreenStore.getState().createScreenType) return;
  const habit = useConsoleConfigStore.getState().activeHabitConfig;
  startCreateScreen('screen', { keyPosition, habitId: habit?.id, configId: habit?.configId });
}

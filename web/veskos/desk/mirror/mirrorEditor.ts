import { listenToReports } from '../../device/reports/reportBus';
import { BizDataTag } from '../../foundation/enums/messages';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { stopAll } from '../../foundation/utils/stopAll';
import { type EditorModel, useEditorStore } from '../../layers/layerEditorStore';
import { getFadeTimeMs } from '../../scenes/switching/holdScreens';
import { releasesAtom } from '../../screens/model/releases';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import type { DeskScreen, LayerUseData, WorkerEditorModel } from '../../worker/modelTypes';
import { SCREEN_REPORT_TAGS, toDeskShare } from '../../worker/screenReports';
import { beforeNextPaint, onlyChanges, takeChangedFields } from './sendChanges';

/**
 * The reduced screens, each with the description of its device that counted for it. Records keep their identity until
 * they change, so most are neither reduced nor compared again.
 */
const deskScreens = new WeakMap<ScreenRecord, { description: unknown; reduced: DeskScreen }>();

/** Sends what decides about a key: the screens, their selection and the toolbar's settings. */
export function mirrorEditor(bridge: ConsoleWorkerBridge) {
  const sent: Partial<WorkerEditorModel> = {};
  const sendToolbar = onlyChanges((data: LayerUseData) => bridge.sendBizData(BizDataTag.layerTag, data));

  const { request, flush, cancel } = beforeNextPaint(() => {
    const changed = takeChangedFields(sent, buildEditorModelSnapshot(useEditorStore.getState()));
    if (changed) bridge.sendBizData(BizDataTag.editorModel, changed);
    sendToolbar({ releases: releasesAtom.get() });
  });
  request();
  function sendScreensAgain(): void {
    sent.screenListModel = undefined;
    request();
  }

  const stop = stopAll(
    cancel,
    useEditorStore.subscribe(request),
    releasesAtom.subscribe(request),
    // The worker has taken these reports at their word. The page knows which of them are late, and tells what is so.
    listenToReports(Object.fromEntries(SCREEN_REPORT_TAGS.map((tag) => [tag, sendScreensAgain]))),
  );
  return { flush, stop };
}

const buildEditorModelSnapshot = (editor: EditorModel): WorkerEditorModel => ({
  screenListModel: editor.screenListModel.map(toDeskScreen),
  screenEditSelectEdit: editor.screenEditSelectEdit,
  viewScreenList: editor.viewScreenList,
  isTBarStart: editor.isTBarStart,
  switchEffect: editor.switchEffect,
  enableSwap: editor.enableSwap,
  loadToState: editor.loadToState,
  curEditorAttr: editor.curEditorAttr,
});

function toDeskScreen(screen: ScreenRecord): DeskScreen {
  const { guid, name, type, isSuperScreen, deviceList } = screen;
  const description = readDeviceXml(screen.sn);
  const known = deskScreens.get(screen);
  if (known && known.description === description) return known.reduced;
  const reduced = {
    ...{ guid, name, type, isSuperScreen },
    fadeTimeMs: getFadeTimeMs(screen),
    deviceList: deviceList.map(toDeskShare),
  };
  deskScreens.set(screen, { description, reduced });
  return reduced;
}

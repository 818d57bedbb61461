import { listenToReports } from '../../device/reports/reportBus';
import { BizDataTag } from '../../foundation/enums/messages';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { type EditorModel, useEditorStore } from '../../layers/layerEditorStore';
import { releasesAtom } from '../../screens/model/releases';
import { useScreenStore } from '../../screens/stores/screenStore';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import type { LayerUseData, WorkerEditorModel } from '../../worker/modelTypes';
import { SCREEN_REPORT_TAGS } from '../../worker/screenReports';
import { readPanelScreens } from '../feeders/readPanel';
import { beforeNextPaint, onlyChanges, takeChangedFields } from './sendChanges';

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
    watchFields(useScreenStore, ['allScreen'], request),
    releasesAtom.subscribe(request),
    // The worker has taken these reports at their word. The page knows which of them are late, and tells what is so.
    listenToReports(Object.fromEntries(SCREEN_REPORT_TAGS.map((tag) => [tag, sendScreensAgain]))),
  );
  return { flush, stop };
}

const buildEditorModelSnapshot = (editor: EditorModel): WorkerEditorModel => ({
  screenListModel: readPanelScreens(),
  screenEditSelectEdit: editor.screenEditSelectEdit,
  viewScreenList: editor.viewScreenList,
  isTBarStart: editor.isTBarStart,
  switchEffect: editor.switchEffect,
  enableSwap: editor.enableSwap,
  loadToState: editor.loadToState,
  curEditorAttr: editor.curEditorAttr,
});

import { keepIfEqual } from '../../../common/isEqual';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { HOLDS, listUnfinishedReleases, readLight } from '../../device/screenRules/commonState';
import { MixedSwitchState } from '../../foundation/enums/editor';
import { OnOff } from '../../foundation/enums/screen';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { screenFuncStatusStore } from '../../foundation/stores/screenFuncStatusStore';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { forgetEnded } from './actionNotes';
import { readHoldLights } from './holdScreens';
import { getHoldTargets, getSwitchTargets } from './switchTargets';

/** Calls back when anything changes that an obstacle or a light depends on. Gives the function that ends it. */
export function watchSwitchingFacts(onChange: () => void): () => void {
  const changeLater = () => afterBatch(onChange);
  return stopAll(
    watchFields(
      useEditorStore,
      ['screenListModel', 'screenEditSelectEdit', 'viewScreenList', 'screenBlockList', 'isTBarStart', 'keyFrameList'],
      changeLater,
    ),
    deviceManager.watchSection(DeviceStoreKey.baseInfo, changeLater),
    deviceManager.watchSection(DeviceStoreKey.dataLoadList, changeLater),
    watchFields(useProjectDeviceStore, ['readiness'], changeLater),
    serviceConnectionAtom.subscribe(changeLater),
  );
}

/** Keeps the lights and notes of the switching block true. The desk goes by them on every page. */
export function followScreenFuncStatus(): () => void {
  updateScreenFuncStatus();
  return watchSwitchingFacts(updateScreenFuncStatus);
}

function updateScreenFuncStatus(): void {
  forgetEnded();
  const preview = readLight(getSwitchTargets(), HOLDS.preview);
  const { screenPreview, releases } = screenFuncStatusStore.getState();
  writeChangedFields(screenFuncStatusStore, {
    ...readHoldLights(getHoldTargets()),
    screenPreview: keepIfEqual(screenPreview, {
      enable: preview === MixedSwitchState.opened ? OnOff.on : OnOff.off,
      mix: preview === MixedSwitchState.mix,
    }),
    releases: keepIfEqual(releases, listUnfinishedReleases(releases, useEditorStore.getState().screenListModel)),
    tbarShow: useEditorStore.getState().isTBarStart,
  });
}

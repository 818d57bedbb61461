import { keepIfEqual } from '../../../common/isEqual';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { listUnfinishedReleases } from '../../device/screenRules/commonState';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { releasesAtom } from '../../screens/model/releases';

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

/** Forgets the releases whose reason has ended. Gives the function that ends it. */
export const followSwitchingFacts = () =>
  watchSwitchingFacts(() => {
    const releases = releasesAtom.get();
    releasesAtom.set(
      keepIfEqual(releases, listUnfinishedReleases(releases, useEditorStore.getState().screenListModel)),
    );
  });

import { useEffect, useMemo, useRef } from 'react';
import { tellUnder } from '../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getDeviceModelDisplayName } from '../../api/stores/deviceModelName';
import { toShownStage, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { findObstacle } from '../../device/capabilities/obstacles';
import {
  changeUniformControl,
  pushUniformControlOnEnter,
  readWholeUniformControl,
  useMultiDeviceSync,
} from '../../device/core/uniformControl';
import { useDeviceUniformStatusStore } from '../../device/core/uniformStatusStore';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { ensureDeviceDataReady } from '../../device/project/deviceActions';
import { showDeviceBusyTips } from '../../device/reports/deviceNotices';
import type { ModelId } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { UniformControl } from '../../foundation/types/deviceSettings';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getDeviceCondition } from '../home/condition/deviceCondition';
import { useIsConnected } from '../home/condition/useDeviceCondition';
import { useUniformControlSupport } from '../home/condition/useUniformControlSupport';
import { SettingsPage } from '../settingsPage/SettingsPage';
import { UniformLinkTable } from './UniformLinkTable';
import { UniformModelConfigItem } from './UniformModelConfigItem';
import { UniformWorkModeIntro } from './UniformWorkModeIntro';
import { useUniformDeviceTypes } from './useUniformDeviceTypes';
import './uniformControl.css';

/** The page that lets the devices of the open project load and switch screens in step. */
export function UniformControlPage() {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  const deviceList = useDeviceListStore((state) => state.deviceList);
  const allDeviceList = useDeviceListStore((state) => state.allDeviceList);
  const project = useProjectDeviceStore((state) => state.project);
  const curWorkInfo = useMultiDeviceSync((state) => state.curWorkInfo);
  const statuses = useDeviceUniformStatusStore(({ deviceUniformStatusData }) => deviceUniformStatusData);
  const obstacle = useObstacle();
  const types = useUniformDeviceTypes();
  const groups = useMemo(() => groupModels(types, deviceList), [types, deviceList]);
  const support = useUniformControlSupport();
  const isPushed = usePushOnEnter();
  usePrimaryDevices(curWorkInfo.advanceCtrl);

  async function change(modelIds: readonly ModelId[], setting: Partial<UniformControl>): Promise<void> {
    const devices = deviceList.filter(({ modelId }) => modelIds.includes(modelId));
    if (findObstacle('setting', devices)) {
      showDeviceBusyTips(devices.map(({ deviceName, ip }) => ({ name: deviceName, ip })));
      return;
    }
    // From now on, what the devices tell is older than this change.
    isPushed.current = true;
    const failure = await changeUniformControl(modelIds, setting);
    if (failure) tellUnder('common-work-mode')(failure);
  }

  /** Whether a device can lead. One that cannot switch in step is no choice, unless it was chosen before. */
  const mayLead = (sn: string) =>
    support.some((one) => one.sn === sn && one.isSupportUniformControl) ||
    curWorkInfo.advanceCtrl.some(({ masterDevice }) => masterDevice === sn);

  if (!project || groups.length === 0) {
    return (
      <SettingsPage titleId="common-work-mode">
        <NoSelectionView message={describeEmpty(project ? 'uniform-control-none' : 'frame-project-none')} />
      </SettingsPage>
    );
  }
  return (
    <SettingsPage titleId="common-work-mode">
      <div className="uniform-control">
        <UniformWorkModeIntro deviceType={groups.map(({ name }) => name).join(' / ')} />
        <div className="settings">
          {groups.map(({ name, modelIds, isSupportSelectedMajor }, index) => (
            <UniformModelConfigItem
              key={modelIds.join()}
              name={name}
              isSupportSelectedMajor={isSupportSelectedMajor}
              modelIds={modelIds}
              majorOptions={deviceList
                .filter(({ sn, modelId }) => modelIds.includes(modelId) && mayLead(sn))
                .map(({ sn, ip, deviceName }) => ({ sn, ip, name: deviceName }))}
              index={index}
              engineCommonData={project}
              curWorkInfo={curWorkInfo}
              deviceList={deviceList}
              allDeviceList={allDeviceList}
              advancedDisabled={obstacle !== undefined}
              obstacle={obstacle && formatMessage({ id: obstacle })}
              curEngineUniformStatusData={statuses}
              handleAdvancedUniformChange={(isOn, models) =>
                void change(models, { enable: isOn ? OnOff.on : OnOff.off })
              }
              onChangeMaster={(sn, models) => void change(models, { masterDevice: sn })}
            />
          ))}
          <UniformLinkTable />
        </div>
      </div>
    </SettingsPage>
  );
}

interface ModelGroup {
  name: string;
  modelIds: ModelId[];
  isSupportSelectedMajor: boolean;
}

/** Sorts the models. Each whose primary device can be chosen stands by itself. All others share one setting. */
function groupModels(
  types: ReturnType<typeof useUniformDeviceTypes>,
  devices: readonly { sn: string; modelId: ModelId }[],
): ModelGroup[] {
  const offered = types.filter(({ isSupportUniform }) => isSupportUniform);
  const nameOf = (modelId: ModelId) => {
    const device = devices.find((one) => one.modelId === modelId);
    return (device && getDeviceModelDisplayName(device)) || String(modelId);
  };
  const toGroup = (modelIds: ModelId[], isSupportSelectedMajor: boolean) => ({
    name: modelIds.map(nameOf).join(', '),
    modelIds,
    isSupportSelectedMajor,
  });
  const choosing = offered.filter(({ isSupportSelectMaster }) => isSupportSelectMaster);
  const others = offered.filter(({ isSupportSelectMaster }) => !isSupportSelectMaster).map(({ modelId }) => modelId);
  return [
    ...choosing.map(({ modelId }) => toGroup([modelId], true)),
    ...(others.length > 0 ? [toGroup(others, false)] : []),
  ];
}

/**
 * Finds why nothing can be changed yet. A change is sent with the settings of all models, and before the devices have
 * told theirs, it would switch off what is not known yet. A device that cannot be loaded keeps nobody waiting.
 */
function useObstacle(): MessageId | undefined {
  const isConnected = useIsConnected();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const isLoading = useProjectDeviceStore(({ readiness }) =>
    devices.some((device) =>
      ['waiting', 'loading'].includes(getDeviceCondition(device, toShownStage(readiness[device.sn]), isConnected)),
    ),
  );
  if (!isConnected) return 'frame-no-connection';
  return isLoading ? 'device-is-loading' : undefined;
}

/**
 * Sends the setting once for each visit, as soon as all devices have told theirs. The result says whether it was sent.
 */
function usePushOnEnter() {
  const isSent = useRef(false);
  const settings = useMultiDeviceSync(({ curWorkInfo }) => curWorkInfo);
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  // The readiness is followed, because a setting that is read again without a change is only seen there.
  const readiness = useProjectDeviceStore((state) => state.readiness);
  useEffect(() => {
    if (isSent.current || !readWholeUniformControl()) return;
    isSent.current = true;
    void pushUniformControlOnEnter();
  }, [settings, devices, readiness]);
  return isSent;
}

/** Loads the primary devices with all their data, such as the sync source. */
function usePrimaryDevices(advanceCtrl: readonly UniformControl[]): void {
  const snText = [...new Set(advanceCtrl.flatMap(({ masterDevice }) => masterDevice || []))].join();
  useEffect(() => {
    for (const sn of snText.split(',')) if (sn) void ensureDeviceDataReady(sn);
  }, [snText]);
}

import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { FieldRow } from '../../../kit/form/FieldRow';
import { useSection } from '../../../kit/form/useSection';
import { useSourceBackupData } from '../../device/hooks/useSourceBackupData';
import { readCommon } from '../../device/screenRules/commonState';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { listShares } from '../../screens/model/memberShares';
import { getAudioScene, screenAudioSection } from '../../screens/settings/screenAudio';
import { composeOptionValue, listAudioOptions, listChosenValues } from '../../screens/settings/screenAudioOptions';
import { toolbarActionHandlers } from './toolbarActionHandlers';

export function ScreenAudioPanel({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const { sn, guid } = screen;
  const audio = readCommon(screen, (share) => share.audio);
  const layers = useDeviceSection(sn, DeviceStoreKey.layerList) ?? [];
  const supply = {
    sn,
    layers: layers.filter(({ layerIdObj }) => layerIdObj.screenGuid === guid),
    interfaces: useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? [],
    description: useDeviceSection(sn, DeviceStoreKey.xml),
    sourceBackup: useSourceBackupData(sn).sourceBackupData,
  };
  const optionsOf = (sceneType: RegionFlag) =>
    listAudioOptions(supply, sceneType, formatMessage).map((option) => ({
      ...option,
      value: composeOptionValue(option.source),
    }));
  const scene = getAudioScene(screen);
  const options = optionsOf(scene);
  const sources = audio?.source ?? [];
  const chosenValues = listChosenValues(sources, scene);
  const onAirValues = sources.filter(({ sceneType }) => sceneType === RegionFlag.PGM).map(composeOptionValue);
  const none = formatMessage({ id: 'audio-setting-none' });
  const onAir = optionsOf(RegionFlag.PGM).find(({ value }) => onAirValues.includes(value))?.label ?? none;
  const sourceLabel = formatMessage({ id: 'screen-audio-source' });
  const { rows } = useSection(screenAudioSection, listShares(screen));

  return (
    <>
      {rows.map((row) => (
        <FieldRow key={row.state.unique} {...row} />
      ))}
      <span className="quiet">{scene === RegionFlag.PVW ? `${sourceLabel} (PVW)` : sourceLabel}</span>
      <SelectWithSuffix<string | null>
        aria-label={sourceLabel}
        placeholder={none}
        mixed={audio === undefined}
        value={options.find(({ value }) => chosenValues.includes(value))?.value ?? null}
        options={options.map(({ value, label, hasSignal }) => ({
          value,
          label: hasSignal ? label : `${label} · ${formatMessage({ id: 'screen-audio-no-signal' })}`,
        }))}
        disabled={rows.some(({ state }) => state.obstacle)}
        onChange={(chosen) =>
          toolbarActionHandlers.onScreenAudioSetting({ source: options.find(({ value }) => value === chosen)?.source })
        }
      />
      {scene === RegionFlag.PVW && (
        <span className="quiet">{formatMessage({ id: 'screen-audio-on-air' }, { source: onAir })}</span>
      )}
    </>
  );
}

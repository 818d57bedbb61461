import { sortInterfacesForDisplay } from '../../device/cards/displayOrder';
import { groupDeviceInputs } from '../../device/connectors/inputGroups';
import { layerDisplayNumber } from '../../device/layerRules/layerNumber';
import { getRoleOnAir, SourceBackupRole } from '../../device/sources/backupPairRules';
import { attachSourceBackupData, type InterfaceWithBackup } from '../../device/sources/sourceBackupData';
import { getInterfaceSlotLabel } from '../../device/timing/connectorLabel';
import type { Description } from '../../device/utils/xml/readers';
import { AudioSourceKind } from '../../foundation/enums/audio';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { InterfaceType, LinkState } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { FormatMessage } from '../../foundation/messages/lookup';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord } from '../../foundation/types/layer';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import { findLayerInput } from '../../layers/lookups/layerPicture';
import type { ScreenAudioSource } from './screenAudio';

export interface AudioOption {
  source: ScreenAudioSource;
  label: string;
  hasSignal: boolean;
}

/** What the screen's main device has. */
interface AudioSupply {
  sn: string;
  /** The layers of the screen. */
  layers: readonly LayerRecord[];
  interfaces: readonly InterfaceRecord[];
  description: Description;
  sourceBackup: SourceBackupSetting | undefined;
}

const ANALOGUE_INPUTS = [InterfaceType.audio, InterfaceType.audio_in];

export const composeOptionValue = ({ type, id, sceneType }: ScreenAudioSource) => `${type}:${id}:${sceneType}`;

const isLinked = (input: InterfaceRecord | undefined) => input?.linkState === LinkState.normalLink;

/** Gives the options that a screen's sources stand for. A single source counts in both regions. */
export function listChosenValues(sources: readonly ScreenAudioSource[], sceneType: RegionFlag): string[] {
  const ofScene = sources.length > 1 ? sources.filter((source) => source.sceneType === sceneType) : sources;
  return ofScene.map((source) => composeOptionValue({ ...source, sceneType }));
}

/** Finds the input that is heard when this one is chosen. Where its backup is in use, that is the backup. */
function findSounding({ backupData, ...input }: InterfaceWithBackup, interfaces: readonly InterfaceRecord[]) {
  const isOnBackup =
    backupData?.backupSourceType === LayerSourceType.input && getRoleOnAir(backupData) === SourceBackupRole.backup;
  return isOnBackup ? interfaces.find(({ interfaceId }) => interfaceId === backupData.backupSourceId) : input;
}

/**
 * Lists what can be heard on a screen: the layers, then the analogue input, then the sound that comes with each input,
 * in the order of their printed labels.
 */
export function listAudioOptions(supply: AudioSupply, sceneType: RegionFlag, formatMessage: FormatMessage) {
  const { audioIn, follow } = AudioSourceKind;
  const toOption = (type: AudioSourceKind, input: InterfaceWithBackup, label: string): AudioOption => ({
    source: { type, id: input.interfaceId, sceneType },
    label,
    hasSignal: isLinked(findSounding(input, supply.interfaces)),
  });
  const analogue = supply.interfaces.find(({ type }) => ANALOGUE_INPUTS.includes(type));
  const [group] = groupDeviceInputs(supply.interfaces, {}, 'together');
  const inputs = attachSourceBackupData(
    sortInterfacesForDisplay(group?.list ?? [], supply.description),
    // While the backups are switched off, a pair may still name the one that was last in use.
    supply.sourceBackup?.enable === OnOff.on ? supply.sourceBackup.backup : [],
  );
  return [
    ...buildSceneLayerOptions(supply, sceneType, formatMessage),
    ...(analogue ? [toOption(audioIn, analogue, formatMessage({ id: 'audio-setting-audioIn' }))] : []),
    ...inputs
      .filter(({ audio }) => audio?.isAudioSource)
      .map((input) => {
        const source = input.auxiliaryInfo.alias || getInterfaceSlotLabel(supply.sn, input.interfaceId);
        return toOption(follow, input, formatMessage({ id: 'audio-setting-option-follow' }, { source }));
      }),
  ];
}

const nameLayer = (number: number, formatMessage: FormatMessage) =>
  `${formatMessage({ id: 'page.screen.layer' })}${number}`;

/**
 * Names what is heard on air. It is empty when the device no longer has that source. A layer is heard whatever its
 * kind: cut and fill makes another kind of one that was chosen before.
 */
export function getScreenPgmAudioLabel({ sn, type, id }: OnDevice<ScreenAudioSource>, formatMessage: FormatMessage) {
  const description = readDeviceXml(sn);
  if (type === AudioSourceKind.layer) {
    const layer = readDeviceLayerList(sn).find(({ layerId }) => layerId === id);
    return layer ? nameLayer(layerDisplayNumber(layer, description), formatMessage) : '';
  }
  const interfaces = readDeviceInterfaceList(sn).filter(({ interfaceId }) => interfaceId === id);
  const supply = { sn, layers: [], interfaces, description, sourceBackup: undefined };
  const options = listAudioOptions(supply, RegionFlag.PGM, formatMessage);
  return options.find(({ source }) => source.type === type)?.label ?? '';
}

/** The layers of a region as options. Of those that share a number, only the one with the highest id is listed. */
function buildSceneLayerOptions(supply: AudioSupply, sceneType: RegionFlag, formatMessage: FormatMessage) {
  const byNumber = new Map(
    supply.layers
      .filter(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.normal && layerIdObj.sceneType === sceneType)
      .sort((a, b) => a.layerId - b.layerId)
      .map((layer) => [layerDisplayNumber(layer, supply.description), layer]),
  );
  return [...byNumber]
    .sort(([a], [b]) => a - b)
    .map(
      ([number, { layerId, enable, source }]): AudioOption => ({
        source: { type: AudioSourceKind.layer, id: layerId, sceneType },
        label: nameLayer(number, formatMessage),
        hasSignal: enable === OnOff.on && isLinked(findLayerInput({ sn: supply.sn, source })),
      }),
    );
}

import { groupDeviceInputs } from '../../device/connectors/deviceInputs';
import { layerDisplayNumber } from '../../device/layerRules/layerNumber';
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
import type { ScreenAudioSource } from './screenAudio';

export interface AudioOption {
  source: ScreenAudioSource;
  label: string;
  hasSignal: boolean;
}

/** What the screen's main device has. */
interface AudioSupply {
  /** Of the screen. */
  layers: readonly LayerRecord[];
  interfaces: readonly InterfaceRecord[];
  description: Description;
}

const ANALOGUE_INPUTS = [InterfaceType.audio, InterfaceType.audio_in];

export const composeOptionValue = ({ type, id, sceneType }: ScreenAudioSource) => `${type}:${id}:${sceneType}`;

const isLinked = (input: InterfaceRecord | undefined) => input?.linkState === LinkState.normalLink;

/** The layers, then the analogue input, then the sound that comes with each input. */
export function listAudioOptions(supply: AudioSupply, sceneType: RegionFlag, formatMessage: FormatMessage) {
  const { audioIn, follow } = AudioSourceKind;
  const toOption = (type: AudioSourceKind, input: InterfaceRecord, label: string): AudioOption => ({
    source: { type, id: input.interfaceId, sceneType },
    label,
    hasSignal: isLinked(input),
  });
  const analogue = supply.interfaces.find(({ type }) => ANALOGUE_INPUTS.includes(type));
  const inputs = groupDeviceInputs(supply.interfaces, {}, 'together').flatMap(({ list }) => list);
  return [
    ...buildSceneLayerOptions(supply, sceneType, formatMessage),
    ...(analogue ? [toOption(audioIn, analogue, formatMessage({ id: 'audio-setting-audioIn' }))] : []),
    ...inputs
      .filter(({ audio }) => audio?.isAudioSource)
      .map((input) => {
        const source = input.auxiliaryInfo.alias;
        return toOption(follow, input, formatMessage({ id: 'audio-setting-option-follow' }, { source }));
      }),
  ];
}

/** Names what is heard on air. It is empty when the device no longer has that source. */
export function getScreenPgmAudioLabel({ sn, type, id }: OnDevice<ScreenAudioSource>, formatMessage: FormatMessage) {
  const supply = {
    layers: readDeviceLayerList(sn).filter(({ layerId }) => layerId === id),
    interfaces: readDeviceInterfaceList(sn).filter(({ interfaceId }) => interfaceId === id),
    description: readDeviceXml(sn),
  };
  const options = listAudioOptions(supply, RegionFlag.PGM, formatMessage);
  return options.find(({ source }) => source.type === type)?.label ?? '';
}

/** Of layers that share a number, the one with the highest id stands for it. */
function buildSceneLayerOptions(supply: AudioSupply, sceneType: RegionFlag, formatMessage: FormatMessage) {
  const byNumber = new Map(
    supply.layers
      .filter(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.normal && layerIdObj.sceneType === sceneType)
      .sort((a, b) => a.layerId - b.layerId)
      .map((layer) => [layerDisplayNumber(layer, supply.description), layer]),
  );
  return [...byNumber]
    .sort(([a], [b]) => a - b)
    .map(([number, { layerId, enable, source }]): AudioOption => {
      const { sourceId, sourceType } = source.general;
      const input = supply.interfaces.find(({ interfaceId }) => interfaceId === sourceId);
      return {
        source: { type: AudioSourceKind.layer, id: layerId, sceneType },
        label: `${formatMessage({ id: 'page.screen.layer' })}${number}`,
        hasSignal: enable === OnOff.on && sourceType === LayerSourceType.input && isLinked(input),
      };
    });
}

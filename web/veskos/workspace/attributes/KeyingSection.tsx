import { SettingSection } from '../../../kit/form/SettingSection';
import { useObstacle } from '../../../kit/form/useObstacle';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { KeyColourPicker } from '../../inputs/live/KeyColourPicker';
import { isPreviewSeen } from '../../layers/actions/layerExchange';
import { nameLayer } from '../../layers/actions/layerRefs';
import { keyingSection } from '../../layers/attributes/keyingSection';
import { endColourPick } from '../../layers/attributes/openColourPick';
import {
  beginColourPick,
  findPickPicture,
  pickKeyColour,
  resetMattingStrength,
} from '../../layers/attributes/pickKeyColour';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorFields } from '../../layers/useEditorFields';
import { useSelectedLayers } from './useSelectedLayers';

/** The section of the tab "DSK". */
export function KeyingSection() {
  const layers = useSelectedLayers();
  const [first] = layers;
  if (!first) return null;
  return (
    <SettingSection
      section={keyingSection}
      things={layers}
      // A pick belongs to its layer and its kind of key, and ends with either.
      above={<LayerColourPicker key={`${nameLayer(first)} ${first.cutout.type}`} layers={layers} first={first} />}
    />
  );
}

const SWITCHING_FIELDS = ['screenBlockList'] as const;

function LayerColourPicker({ layers, first }: { layers: readonly EditorLayer[]; first: EditorLayer }) {
  useDeviceSection(first.sn, DeviceStoreKey.interfaceList);
  const picture = findPickPicture(first);
  // The cursor would be seen on air.
  const isSeen = useEditorFields(SWITCHING_FIELDS, () => isPreviewSeen(first));
  const obstacle = useObstacle(keyingSection.setting, first) as MessageId | undefined;
  return (
    <KeyColourPicker
      picture={picture}
      obstacle={obstacle ?? (isSeen ? 'screen-take-tips' : picture ? undefined : 'layer-keying-no-picture')}
      isKeyed={Boolean(first.cutout.enable)}
      onBegin={(stop) => beginColourPick(first, stop)}
      onPick={(point, signal) => pickKeyColour(layers, point, signal)}
      onCancel={() => void resetMattingStrength(layers)}
      onEnd={endColourPick}
    />
  );
}

import type { Rectangle } from '../../../common/geometry/shapes';
import type { Gesture } from '../../../kit/form/setting';
import { putLayersOsdComponent } from '../../api/endpoints/layers';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { findLayer } from '../../device/layerRules/layerLookup';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { WindowChange } from '../actions/layerWindows';
import { layerSetting, sendEach } from '../attributes/layerSetting';
import { isPictureOsdLayer } from '../attributes/osdPicture';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';

/**
 * The place of a picture over a programme, as a setting. To the device it is no window of a layer, and has a request of
 * its own.
 */
const placeSetting = layerSetting('window', {
  tag: DeviceReportTag.layerOsdTag,
  send: sendEach(putLayersOsdComponent, ({ layerId, window }) => ({ layerId, changedValue: { position: window } })),
});

let hand: { layer: EditorLayer; gesture: Gesture<EditorLayer, Rectangle> } | undefined; // @owner view

/** Finds the picture over a programme that a change is about. It is always selected alone. */
function findOsdPicture([entry]: readonly LayerWindowEntry[]): EditorLayer | undefined {
  const layer = entry && findLayer(useEditorStore.getState().layerList, entry);
  return layer && isPictureOsdLayer(layer) ? layer : undefined;
}

/** Takes a step of a gesture that moves such a picture. False when it moves other layers. */
export function moveOsdPicture({ data, phase }: WindowChange): boolean {
  const [entry] = data;
  if (!entry) return false;
  if (hand && !findLayer([hand.layer], entry)) {
    void hand.gesture.end();
    hand = undefined;
  }
  // A picture that is gone has its gesture ended like any other.
  const layer = hand?.layer ?? findOsdPicture(data);
  if (!layer) return false;
  hand ??= { layer, gesture: placeSetting.begin([layer]) };
  const { gesture } = hand;
  if (phase !== 'cancel') gesture.move(() => entry.window);
  if (phase === 'move') return true;
  hand = undefined;
  if (phase === 'cancel') gesture.cancel();
  else void gesture.end();
  return true;
}

/** Gives such a picture another place at once. Gives nothing when the entries are about other layers. */
export function placeOsdPicture(entries: readonly LayerWindowEntry[]): Promise<boolean> | undefined {
  const layer = findOsdPicture(entries);
  const [entry] = entries;
  return layer && entry && placeSetting.set([layer], () => entry.window);
}

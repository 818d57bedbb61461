// Describes what the box of a layer shows: the live picture of its source, or what stands for it.
import { RATIO_SCALE } from '../../../../veskos/api/contract/fields';
import { isLinked } from '../../../../veskos/device/connectors/inputGroups';
import { takeOriginSignal } from '../../../../veskos/device/connectors/originSignal';
import { findEchoWindow } from '../../../../veskos/device/echo/echoWindow';
import { coversWindow } from '../../../../veskos/device/layerRules/drawnLayers';
import { isPictureSourceType, isWholeInput } from '../../../../veskos/device/sources/sourceKinds';
import { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { CropRatios } from '../../../../veskos/foundation/types/source';
import { SignalState } from '../../../model/enums';
import type { EchoWindowProps } from '../../../preview/EchoWindow';
import { isOrigin } from '../switcher/followOrigins';
import { findPictureUrl } from '../switcher/pictureAddress';
import type { SwitcherState } from '../switcher/switcherStore';

type BoxEcho = Pick<EchoWindowProps, 'streamId' | 'window' | 'rect' | 'state' | 'type' | 'pictureUrl'>;

interface Echo extends BoxEcho {
  /** The device that sends the picture, where that is not the switcher. */
  originSn?: string;
}

/** The look of a box: a colour, a picture, or nothing at all where one looks through the layer. */
export interface BoxLook {
  colour?: string;
  echo?: Echo;
}

type Lists = Pick<
  SwitcherState,
  'interfaces' | 'cameras' | 'streams' | 'origins' | 'pictures' | 'device' | 'isVirtual'
>;

/** The cut of a crop. Its numbers are shares, so any length will do for the whole. */
const toCropper = ({ xRatio, yRatio, widthRatio, heightRatio }: CropRatios) => ({
  ...{ x: xRatio, y: yRatio, width: widthRatio, height: heightRatio },
  ...{ sourceW: RATIO_SCALE, sourceH: RATIO_SCALE },
});

/** Whether a source is an input. Other kinds, such as the programme of a screen, have numbers of their own. */
const isInput = (type: LayerSourceType) =>
  isWholeInput(type) || [LayerSourceType.internal, LayerSourceType.UDisk].includes(type);

export function describeBox(layer: LayerRecord, lists: Lists): BoxLook {
  const { interfaces, cameras, streams, origins } = lists;
  const { general, colorInfo } = layer.source;
  const { sourceId, sourceType } = general;
  if (sourceType === LayerSourceType.solidColorBKG && colorInfo) {
    const { R, G, B } = colorInfo;
    return { colour: `rgb(${R} ${G} ${B})` };
  }
  if (!coversWindow(layer) || sourceType === LayerSourceType.empty) return {};

  if (isPictureSourceType(sourceType)) {
    return { echo: { pictureUrl: findPictureUrl(lists, sourceId), state: SignalState.haveSignal } };
  }
  if (sourceType === LayerSourceType.IPC) {
    const isDecoded = cameras.find((camera) => camera.sourceId === sourceId)?.state === 0;
    const { streamId, window } = findEchoWindow(sourceType, sourceId, streams, layer) ?? {};
    return { echo: { streamId, window, state: isDecoded ? SignalState.haveSignal : SignalState.noSignal } };
  }
  const isCrop = sourceType === LayerSourceType.crop;
  const input = interfaces.find(({ interfaceId, crops }) =>
    isCrop ? crops.some(({ cropId }) => cropId === sourceId) : isInput(sourceType) && interfaceId === sourceId,
  );
  if (!input) return { echo: { state: SignalState.haveSignal } };
  // Only the device into which a linked input is plugged knows its signal and sends its picture.
  const link = isLinked(input) ? input.linkInfo.sourceInfo : undefined;
  const origin = link && origins.find(({ device }) => isOrigin(device, link.identify));
  const { state } = takeOriginSignal(input, () => origin?.interfaces);
  const { crops, auxiliaryInfo, interfaceId } = input;
  const { type } = auxiliaryInfo.connectorInfo;
  if (link && !origin) return { echo: { state, type } };
  const [id, shown] = origin ? [link.sourceId, origin.streams] : [interfaceId, streams];
  const found = findEchoWindow(LayerSourceType.input, id, shown) ?? findEchoWindow(LayerSourceType.internal, id, shown);
  const crop = isCrop ? crops.find(({ cropId }) => cropId === sourceId)?.crop : undefined;
  const place = { streamId: found?.streamId, window: found?.window, rect: crop && toCropper(crop) };
  return { echo: { ...place, state, type, originSn: origin?.device.sn } };
}

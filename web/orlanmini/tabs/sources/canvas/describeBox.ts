// Describes what the box of a layer shows: the live picture of its source, or what stands for it.
import type { CropperInfo } from '../../../../kit/video/VideoPlayService';
import { RATIO_SCALE } from '../../../../veskos/api/contract/fields';
import { isLinked } from '../../../../veskos/device/connectors/inputGroups';
import { takeOriginSignal } from '../../../../veskos/device/connectors/originSignal';
import { cutOut, findEchoWindow } from '../../../../veskos/device/echo/echoWindow';
import { coversWindow } from '../../../../veskos/device/layerRules/drawnLayers';
import { isPictureSourceType, isWholeInput } from '../../../../veskos/device/sources/sourceKinds';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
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

/** The whole of a source. All parts of it are given as shares, so any length will do. */
const WHOLE = { x: 0, y: 0, width: RATIO_SCALE, height: RATIO_SCALE };

/** The part of an input that a layer shows. It may crop a source that is a crop of the input itself. */
function findShownPart({ crop }: LayerRecord, sourceCrop?: CropRatios): CropperInfo | undefined {
  const isCropped = crop.enable === OnOff.on && crop.widthRatio > 0 && crop.heightRatio > 0;
  const crops = [sourceCrop, isCropped ? crop : undefined].filter((one) => one !== undefined);
  if (crops.length === 0) return undefined;
  return { ...crops.reduce(cutOut, WHOLE), sourceW: RATIO_SCALE, sourceH: RATIO_SCALE };
}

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
    const state = isDecoded ? SignalState.haveSignal : SignalState.noSignal;
    return { echo: { streamId, window, rect: findShownPart(layer), state } };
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
  const place = { streamId: found?.streamId, window: found?.window, rect: findShownPart(layer, crop) };
  return { echo: { ...place, state, type, originSn: origin?.device.sn } };
}

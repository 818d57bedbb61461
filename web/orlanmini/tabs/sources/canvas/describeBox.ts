// What the box of a layer shows: the live picture of its source, or what stands for it.
import { RATIO_SCALE } from '../../../../veskos/api/contract/fields';
import { findEchoWindow } from '../../../../veskos/device/echo/echoWindow';
import { coversWindow } from '../../../../veskos/device/layerRules/drawnLayers';
import { isWholeInput } from '../../../../veskos/device/sources/sourceKinds';
import { LayerSourceType, SourceLinkMode } from '../../../../veskos/foundation/enums/source';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { CropRatios } from '../../../../veskos/foundation/types/source';
import { SignalState } from '../../../model/enums';
import type { EchoWindowProps } from '../../../preview/EchoWindow';
import type { SwitcherState } from '../switcher/switcherStore';

type BoxEcho = Pick<EchoWindowProps, 'streamId' | 'window' | 'rect' | 'state' | 'type'>;

/** A colour, a live picture, or nothing at all where one looks through the layer. */
export interface BoxLook {
  colour?: string;
  echo?: BoxEcho;
}

type Lists = Pick<SwitcherState, 'interfaces' | 'cameras' | 'streams'>;

/** The numbers of a crop are shares, so any length will do for the whole. */
const toCropper = ({ xRatio, yRatio, widthRatio, heightRatio }: CropRatios) => ({
  ...{ x: xRatio, y: yRatio, width: widthRatio, height: heightRatio },
  ...{ sourceW: RATIO_SCALE, sourceH: RATIO_SCALE },
});

/** Other kinds, such as the programme of a screen, have numbers of their own. */
const isInput = (type: LayerSourceType) => isWholeInput(type) || type === LayerSourceType.internal;

export function describeBox(layer: LayerRecord, { interfaces, cameras, streams }: Lists): BoxLook {
  const { general, colorInfo } = layer.source;
  const { sourceId, sourceType } = general;
  if (sourceType === LayerSourceType.solidColorBKG && colorInfo) {
    const { R, G, B } = colorInfo;
    return { colour: `rgb(${R} ${G} ${B})` };
  }
  if (!coversWindow(layer) || sourceType === LayerSourceType.empty) return {};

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
  const { state, linkInfo, crops, auxiliaryInfo, interfaceId } = input;
  const { type } = auxiliaryInfo.connectorInfo;
  // Only the device into which it is plugged sends its picture.
  if (linkInfo?.isLink === SourceLinkMode.link) return { echo: { state, type } };
  const found =
    findEchoWindow(LayerSourceType.input, interfaceId, streams) ??
    findEchoWindow(LayerSourceType.internal, interfaceId, streams);
  const crop = isCrop ? crops.find(({ cropId }) => cropId === sourceId)?.crop : undefined;
  return { echo: { streamId: found?.streamId, window: found?.window, rect: crop && toCropper(crop), state, type } };
}

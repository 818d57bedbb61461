import { memo } from 'react';
import type { Rectangle } from '../../common/geometry/shapes';
import { isEqual } from '../../common/isEqual';
import type { CropperInfo, VideoPlayService } from '../../kit/video/VideoPlayService';
import { OnOff } from '../../veskos/foundation/enums/screen';
import { SIGNAL_PRESENT_STATES } from '../../veskos/foundation/tables/interfaceIcons';
import { type InterfaceType, SignalState } from '../model/enums';
import { CanvasEcho } from './CanvasEcho';

export interface EchoWindowProps {
  /** The live pictures of the device, from `VideoPlayServiceRegistry`. */
  videoInstance?: VideoPlayService;
  canvasId: string;
  /** The stream that shows the source, as `findEchoWindow` gives it. */
  streamId?: number;
  window?: Rectangle;
  /** The part of the source that is shown. */
  rect?: CropperInfo;
  /** The address of a still picture that is shown instead. */
  pictureUrl?: string;
  state: SignalState;
  type?: InterfaceType;
  isVirtualDevice?: boolean;
  /** Whether the operator wants live pictures. */
  echoState?: OnOff;
  isNotSupportEcho?: boolean;
  /** How much the view around this is enlarged. */
  uiScale?: number;
}

/** Shows the live picture of a source, or says why there is none. It is drawn anew only when its properties change. */
export const EchoWindow = memo(
  function EchoWindow({
    videoInstance,
    canvasId,
    streamId,
    window,
    rect,
    pictureUrl,
    state,
    type,
    isVirtualDevice,
    echoState = OnOff.on,
    isNotSupportEcho,
    uiScale,
  }: EchoWindowProps) {
    return (
      <CanvasEcho
        id={canvasId}
        streamId={streamId}
        videoPlayerInstance={videoInstance}
        rect={window}
        cropperInfo={rect}
        pictureUrl={pictureUrl}
        isHaveSignal={SIGNAL_PRESENT_STATES.includes(state)}
        isOverLoad={state === SignalState.superLoad}
        isFake={isVirtualDevice}
        isON={echoState === OnOff.on}
        signalType={type}
        signalState={state}
        isNotSupportEcho={isNotSupportEcho}
        uiScale={uiScale}
      />
    );
  },
  (
    { videoInstance: oldService, ...old },
    { videoInstance: service, ...next },
    // The services of two devices are told apart as objects, since they differ in nothing that could be compared.
  ) => oldService === service && isEqual(old, next),
);

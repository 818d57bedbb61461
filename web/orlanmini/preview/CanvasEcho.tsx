import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Rectangle } from '../../common/geometry/shapes';
import { isKitIconName, KitIcon } from '../../kit/controls/iconFont';
import type { CropperInfo, VideoPlayService } from '../../kit/video/VideoPlayService';
import { INTERFACE_ICON_CLASS } from '../../veskos/foundation/tables/interfaceIcons';
import { useFormatMessage } from '../messages/lookup';
import { type InterfaceType, SignalState } from '../model/enums';
import './canvasEcho.css';

interface LiveCanvasProps {
  /** The id of the canvas in the page. */
  id: string;
  /** The stream that shows the source. Without it and `rect` the device sends no picture. */
  streamId?: number;
  /** The source's window in the stream. */
  rect?: Rectangle;
  /** The part of the source that is shown. */
  cropperInfo?: CropperInfo;
  videoPlayerInstance?: VideoPlayService;
  /** Called at the first live picture, and whenever it goes or comes back. */
  echoInitCallback?(isLive: boolean): void;
}

export interface CanvasEchoProps extends LiveCanvasProps {
  /** The address of a still picture that is shown instead. */
  pictureUrl?: string;
  /** Whether the live pictures are on, which is for the operator to choose. */
  isON?: boolean;
  isOverLoad?: boolean;
  isHaveSignal?: boolean;
  /** Whether the device is a virtual one. */
  isFake?: boolean;
  isNotSupportEcho?: boolean;
  signalType?: InterfaceType;
  signalState?: SignalState;
  /** How much the view around this is enlarged. What stands in for a picture keeps its size. */
  uiScale?: number;
  /** What lies behind the picture. */
  children?: ReactNode;
}

/** Fills its parent with the live picture of a source, or else says why there is none. */
export function CanvasEcho({ children, ...source }: CanvasEchoProps) {
  return (
    <div className="screen-video">
      {children}
      <Picture {...source} />
    </div>
  );
}

function Picture(source: CanvasEchoProps) {
  const {
    pictureUrl,
    isON = true,
    isOverLoad = false,
    isHaveSignal = true,
    isFake = false,
    isNotSupportEcho = false,
    signalType,
    signalState,
    uiScale = 1,
  } = source;
  const formatMessage = useFormatMessage();
  const scale = uiScale > 0 ? 1 / uiScale : 1;

  if (pictureUrl && isON && !isNotSupportEcho) {
    return <img className="picture-echo-preview" src={pictureUrl} alt="" draggable={false} />;
  }
  if (isFake && !isNotSupportEcho) {
    return <StandIn scale={scale} icon="icon-shebeiicon" text={formatMessage({ id: 'device-badge-virtual' })} />;
  }
  if (isON && isOverLoad) return <StandIn scale={scale} text={formatMessage({ id: 'input-echo-over-load' })} />;
  if (!isHaveSignal || isNotSupportEcho) {
    const noSignalId =
      signalState === SignalState.disabled ? 'device-panel-title-name-hint-state-disabled' : 'input-echo-no-signal';
    const textId = isHaveSignal ? 'live-picture-none' : noSignalId;
    return (
      <StandIn
        scale={scale}
        icon={signalType ? INTERFACE_ICON_CLASS[signalType] : undefined}
        text={formatMessage({ id: textId })}
      />
    );
  }
  if (!isON) {
    return <StandIn scale={scale} icon="icon-eye-off-line" text={formatMessage({ id: 'input-echo-closed' })} />;
  }
  return <LiveCanvas {...source} scale={scale} />;
}

/** What is shown in place of a picture. A connector that has no icon is named instead. */
function StandIn({ icon = '', text, scale }: { icon?: string; text: string; scale: number }) {
  return (
    <div className="canvas-echo-close" title={text}>
      <span style={{ scale }}>
        {isKitIconName(icon) ? <KitIcon type={icon} /> : icon}
        <small>{text}</small>
      </span>
    </div>
  );
}

function LiveCanvas({
  id,
  streamId,
  rect,
  cropperInfo,
  videoPlayerInstance: service,
  echoInitCallback,
  scale,
}: LiveCanvasProps & { scale: number }) {
  const formatMessage = useFormatMessage();
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isLive, setLive] = useState(false);
  const place = streamId !== undefined && rect ? { streamId, ...rect, cropperInfo } : undefined;
  const readPlace = useEffectEvent(() => place);
  const note = useEffectEvent((isLiveNow: boolean) => {
    setLive(isLiveNow);
    echoInitCallback?.(isLiveNow);
  });
  const isOffered = place !== undefined;

  useEffect(() => {
    const [element, shown] = [canvas.current, readPlace()];
    if (!service || !element || !isOffered || !shown) return;
    service.registerCanvas({ ...shown, canvas: element, callback: (isLiveNow) => note(isLiveNow) });
    return () => service.unRegisterCanvas(element);
  }, [service, isOffered]);

  // The place is compared by its text, since most views hand in the same one as another record.
  const placeText = JSON.stringify(place);
  useEffect(() => {
    if (service && canvas.current && placeText) service.updatePlayerInfo(canvas.current, JSON.parse(placeText));
  }, [service, placeText]);

  const standIn = formatMessage({ id: isOffered ? 'live-picture-late' : 'live-picture-none' });
  return (
    <>
      <canvas id={id} ref={canvas} />
      {!isLive && <StandIn scale={scale} text={standIn} />}
    </>
  );
}

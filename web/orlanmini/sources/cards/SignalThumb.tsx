import { Tooltip } from 'antd';
import { memo, type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { isEqual } from '../../../common/isEqual';
import { KitIcon } from '../../../kit/controls/iconFont';
import { trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { VideoPlayServiceRegistry } from '../../../kit/video/VideoPlayServiceRegistry';
import { usePageRuntime } from '../../locale/PageRuntime';
import { useFormatMessage } from '../../messages/lookup';
import { InterfaceLinkType, SignalState, SourceType } from '../../model/enums';
import { EchoWindow } from '../../preview/EchoWindow';
import type { SignalRecord } from '../model/records';
import {
  findSignalWindow,
  formatConnector,
  formatLinkWidth,
  formatSourceTiming,
  getConnectorType,
  getCropRect,
  getSignalLook,
  type InputEchoParams,
  isBackupInUse,
  isLinkedSignal,
  isThreeDSource,
} from './describeSignal';
import './signalThumb.css';

export interface SignalThumbProps {
  signal: SignalRecord;
  /** Whether to say so when the picture is that of the backup. */
  showBackup?: boolean;
  /** The pictures of the device that shows the source. */
  inputEchoParams?: InputEchoParams;
  isNotSupportEcho?: boolean;
  /** What stands beside the name. */
  moreActionNode?: ReactNode;
}

/** From which length on a name may be cut off. */
const SHORT_NAME_LENGTH = 10;
const PRESS_REACH_PX = 4;

/** The card of a source, with its live picture. */
export const SignalThumb = memo(
  function SignalThumb(props: SignalThumbProps) {
    const { signal, showBackup, inputEchoParams, isNotSupportEcho = false, moreActionNode } = props;
    const formatMessage = useFormatMessage();
    const runtime = usePageRuntime();
    const id = useId();
    const stopDrag = useRef<() => void>(undefined);
    const [isDragged, setDragged] = useState(false);
    useEffect(() => () => stopDrag.current?.(), []);

    const { general, state = SignalState.noSignal, sourceDisabled, threeD, backupData, auxiliaryInfo } = signal;
    const name = general.name ?? '';
    const place = findSignalWindow(signal, inputEchoParams);
    const crop = getCropRect(signal);
    const classes = [
      'signal-thumb',
      runtime === 'pc' && 'signal-thumb-pc',
      sourceDisabled && 'signal-thumb-disable',
      isDragged && 'signal-thumb-drag-active',
    ];

    return (
      <div
        className={classes.filter(Boolean).join(' ')}
        onPointerDown={({ button, nativeEvent }) => {
          if (button !== 0 || sourceDisabled) return;
          const end = () => setDragged(false);
          stopDrag.current = trackPointerDrag(
            nativeEvent,
            { onStart: () => setDragged(true), onDrop: end, onCancel: end },
            PRESS_REACH_PX,
            ({ x, y }) => Math.hypot(x, y) > PRESS_REACH_PX,
          );
        }}
      >
        <header>
          <Tooltip
            title={name.length > SHORT_NAME_LENGTH ? name : undefined}
            color="#000000aa"
            classNames={{ root: 'nameToolTip' }}
            mouseLeaveDelay={0}
          >
            <span className="name">
              <i className="state" data-look={getSignalLook(state)} />
              <span>{name}</span>
            </span>
          </Tooltip>
          {moreActionNode}
        </header>
        {/* Screen readers get only the name of the card. */}
        <div className="picture" aria-hidden>
          <EchoWindow
            // The id contains the place, so that another place in the stream gets a canvas of its own.
            canvasId={`thumb-source-${id}-${JSON.stringify([place?.streamId, place?.window, crop, state])}`}
            videoInstance={inputEchoParams && VideoPlayServiceRegistry.getInstance(inputEchoParams.sn)}
            streamId={place?.streamId}
            window={place?.window}
            rect={crop}
            state={state}
            // A camera has no connector to name: that of its network port would say nothing.
            type={signal.sourceType === SourceType.IPC ? undefined : (signal.type ?? getConnectorType(signal))}
            isVirtualDevice={inputEchoParams?.isVirtualDevice}
            echoState={inputEchoParams?.echoState}
            isNotSupportEcho={isNotSupportEcho}
          />
          <div className="badges">
            {isThreeDSource(threeD) && <span>3D</span>}
            {backupData &&
              (showBackup && isBackupInUse(signal) ? (
                <span className="backup">{formatMessage({ id: 'interface-source-type-backup' })}</span>
              ) : (
                <span>
                  <KitIcon type="icon-genghuan" />
                </span>
              ))}
            {isLinkedSignal(signal) && <span>Link</span>}
            <span data-wide={auxiliaryInfo.connectorInfo.capacity === InterfaceLinkType._4k}>
              {formatLinkWidth(signal)}
            </span>
          </div>
        </div>
        <footer aria-hidden>
          <span>{formatSourceTiming(signal)}</span>
          {!signal.cropIdObj && <span>{formatConnector(signal)}</span>}
        </footer>
      </div>
    );
  },
  // Elements are told apart as objects, since they hold more than can be compared.
  ({ moreActionNode: oldNode, ...old }, { moreActionNode: node, ...next }) => oldNode === node && isEqual(old, next),
);

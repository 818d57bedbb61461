import { useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { StateMark, type Tone } from '../../../kit/controls/smallControls';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { PullStreamState } from '../../foundation/enums/interface';
import type { MessageId } from '../../foundation/messages/lookup';
import { FileInput } from '../../foundation/ui/FileInput';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { readPullState, usePullState } from './pullState';
import {
  removeSdpFile,
  SDP_EXTENSION,
  SDP_UPLOAD_TEXTS,
  SdpUploadState,
  uploadSdpFile,
  uploadSdpWithDialog,
} from './sdpFiles';
import './streams.css';

const PULL_STATES: Readonly<Record<PullStreamState, { tone: Tone; textId: MessageId }>> = {
  [PullStreamState.noSignal]: { tone: 'quiet', textId: 'device-video-pullFlow-noSignal' },
  [PullStreamState.pulling]: { tone: 'attention', textId: 'device-video-pullFlow-pulling' },
  [PullStreamState.success]: { tone: 'good', textId: 'device-video-pullFlow-success' },
  [PullStreamState.fail]: { tone: 'error', textId: 'device-video-pullFlow-fail' },
};

interface StreamFactsProps {
  record: DeviceInterface;
  /** Why nothing can be changed now. */
  obstacle: MessageId | undefined;
}

/** Whether the stream of an input arrives, and the file that describes it. */
export function StreamFacts({ record, obstacle }: StreamFactsProps) {
  const formatMessage = useFormatMessage();
  const state = usePullState(record);
  const pull = state === undefined ? undefined : PULL_STATES[state];
  const advice = formatMessage({ id: 'device-video-pullFlow-tips' });
  return (
    <div className="stream-facts">
      <div
        className="fenn-field-row"
        title={formatMessage({ id: 'device-video-pullFlow-tips' })}
        data-field="pullState"
      >
        <span className="fenn-field-label">{formatMessage({ id: 'device-video-pullFlow' })}</span>
        <StateMark tone={pull?.tone ?? 'quiet'}>
          {pull ? formatMessage({ id: pull.textId }) : EMPTY_VALUE_TEXT}
        </StateMark>
      </div>
      {state === PullStreamState.fail && <p>{advice}</p>}
      <SdpFileRow record={record} obstacle={obstacle} />
    </div>
  );
}

function SdpFileRow({ record, obstacle }: StreamFactsProps) {
  const formatMessage = useFormatMessage();
  const picker = useRef<HTMLInputElement>(null);
  const [isBusy, setBusy] = useState(false);
  const [result, setResult] = useState<SdpUploadState>();
  const fileName = record.fileInfo?.fileName;
  const reason = obstacle && formatMessage({ id: obstacle });
  const isDisabled = isBusy || obstacle !== undefined;

  async function run(work: Promise<void>): Promise<void> {
    setBusy(true);
    setResult(undefined);
    await work.finally(() => setBusy(false));
  }
  function end(state: SdpUploadState | undefined): void {
    setResult(state);
    void readPullState(record);
  }

  return (
    <>
      <div className="fenn-field-row" data-field="sdpFile">
        <span className="fenn-field-label">{formatMessage({ id: 'device-video-SDP-file' })}</span>
        {fileName ? (
          <span className="sdp-name">
            <span title={fileName}>{fileName}</span>
            <IconButton
              icon="icon-shanchu"
              size="small"
              label={formatMessage({ id: 'sdp-remove' })}
              title={reason}
              disabled={isDisabled}
              onClick={() => void run(removeSdpFile(record))}
            />
          </span>
        ) : (
          <KitButton
            size="small"
            title={reason}
            disabled={isDisabled}
            onClick={() =>
              window.desktopBridge ? void run(uploadSdpWithDialog(record, end)) : picker.current?.click()
            }
          >
            {formatMessage({ id: 'device-video-SDP-upload' })}
          </KitButton>
        )}
        <FileInput
          ref={picker}
          extensions={[SDP_EXTENSION]}
          onChoose={([file]) => file && void run(uploadSdpFile(record, file).then(end))}
        />
      </div>
      {result && (
        <p role="status">
          <StateMark tone={result === SdpUploadState.success ? 'good' : 'error'}>
            {formatMessage({ id: SDP_UPLOAD_TEXTS[result] })}
          </StateMark>
        </p>
      )}
    </>
  );
}

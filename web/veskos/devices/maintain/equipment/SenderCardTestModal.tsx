import { Alert } from 'antd';
import { useEffect, useState } from 'react';
import { isRecord } from '../../../../common/isRecord';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../../kit/controls/modals';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess, type ServiceReply } from '../../../api/client/serviceReply';
import {
  getNodeToolingtestCapacityMode,
  getNodeToolingtestMode,
  getNodeToolingtestNetData,
  postNodeToolingtestNetOperate,
} from '../../../api/endpoints/monitoring';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ScreensAtStake } from '../../settings/ScreensAtStake';

const READS = [
  ['card-test-mode', getNodeToolingtestMode],
  ['card-test-capacity', getNodeToolingtestCapacityMode],
  ['card-test-net', getNodeToolingtestNetData],
] as const satisfies readonly (readonly [MessageId, unknown])[];

interface SenderCardTestModalProps {
  sn: string | undefined;
  visible: boolean;
  onCancel(): void;
}

/** The window in which the sending cards of a device are tested. A click beside it does not close it. */
export const SenderCardTestModal = ({ sn, visible, onCancel }: SenderCardTestModalProps) => (
  <KitModal
    open={visible}
    centered
    width={1200}
    styles={{ container: { height: 800 } }}
    footer={null}
    closable={false}
    onCancel={onCancel}
    mask={{ closable: false }}
    destroyOnHidden
    title={useFormatMessage()({ id: 'senderCardTest.title' })}
  >
    {sn && <CardTest sn={sn} onCancel={onCancel} />}
  </KitModal>
);

/** Starts the test, and shows what the device says. Its answers are for the factory and are not put into words. */
function CardTest({ sn, onCancel }: { sn: string; onCancel(): void }) {
  const formatMessage = useFormatMessage();
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName);
  const [replies, setReplies] = useState<readonly ServiceReply[]>([]);
  const [failure, setFailure] = useState<string>();
  const [isRunning, setRunning] = useState(false);
  // One after another: a device has other things to do as well.
  async function read(): Promise<void> {
    const answers: ServiceReply[] = [];
    for (const [, ask] of READS) answers.push(await ask({ sn }));
    setReplies(answers);
  }
  useEffect(() => void read(), []);

  async function start(): Promise<void> {
    setRunning(true);
    setFailure(undefined);
    const reply = await postNodeToolingtestNetOperate({ enable: OnOff.on }, { sn });
    if (!isSuccess(reply)) setFailure(describeRefusal(reply));
    await read();
    setRunning(false);
  }

  return (
    <div className="card-test">
      <header>
        <strong className="ellipsis">{name}</strong>
        <KitButton type="primary" data-command="start" loading={isRunning} onClick={() => void start()}>
          {formatMessage({ id: 'card-test-start' })}
        </KitButton>
        <KitButton data-command="close" onClick={onCancel}>
          {formatMessage({ id: 'common-operation-close' })}
        </KitButton>
      </header>
      <ScreensAtStake snList={[sn]} messageId="project-import-on-air" />
      {failure && <Alert showIcon type="error" title={failure} />}
      <div className="answers">
        {READS.map(([id], place) => (
          <section key={id}>
            <h3 className="group-title">{formatMessage({ id })}</h3>
            <Answer reply={replies[place]} />
          </section>
        ))}
      </div>
    </div>
  );
}

function Answer({ reply }: { reply: ServiceReply | undefined }) {
  const formatMessage = useFormatMessage();
  if (!reply) return <p className="quiet">{formatMessage({ id: 'loading' })}</p>;
  if (!isSuccess(reply)) return <p className="quiet">{describeRefusal(reply)}</p>;
  const entries = listEntries(reply.data);
  if (entries.length === 0) return <p className="quiet">{formatMessage({ id: 'card-test-nothing' })}</p>;
  return (
    <dl>
      {entries.map(([path, value]) => (
        <div key={path}>
          <dt>{path}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}

/** Every plain value in the answer, by its path. */
function listEntries(value: unknown, path = ''): [path: string, value: string][] {
  if (!Array.isArray(value) && !isRecord(value)) return path ? [[path, String(value)]] : [];
  return Object.entries(value).flatMap(([key, one]) => listEntries(one, path ? `${path}.${key}` : key));
}

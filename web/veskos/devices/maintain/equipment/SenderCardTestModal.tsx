/*
 * Draws a window that starts a test of a device's sending cards and shows what the device answers.
 * An inner layer picks the testable devices and remounts the test whenever the chosen one changes.
 * Each mount, refresh and start leads to a read, which asks for the readings in turn and stores
 * the replies together, unless a newer read has begun. The replies keep the order of the readings
 * table, as each section finds its own by position. From there, nested values become a list of
 * paths, and arrays of records become tables.
 */
import { Alert, Select } from 'antd';
import { type ReactNode, useEffect, useState } from 'react';
import { isRecord } from '../../../../common/isRecord';
import { newestOnly } from '../../../../common/newestOnly';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../../kit/controls/modals';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess, type ServiceReply } from '../../../api/client/serviceReply';
import {
  getNodeToolingtestCapacityMode,
  getNodeToolingtestMode,
  getNodeToolingtestNetData,
  postNodeToolingtestNetOperate,
} from '../../../api/endpoints/monitoring';
import { useSettingPageStore } from '../../../api/loading/settingPageStore';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { hasSenderCardSupport } from '../../../device/cards/senderCardSupport';
import { givesData } from '../../../device/core/DeviceManager';
import { isVirtualDevice } from '../../../device/project/projectMembers';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ScreensAtStake } from '../../settings/ScreensAtStake';
import { DeviceProvider, useDeviceContext } from './DeviceProvider';
import { useTestedSn } from './useTestedSn';

/** The readings of a device, each with the text for its failure. */
const READS = [
  ['card-test-mode', getNodeToolingtestMode, 'toolingDetection.modelDataGetFailed'],
  ['card-test-capacity', getNodeToolingtestCapacityMode, 'toolingDetection.capacityModeFetchFailed'],
  ['card-test-net', getNodeToolingtestNetData, 'toolingDetection.networkCheckDataFailed'],
] as const satisfies readonly (readonly [MessageId, unknown, MessageId])[];

interface SenderCardTestModalProps {
  /** The device that is tested first. The operator can go on to another one in the window. */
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
    {sn && (
      <DeviceProvider>
        <ChosenCardTest firstSn={sn} onCancel={onCancel} />
      </DeviceProvider>
    )}
  </KitModal>
);

/** Whether a device can be tested. A virtual one has no cards, and shares its address with others. */
const isTestable = (device: DeviceRecord) =>
  givesData(device) && !isVirtualDevice(device.sn) && hasSenderCardSupport(device.sn);

function ChosenCardTest({ firstSn, onCancel }: { firstSn: string; onCancel(): void }) {
  const formatMessage = useFormatMessage();
  const { setSelectedDeviceIp } = useDeviceContext();
  // Keeps the shared flag up for as long as this content is mounted. The window destroys its
  // content when hidden, so closing it lowers the flag too.
  useEffect(() => {
    const { setShowSenderTestModal } = useSettingPageStore.getState();
    setShowSenderTestModal(true);
    return () => setShowSenderTestModal(false);
  }, []);
  // The selector returns the stored list itself, and the filter runs outside it. A selector that
  // filtered would give a new array at each call, which the store would take for a change.
  const devices = useDeviceListStore((state) => state.allDeviceList).filter(isTestable);
  const sn = useTestedSn(devices, firstSn);
  // The key gives each device a fresh test. Without it, the replies, the failure and the running
  // mark of the device before would stay on screen under the new one, and nothing would read the
  // new one.
  return (
    <CardTest key={sn} sn={sn} onCancel={onCancel}>
      <Select
        aria-label={formatMessage({ id: 'toolingDetection.deviceSelection' })}
        value={devices.find((device) => device.sn === sn)?.ip}
        placeholder={formatMessage({ id: 'senderCardTest.noAvailableDevices' })}
        options={devices.map(({ ip, deviceName }) => ({ value: ip, label: `${deviceName} (${ip})` }))}
        onChange={setSelectedDeviceIp}
      />
    </CardTest>
  );
}

/**
 * The test of a device. It shows the device's answers as they are: they are for the factory and are not put into words.
 */
function CardTest({ sn, onCancel, children }: { sn: string; onCancel(): void; children: ReactNode }) {
  const formatMessage = useFormatMessage();
  const [replies, setReplies] = useState<readonly ServiceReply[]>([]);
  const [failure, setFailure] = useState<string>();
  const [isRunning, setRunning] = useState(false);
  // The function is handed over uncalled, so React runs it for the first render and keeps what it
  // gives. A new tracker per render could not tell an old read from a new one.
  const [readings] = useState(newestOnly);
  // Reads the device step by step, as it has other things to do as well.
  async function read(): Promise<void> {
    // Must come before the first request. If the read from opening still waits for its third
    // reading when a start has led to a read of its own, the older one is no longer the newest at
    // its end, and its answers are dropped.
    const isNewest = readings.begin();
    const answers: ServiceReply[] = [];
    for (const [, ask] of READS) answers.push(await ask({ sn }));
    if (isNewest()) setReplies(answers);
  }
  // Runs on mount alone, which is enough as another device means another mount. The promise is
  // discarded because React would take a returned value for a cleanup function.
  useEffect(() => void read(), []);

  // Switches the test on and then reads the device again, whether it agreed or refused. The
  // running mark stays until that read is over, so the refresh button is disabled in between.
  async function start(): Promise<void> {
    setRunning(true);
    setFailure(undefined);
    const reply = await postNodeToolingtestNetOperate({ enable: OnOff.on }, { sn });
    if (isSuccess(reply)) toast.success(formatMessage({ id: 'toolingDetection.enableSuccess' }));
    else setFailure(formatMessage({ id: 'toolingDetection.enableFailed' }, { message: describeRefusal(reply) }));
    await read();
    setRunning(false);
  }

  return (
    <div className="card-test">
      <header>
        {children}
        <span className="spring" />
        <KitButton data-command="refresh" disabled={isRunning} onClick={() => void read()}>
          {formatMessage({ id: 'toolingDetection.refresh' })}
        </KitButton>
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
        {READS.map(([id, , failureId], place) => (
          <section key={id}>
            <h3 className="group-title">{formatMessage({ id })}</h3>
            <Answer reply={replies[place]} failureId={failureId} />
          </section>
        ))}
      </div>
    </div>
  );
}

function Answer({ reply, failureId }: { reply: ServiceReply | undefined; failureId: MessageId }) {
  const formatMessage = useFormatMessage();
  if (!reply) return <p className="quiet">{formatMessage({ id: 'loading' })}</p>;
  if (!isSuccess(reply)) {
    return <p className="quiet">{`${formatMessage({ id: failureId })} ${describeRefusal(reply)}`}</p>;
  }
  // Data that is not a record is put under an empty name, so that the steps below have one shape
  // to deal with. For null this leaves no entry and no table, and the text for an empty answer is
  // shown.
  const parts = Object.entries(isRecord(reply.data) ? reply.data : { '': reply.data });
  // For { temp: { a: 1 }, ports: [{ port: 1 }] }, the first part gives the entry temp.a with the
  // value 1, and ports is left for a table.
  const entries = parts.filter(([, part]) => !isTable(part)).flatMap(([name, part]) => listEntries(part, name));
  const tables = parts.filter((part): part is [string, Row[]] => isTable(part[1]));
  if (entries.length + tables.length === 0) {
    return <p className="quiet">{formatMessage({ id: 'card-test-nothing' })}</p>;
  }
  return (
    <>
      <dl>
        {entries.map(([path, value]) => (
          <div key={path}>
            <dt>{path}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      {tables.map(([name, rows]) => (
        <AnswerTable key={name} rows={rows} />
      ))}
    </>
  );
}

type Row = Record<string, unknown>;

/**
 * An empty array would pass every(), so the length is checked first. It then counts as a plain
 * part without entries, instead of a table without columns.
 */
const isTable = (value: unknown): value is Row[] => Array.isArray(value) && value.length > 0 && value.every(isRecord);

/** The titles of the known values of a port. A device may tell others too, which keep their own names. */
const COLUMN_TITLES: Readonly<Record<string, MessageId | undefined>> = {
  port: 'toolingDetection.table.port',
  frameRate: 'toolingDetection.table.frameRate',
  phaseDifference: 'toolingDetection.table.phaseDifference',
  syncDetection: 'toolingDetection.table.syncDetection',
  sourceDropDetection: 'toolingDetection.table.sourceDropDetection',
  sourceDropCount: 'toolingDetection.table.sourceDropCount',
  errorCodeDetection: 'toolingDetection.table.errorCodeDetection',
  errorCodeCount: 'toolingDetection.table.errorCodeCount',
  abnormalDetection: 'toolingDetection.table.abnormalDetection',
  abnormalFrameCount: 'toolingDetection.table.abnormalFrameCount',
};

function AnswerTable({ rows }: { rows: readonly Row[] }) {
  const formatMessage = useFormatMessage();
  // Rows may differ in what they hold, so the columns are the names found in any row, without
  // repeats, in the order of first sight. A row with port and frameRate, then one with port and
  // errorCodeCount, give port, frameRate, errorCodeCount.
  const columns = [...new Set(rows.flatMap(Object.keys))];
  return (
    <table>
      <thead>
        <tr>
          {columns.map((column) => {
            const id = COLUMN_TITLES[column];
            return <th key={column}>{id ? formatMessage({ id }) : column}</th>;
          })}
        </tr>
      </thead>
      <tbody>
        {rows.map((row, place) => (
          <tr key={place}>
            {columns.map((column) => (
              <td key={column}>
                {listEntries(row[column], column)
                  .map(([, value]) => value)
                  .join(', ')}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}

/** Lists every plain value in the answer, by its path. */
function listEntries(value: unknown, path = ''): [path: string, value: string][] {
  // { a: { b: 1 }, c: [2, 3] } gives a.b = 1, c.0 = 2 and c.1 = 3. An empty object or array gives
  // nothing, and neither does a plain value at the very top, which has no path to be listed by.
  if (!Array.isArray(value) && !isRecord(value)) return path ? [[path, String(value)]] : [];
  return Object.entries(value).flatMap(([key, one]) => listEntries(one, path ? `${path}.${key}` : key));
}

import { useCallback, useEffect, useState } from 'react';
import { newestOnly } from '../../../../common/newestOnly';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../../kit/controls/modals';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import { getCabinetBcpExport } from '../../../api/endpoints/cabinets';
import { getPacketList } from '../../../api/endpoints/topology';
import { chooseTarget } from '../../../api/files/chooseFiles';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { lasting } from '../../../api/stores/terms';
import { CabinetLibraryKind } from '../../../foundation/enums/device';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { colon } from '../../../foundation/messages/colon';
import type { CabinetLibraryEntry } from '../../../foundation/types/cabinet';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { CabinetUploadFileType } from '../checkCabinetUploadFile';
import { FileChoice, findChoiceFlaw } from '../FileChoice';
import { BcpCabinetListView } from './BcpCabinetListView';
import { uploadToLibrary } from './uploadToLibrary';

export interface LibraryRow extends CabinetLibraryEntry {
  sn: string;
}

const KINDS = [CabinetUploadFileType.bcpFileType, CabinetUploadFileType.rcfgxFileType];
const LIBRARY_EXTENSION = 'bcp';

/** The view of the cabinet libraries of the devices: what they hold, with the cabinets that use it. */
export function BcpLibraryMain({ onClose }: { onClose(): void }) {
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const walls = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const [entries, setEntries] = useState<readonly LibraryRow[]>();
  const [failure, setFailure] = useState<Failure>();
  const [snList, setSnList] = useState<readonly string[]>([]);
  const [chosenKey, setChosenKey] = useState<string>();
  const [file, setFile] = useState<File>();
  /** Which devices have taken a file that others have refused. They would refuse it at the next try. */
  const [taken, setTaken] = useState<readonly { file: File; sn: string }[]>([]);
  const [isBusy, setBusy] = useState(false);

  const [readings] = useState(newestOnly);
  const load = useCallback(async () => {
    const isNewest = readings.begin();
    const reply = await getPacketList();
    // A slow list from before an upload lacks the new entry.
    if (!isNewest()) return;
    setFailure(isSuccess(reply) ? undefined : reply);
    if (isSuccess(reply)) setEntries(reply.data ?? []);
  }, []);
  useEffect(() => void load(), [load]);

  const known = devices.filter(({ sn }) => snList.length === 0 || snList.includes(sn));
  const shown = (entries ?? []).filter(({ sn }) => known.some((device) => device.sn === sn));
  const chosen = shown.find((entry) => toKey(entry) === chosenKey) ?? shown[0];
  // A device with cabinets has a library, even while that is empty.
  const owners = [...(entries ?? []), ...walls.filter(({ netPortList }) => netPortList.length > 0)];
  const targets = known.filter(
    ({ sn }) => owners.some((owner) => owner.sn === sn) && !taken.some((one) => one.sn === sn && one.file === file),
  );
  const isSound = file && !findChoiceFlaw(file, KINDS);

  async function upload(): Promise<void> {
    if (!file) return;
    setBusy(true);
    const isOpen = lasting();
    const reasons = await Promise.all(
      targets.map(async ({ sn, deviceName }) => {
        const reason = await uploadToLibrary(sn, file);
        return reason && `${deviceName}${colon()}${reason}`;
      }),
    );
    setBusy(false);
    if (!isOpen()) return load();
    const told = reasons.filter(Boolean).join('\n');
    if (told) {
      toast.error(told);
      setTaken((old) => [...old, ...targets.flatMap(({ sn }, at) => (reasons[at] ? [] : { file, sn }))]);
    } else {
      toast.success(formatMessage({ id: 'BCP-cabinet-upload-success' }));
      // Another file may have been chosen meanwhile.
      setFile((now) => (now === file ? undefined : now));
    }
    await load();
  }

  async function exportEntry({ sn, id, name, version }: LibraryRow) {
    setBusy(true);
    const reply = await getCabinetBcpExport({ id }, { sn });
    setBusy(false);
    if (!isSuccess(reply)) return toast.error(describeRefusal(reply));
    const data = new Uint8Array(await reply.data.arrayBuffer());
    const fileName = [name, version].filter(Boolean).join(' ');
    await chooseTarget(
      { titleId: 'BCP-cabinet-export', snList: [], name: fileName, extension: LIBRARY_EXTENSION },
      async (filePath) => {
        const exportData = { fileName: `${fileName}.${LIBRARY_EXTENSION}`, data };
        const request = { filePath, exportData };
        const answer = await window.desktopBridge?.handleExportDeviceBcpFile(request).catch(() => undefined);
        if (answer?.code !== ReplyCode.success) return formatMessage({ id: 'common-action-save-error' });
        toast.success(formatMessage({ id: 'common-action-save-success' }));
        return undefined;
      },
    );
  }

  return (
    <KitModal
      open
      centered
      width={960}
      className="cabinet-library"
      // The dialog opens without a transition: a list that is measured while it grows shows too few rows.
      transitionName=""
      title={formatMessage({ id: 'box-magazine' })}
      footer={null}
      onCancel={onClose}
    >
      <div className="bar">
        <SelectWithSuffix
          mode="multiple"
          allowClear
          aria-label={formatMessage({ id: 'cabinet-belong-equipment' })}
          placeholder={formatMessage({ id: 'cabinet-belong-equipment' })}
          value={[...snList]}
          options={devices.map(({ sn, deviceName }) => ({ value: sn, label: deviceName }))}
          onChange={(values: string[]) => setSnList(values)}
        />
        <FileChoice kinds={KINDS} hintId="maintain-library-hint" file={file} onChoose={setFile} />
        <KitButton data-command="upload" disabled={!isSound || targets.length === 0} loading={isBusy} onClick={upload}>
          {formatMessage({ id: 'BCP-cabinet-upload' })}
        </KitButton>
      </div>
      {failure && <p role="alert">{describeRefusal(failure)}</p>}
      {!entries && !failure && <p role="status">{formatMessage({ id: 'device-loading-tip' })}</p>}
      {entries && shown.length === 0 && <p>{formatMessage({ id: 'bpc-empty-tips' })}</p>}
      {chosen && (
        <div className="columns">
          <ul aria-label={formatMessage({ id: 'BCP-cabinet-device-pack' })}>
            {shown.map((entry) => (
              <li key={toKey(entry)}>
                <button
                  type="button"
                  data-entry={toKey(entry)}
                  aria-pressed={entry === chosen}
                  onClick={() => setChosenKey(toKey(entry))}
                >
                  <strong className="ellipsis">{entry.name}</strong>
                  <span className="quiet">
                    {[formatMessage({ id: KIND_LABELS[entry.type] }), entry.version].filter(Boolean).join(' · ')}
                  </span>
                  <span className="quiet ellipsis">{devices.find(({ sn }) => sn === entry.sn)?.deviceName}</span>
                </button>
              </li>
            ))}
          </ul>
          <section>
            <BcpCabinetListView entry={chosen} />
            {chosen.type === CabinetLibraryKind.BCP && (
              <KitButton className="export" loading={isBusy} onClick={() => exportEntry(chosen)}>
                {formatMessage({ id: 'BCP-cabinet-export' })}
              </KitButton>
            )}
          </section>
        </div>
      )}
    </KitModal>
  );
}

const KIND_LABELS = {
  [CabinetLibraryKind.BCP]: 'led-cabinet-bcp-type_1',
  [CabinetLibraryKind.RCFGX]: 'led-cabinet-bcp-type_2',
  [CabinetLibraryKind.VIRTUAL]: 'led-cabinet-bcp-type_3',
} as const;

const toKey = ({ sn, id }: LibraryRow) => `${sn}_${id}`;
